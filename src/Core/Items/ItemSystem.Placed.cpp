#include <algorithm>
#include <cmath>

#include "Core/Items/ItemSystem.Search.h"
#include "Core/Race/RunnerSim.h"
#include "Core/Race/Timers.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Core
{
namespace
{
// What was dropped grows old, and spares its owner for a while. Answers whether it's still there.
template <typename Dropped>
bool Age(Dropped& object)
{
    if (!object.Active)
        return false;
    --object.RemainingTicks;
    object.OwnerImmuneTicks -= object.OwnerImmuneTicks > 0;
    object.Active = object.RemainingTicks >= 1;
    return object.Active;
}

bool Flies(const RunnerState& s) // over what lies on the ground
{
    return s.Transformation == ItemKind::Balloon || s.Transformation == ItemKind::Ghost;
}
}

void ItemSystem::SpawnSaw(std::int32_t owner)
{
    if (SawState* const saw = MakeIn(_state.Saws))
        *saw = {.Active = true, .X = At(owner).X + 1, .Owner = owner, .RemainingTicks = SawLifetimeTicks, .Dir = 1};
}

void ItemSystem::SpawnTrap(std::int32_t owner)
{
    constexpr float Drop = 1.5f;
    if (TrapState* const trap = MakeIn(_state.Traps))
        *trap = {true, std::max(0.0f, At(owner).X - Drop), owner, TrapLifetimeTicks, DropOwnerImmuneTicks};
}

void ItemSystem::SpawnOil(std::int32_t owner)
{
    if (OilState* const oil = MakeIn(_state.Oils))
        *oil = {true,
                std::max(0.0f, At(owner).X - 1 - _tuning.OilLength),
                _tuning.OilLength,
                owner,
                OilLifetimeTicks,
                DropOwnerImmuneTicks};
}

void ItemSystem::SpawnSnowman(std::int32_t owner)
{
    if (SnowmanState* const snowman = MakeIn(_state.Snowmen))
        *snowman = {true, std::max(0.0f, At(owner).X - SnowmanDrop), owner, SnowmanLifetimeTicks, DropOwnerImmuneTicks};
}

void ItemSystem::ThrowBeachBall(std::int32_t owner)
{
    BeachBallState* const ball = MakeIn(_state.Balls);
    if (!ball)
        return;
    ball->X = At(owner).X + BeachBallThrowAhead;
    ball->Y = _track.HeightAt(ball->X) + BeachBallRadius + 0.05f;
    ball->VelX = BeachBallSpeed;
    ball->VelY = BallLaunchVy;
    ball->Owner = owner;
    ball->RemainingTicks = BeachBallLifetimeTicks;
    ball->OwnerImmuneTicks = BeachBallOwnerImmuneTicks;
}

void ItemSystem::StepSaws(std::int32_t tick)
{
    for (SawState& saw : _state.Saws)
    {
        if (!saw.Active)
            continue;
        saw.X += saw.Dir * SawSpeed * TickSeconds;
        --saw.RemainingTicks;
        saw.Active = saw.RemainingTicks >= 1 && saw.X < _track.Length() && saw.X > 0 && _track.HasGround(saw.X);
        if (saw.Active)
            MeetSaw(saw, tick);
    }
}

// The first runner that neither jumps it, slides under it nor is a ghost ends it or sends it back.
void ItemSystem::MeetSaw(SawState& saw, std::int32_t tick)
{
    for (std::int32_t i = 0; i < RacerCount(); ++i)
    {
        RunnerState& s = At(i);
        if (i == saw.Owner || s.Finished || std::abs(s.X - saw.X) > SawHitRadius || !OnMainLevel(s, saw.X) ||
            s.Transformation == ItemKind::Ghost)
            continue;
        const bool rock = s.Transformation == ItemKind::Rock;
        const bool jumps = !s.Grounded && s.Y > _track.HeightAt(s.X) + DodgeHeight;
        if (!rock && (s.Sliding || jumps))
            continue;

        const std::int32_t owner = saw.Owner;
        saw.Active = false;
        if (rock || s.MagnetGuardRemaining > 0)
            return;
        if (!Absorbs(s))
            Hit(i, ItemKind::Saw, _tuning.SawStunSeconds * BalloonMultiplier(s), tick, owner);
        else if (!saw.Reflected)
        {
            ++s.Reflects;
            saw = {.Active = true,
                   .X = saw.X,
                   .Owner = i,
                   .RemainingTicks = SawLifetimeTicks,
                   .Dir = -saw.Dir,
                   .Reflected = true};
        }
        return;
    }
}

void ItemSystem::StepTraps(std::int32_t tick)
{
    for (TrapState& trap : _state.Traps)
    {
        if (!Age(trap))
            continue;
        for (std::int32_t i = 0; i < RacerCount() && trap.Active; ++i)
        {
            RunnerState& s = At(i);
            if ((i == trap.Owner && trap.OwnerImmuneTicks > 0) || s.Finished || !s.Grounded ||
                std::abs(s.X - trap.X) > TrapRadius || !OnMainLevel(s, trap.X) || Flies(s))
                continue;
            trap.Active = false;
            if (s.Transformation != ItemKind::Rock && !Absorbs(s))
                Hit(i, ItemKind::Trap, _tuning.TrapStunSeconds, tick, trap.Owner);
        }
    }
}

void ItemSystem::StepOils(std::int32_t tick)
{
    for (OilState& oil : _state.Oils)
    {
        if (Age(oil))
            MeetOil(oil, tick);
    }
}

void ItemSystem::MeetOil(OilState& oil, std::int32_t tick)
{
    constexpr float SlideSeconds = 0.06f;
    for (std::int32_t i = 0; i < RacerCount() && oil.Active; ++i)
    {
        RunnerState& s = At(i);
        if ((i == oil.Owner && oil.OwnerImmuneTicks > 0) || s.Finished || !s.Grounded || s.HangFerry >= 0 ||
            s.SlipRemaining > 0 || s.X < oil.X || s.X > oil.X + oil.Length || !OnMainLevel(s, s.X) || Flies(s))
            continue;
        if (s.Transformation == ItemKind::Rock)
            oil.Active = false;
        else if (s.StunImmune > 0)
            continue;
        else if (Absorbs(s))
            oil.Active = false;
        else if (!CrashOilGuard(s, _runners[i]->Params()))
        {
            s.Sliding = true;
            s.SlipRemaining = _tuning.OilSlipSeconds;
            s.SlideRemaining = SlideSeconds;
            s.BoostRemaining = 0;
            s.LastHitBy = ItemKind::Oil;
            ++s.HitsTaken;
            s.LastHitTick = tick;
            s.LastHitFrom = oil.Owner;
        }
    }
}

bool ItemSystem::CrashOilGuard(const RunnerState& state, const MovementParams& parameters)
{
    const float ahead = state.LastObstacleHitStart - state.X;
    return 0 < ahead && ahead <= parameters.CrashKnockback + 3 * parameters.CrashKnockbackPerRepeat + 1;
}

bool ItemSystem::CrashOilGuarded(const RunnerState& state) const
{
    const auto own = std::find_if(_runners.begin(), _runners.end(),
                                  [&state](const RunnerSim* sim) { return &sim->State() == &state; });
    return own != _runners.end() && CrashOilGuard(state, (*own)->Params());
}

void ItemSystem::StepSnowmen(std::int32_t tick)
{
    for (SnowmanState& snowman : _state.Snowmen)
    {
        if (!Age(snowman))
            continue;
        for (std::int32_t i = 0; i < RacerCount() && snowman.Active; ++i)
        {
            RunnerState& s = At(i);
            if ((i == snowman.Owner && snowman.OwnerImmuneTicks > 0) || s.Finished || s.RespawnRemaining > 0 ||
                std::abs(s.X - snowman.X) > SnowmanRadius + RunnerHalfWidth || !OnMainLevel(s, snowman.X) ||
                s.Y >= _track.HeightAt(snowman.X) + SnowmanHeight || s.WindTarget >= 0 || Flies(s))
                continue;
            snowman.Active = false;
            if (s.Transformation == ItemKind::Rock || Absorbs(s) || Immune(s))
                continue;
            RewindCore(i, _tuning.SnowmanRewindSeconds, ItemKind::Snowman, tick, snowman.Owner, true, NoCap);
            HitCore(i, ItemKind::Snowman, _tuning.SnowmanStunSeconds, tick, snowman.Owner);
        }
    }
}

void ItemSystem::StepBeachBalls(std::int32_t tick)
{
    constexpr float LostBelow = 2;
    for (BeachBallState& ball : _state.Balls)
    {
        if (!Age(ball))
            continue;
        ball.HitImmuneTicks -= ball.HitImmuneTicks > 0;
        if (ball.X < 0)
        {
            ball.Active = false;
            continue;
        }
        const float prevX = ball.X;
        ball.VelY -= BallGravity * TickSeconds;
        ball.X += ball.VelX * TickSeconds;
        ball.Y += ball.VelY * TickSeconds;
        BounceOffObstacles(ball, prevX);

        const float ground = _track.HeightAt(ball.X);
        if (!_track.HasGround(ball.X))
        {
            ball.Active = ball.Y >= ground - LostBelow;
            continue;
        }
        if (ball.Y - BeachBallRadius < ground && ball.VelY < 0)
        {
            ball.Y = ground + BeachBallRadius;
            ball.VelY = BallLaunchVy;
            ++ball.Bounces;
        }
        HitRunnersWithBall(ball, tick);
    }
}

void ItemSystem::BounceOffObstacles(BeachBallState& ball, float prevX) const
{
    constexpr float Clear = BeachBallRadius + 0.01f;
    for (const ObstacleSpan& obstacle : _track.Obstacles())
    {
        const float ground = _track.HeightAt(obstacle.Start);
        const float bottom = obstacle.Kind == ObstacleKind::Wall ? 0 : obstacle.Bottom;
        if (ball.Y + BeachBallRadius <= ground + bottom || ball.Y - BeachBallRadius >= ground + obstacle.Top)
            continue;
        const bool atFront =
            ball.VelX > 0 && prevX + BeachBallRadius <= obstacle.Start && obstacle.Start < ball.X + BeachBallRadius;
        const bool atBack =
            ball.VelX < 0 && prevX - BeachBallRadius >= obstacle.End && obstacle.End > ball.X - BeachBallRadius;
        if (!atFront && !atBack)
            continue;
        ball.VelX = -ball.VelX;
        ball.OwnerImmuneTicks = 0; // it comes back at its owner
        ball.X = atFront ? obstacle.Start - Clear : obstacle.End + Clear;
        return;
    }
}

void ItemSystem::HitRunnersWithBall(BeachBallState& ball, std::int32_t tick)
{
    constexpr float BalloonBallFactor = 1.5f;
    constexpr float Reach = BeachBallRadius + RunnerHalfWidth;
    for (std::int32_t i = 0; i < RacerCount(); ++i)
    {
        RunnerState& s = At(i);
        if ((i == ball.Owner && ball.OwnerImmuneTicks >= 1) || (i == ball.HitRunner && ball.HitImmuneTicks >= 1) ||
            s.Finished || s.RespawnRemaining > 0 || std::abs(s.X - ball.X) > Reach || !OnMainLevel(s, ball.X) ||
            s.Y >= ball.Y + BeachBallRadius || s.Y + _runners[i]->BodyHeight() <= ball.Y - BeachBallRadius ||
            s.Transformation == ItemKind::Ghost)
            continue;
        if (s.Transformation == ItemKind::Rock)
        {
            ball.Active = false;
            return;
        }
        ball.HitRunner = i;
        ball.HitImmuneTicks = BeachBallHitImmuneTicks;
        ball.VelX = std::abs(ball.VelX);
        ball.X = s.X + 0.95f;
        ball.VelY = BallLaunchVy;
        if (!Absorbs(s) && !Immune(s))
            HitCore(i, ItemKind::BeachBall,
                    _tuning.BeachBallStunSeconds * (s.Transformation == ItemKind::Balloon ? BalloonBallFactor : 1),
                    tick, ball.Owner);
        return;
    }
}

void ItemSystem::StepRockShoves(std::int32_t tick)
{
    for (std::int32_t i = 0; i < RacerCount(); ++i)
    {
        const RunnerState& rock = At(i);
        if (rock.Transformation != ItemKind::Rock || !rock.Grounded || rock.Finished)
            continue;
        for (std::int32_t j = 0; j < RacerCount(); ++j)
        {
            const RunnerState& s = At(j);
            const float ahead = s.X - rock.X;
            if (j != i && !s.Finished && s.Grounded && ahead > 0 && ahead <= RockShoveDistance &&
                std::abs(s.Y - rock.Y) <= MainLevelTolerance && s.StunRemaining <= 0 &&
                s.Transformation != ItemKind::Ghost && s.ShieldRemaining <= 0)
                Hit(j, ItemKind::Rock, _tuning.RockShoveStunSeconds, tick, i);
        }
    }
}

void ItemSystem::StepHazards(std::int32_t tick)
{
    if (_track.Hazards().empty())
        return;
    for (std::int32_t i = 0; i < RacerCount(); ++i)
    {
        RunnerState& s = At(i);
        if (s.HazardImmuneTicks >= 1)
            --s.HazardImmuneTicks;
        else if (!s.Finished && s.Transformation != ItemKind::Rock && s.Transformation != ItemKind::Ghost)
            MeetHazards(i, tick);
    }
}

void ItemSystem::MeetHazards(std::int32_t runner, std::int32_t tick)
{
    constexpr float UnderDeck = 0.5f;
    constexpr float Near = 1; // metres; more than half a runner
    RunnerState& s = At(runner);
    for (const HazardSpan& hazard : _track.Hazards())
    {
        if (std::abs(s.X - hazard.X) > hazard.Reach() + Near || !hazard.Active(tick))
            continue;
        const float x = hazard.X + hazard.XOffset(tick);
        if (std::abs(s.X - x) > hazard.Radius + RunnerHalfWidth)
            continue;
        if (hazard.Kind == HazardKind::SulfurVent && hazard.OnDeck() && s.Y < hazard.DeckY - UnderDeck)
            continue;
        if (hazard.Kind == HazardKind::Geyser)
        {
            if (!s.Sliding && s.Y <= _track.HeightAt(x) + hazard.HighY)
            {
                Lift(s, _tuning.GeyserImpulse);
                s.HazardImmuneTicks = HazardImmuneTicks;
            }
            return;
        }
        const float centre = (hazard.OnDeck() ? hazard.DeckY : _track.HeightAt(x)) + hazard.CenterOffset(tick);
        if (s.Y + _runners[runner]->BodyHeight() < centre - hazard.Radius || s.Y > centre + hazard.Radius)
            continue;

        const float stun = _tuning.HazardStunSeconds * BalloonMultiplier(s);
        s.LastHazard = hazard.Kind;
        s.HazardImmuneTicks = WholeTicks(stun) + HazardImmuneTicks;
        if (Absorbs(s))
            return;
        const bool snaps = hazard.Kind == HazardKind::Coconut || hazard.Kind == HazardKind::Crab;
        Hit(runner, snaps ? ItemKind::Trap : ItemKind::Saw, stun, tick, -1); // views and words go by the kind
        if (hazard.Kind == HazardKind::LavaFall)
            RewindCore(runner, _tuning.LavaFallRewindSeconds, ItemKind::Saw, tick, -1, true, NoCap);
        return;
    }
}
}
