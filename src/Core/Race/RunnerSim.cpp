#include "Core/Race/RunnerSim.h"

#include <algorithm>
#include <utility>

#include "Base/Errors.h"
#include "Core/Items/TrailPoint.h"
#include "Core/Race/Timers.h"
#include "Core/Track/DeckRules.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Core
{
const RunnerSim::Mods& RunnerSim::ModsFor(const RunnerState& state)
{
    switch (state.Transformation)
    {
    case ItemKind::Ghost:
        return GhostMods;
    case ItemKind::Balloon:
        return BalloonMods;
    case ItemKind::Rock:
        return RockMods;
    default:
        return state.SlipRemaining > 0 ? SlipMods : NormalMods;
    }
}

RunnerSim::RunnerSim(const MovementParams& parameters, std::shared_ptr<const TrackProfile> track)
    : RunnerSim(parameters, std::make_shared<TrackQuery>(std::move(track)))
{
}

RunnerSim::RunnerSim(const MovementParams& parameters, std::shared_ptr<TrackQuery> track) : _p(parameters)
{
    AttachTrack(std::move(track));
    _state.Speed = _p.BaseSpeed;
    _state.Y = _track->HeightAt(0);
}

void RunnerSim::AttachTrack(std::shared_ptr<TrackQuery> track)
{
    if (!track)
        throw ArgumentNullError("Parkur gerekli.", "track");
    _track = std::move(track);
}

void RunnerSim::Step(const RunnerInputFrame& input, std::int32_t tick)
{
    StepCore(input, tick);
    MarkDraw(tick);
}

void RunnerSim::StepCore(const RunnerInputFrame& input, std::int32_t tick)
{
    RunnerState& s = _state;
    if (s.Finished)
        return;
    if (!s.Grounded && s.WindTarget < 0 && s.RespawnRemaining <= 0 && !EnclosedDeck())
        s.LedgeIndex = -1;
    if (s.RespawnRemaining > 0)
    {
        StepRespawn();
        return;
    }

    CountDown(s.BoostRemaining);
    CountDown(s.EmberRemaining);
    if (CountDown(s.SlowRemaining))
        s.SlowFactor = 1;
    CountDown(s.DizzyRemaining);
    CountDown(s.ItemLockRemaining);
    CountDown(s.GumRemaining);
    CountDown(s.SledRemaining);

    if (s.WindTarget >= 0)
        return;
    const RunnerInputFrame wanted = KeepHelp(input);
    if (s.StunRemaining > 0)
    {
        StepStunned(wanted, tick);
        return;
    }

    const RunnerInputFrame frame = ReleaseBuffered(wanted);
    if (!StepHang(frame, tick))
    {
        const float prevX = s.X;
        if (s.Transformation == ItemKind::Balloon)
            StepBalloon(frame);
        else
        {
            if (s.Grounded)
                StepGrounded(frame, tick);
            else
                StepAirborne(frame, tick);
            ResolveObstacle();
        }
        TryGrabTram(prevX, tick);
    }

    if (s.X >= _track->Length())
    {
        s.X = _track->Length();
        s.Finished = true;
        s.FinishTick = tick;
    }
}

void RunnerSim::StepRespawn()
{
    RunnerState& s = _state;
    s.RespawnRemaining -= FixedDeltaTime;
    if (s.RespawnRemaining > 0)
        return;
    s.RespawnRemaining = 0;
    s.X = s.RespawnX;
    s.Y = GroundYAt(s.X);
    s.VelY = 0;
    s.Grounded = true;
    s.Speed = _p.MinSpeed;
}

void RunnerSim::StepStunned(const RunnerInputFrame& input, std::int32_t tick)
{
    RunnerState& s = _state;
    ReleaseHang(0);
    CountDown(s.StunRemaining);
    BufferPresses(input);
    if (SlipsOffIce())
    {
        s.Grounded = false;
        s.LedgeIndex = -1;
        s.VelY = 0;
        s.JumpsUsed = 2;
    }
    if (!s.Grounded)
        StepAirborne(RunnerInputFrame::None, tick);
    else
        MoveTo(s.X + FerryCarry(0, tick) * FixedDeltaTime, 0, 1, tick);
}

void RunnerSim::BufferPresses(const RunnerInputFrame& input)
{
    if (!input.JumpPressed && !input.SlidePressed)
        return;
    _state.BufferedSlide = input.SlidePressed; // which wins over a jump
    _state.BufferedJump = !input.SlidePressed;
    _state.BufferedTicks = _p.AssistTimeoutTicks;
}

// The frame with a press from before, once its moment has come.
RunnerInputFrame RunnerSim::ReleaseBuffered(const RunnerInputFrame& input)
{
    RunnerState& s = _state;
    if (!s.BufferedJump && !s.BufferedSlide)
        return input;
    RunnerInputFrame frame = input;
    if (!input.JumpPressed && !input.SlidePressed)
    {
        if (!s.Grounded)
            return input;
        --s.BufferedTicks;
        if (s.BufferedTicks >= 1 && !BufferedActionReady())
            return input;
        frame.JumpPressed = s.BufferedJump;
        frame.SlidePressed = s.BufferedSlide;
        if (s.BufferedJump)
            s.AutoHoldRemaining = _p.HoldTimeMax;
    }
    s.BufferedJump = false;
    s.BufferedSlide = false;
    return frame;
}

bool RunnerSim::BufferedActionReady() const
{
    const ObstacleSpan* const next = _track->TryGetNextObstacle(_state.X, HelpReach);
    if (!next || next->Start < _state.X)
        return true;
    const auto distance = [&]
    {
        switch (next->Kind)
        {
        case ObstacleKind::Tunnel:
            return _p.AssistTunnelSlideDistance;
        case ObstacleKind::Wall:
            return std::max(_p.AssistWallJumpDistance, _state.Speed * _p.AssistWallJumpSeconds);
        default:
            return _state.BufferedSlide && _p.AssistSlideUnderBars ? _p.AssistTunnelSlideDistance
                                                                   : _p.VaultTriggerDistance;
        }
    };
    return next->Start - _state.X <= distance();
}

void RunnerSim::ResolveObstacle()
{
    RunnerState& s = _state;
    if (ModsFor(s).IgnoreObstacles || s.LedgeIndex >= 0)
        return;
    const ObstacleSpan* const obstacle = _track->TryGetNextObstacle(s.X, 0);
    if (!obstacle || s.X < obstacle->Start || s.X > obstacle->End || s.Vaulting || obstacle->Start == s.VaultedBarStart)
        return;

    if (s.Transformation == ItemKind::Rock)
    {
        if (obstacle->Kind == ObstacleKind::Wall && obstacle->Start != s.LastRockWall)
        {
            s.LastRockWall = obstacle->Start;
            ++s.WallsBroken;
            s.Speed *= _p.RockWallSpeedFactor;
        }
        if (obstacle->Kind != ObstacleKind::Tunnel)
            return;
        s.Transformation = ItemKind::None;
        s.TransformRemaining = 0;
        ++s.RockShattered;
    }

    const float ground = _track->HeightAt(s.X);
    if (s.Y < ground + obstacle->Top && ground + obstacle->Bottom < s.Y + BodyHeight())
        Crash(*obstacle);
}

void RunnerSim::Crash(const ObstacleSpan& obstacle)
{
    RunnerState& s = _state;
    s.BoostRemaining = 0;
    ++s.ObstacleHits;
    s.SameObstacleHits = obstacle.Start == s.LastObstacleHitStart ? s.SameObstacleHits + 1 : 1;
    s.LastObstacleHitStart = obstacle.Start;
    s.LastObstacleHitKind = obstacle.Kind;
    s.Combo = 0;

    const float repeats = static_cast<float>(std::min(s.SameObstacleHits - 1, 3));
    s.X = std::max(obstacle.Start - (_p.CrashKnockback + _p.CrashKnockbackPerRepeat * repeats), 0.0f);
    s.Y = _track->HeightAt(s.X);
    s.Grounded = true;
    s.VelY = 0;
    s.Speed = _p.MinSpeed;
    EndSlide();
    s.Slamming = false;
    s.Vaulting = false;
    s.SlipRemaining = 0;
    s.AutoHoldRemaining = 0;
    s.JumpsUsed = 0;
    s.StunRemaining = _p.CrashStunSeconds;

    // Whoever keeps failing at an obstacle gets the right press for it.
    const bool assist = s.SameObstacleHits >= _p.AssistAfterCrashes;
    const bool slide = HelpSlides(obstacle.Kind);
    s.BufferedSlide = assist && slide;
    s.BufferedJump = assist && !slide;
    s.BufferedTicks = assist ? _p.AssistTimeoutTicks : 0;
}

bool RunnerSim::HelpSlides(ObstacleKind kind) const
{
    return kind == ObstacleKind::Tunnel || (kind == ObstacleKind::Low && _p.AssistSlideUnderBars);
}

// The frame without presses that would undo the help, from the crash until the obstacle is passed: whoever keeps
// tapping would never get past it, be it the wrong button or the right one too early. Whoever is put back before the
// obstacle has used the help up, and presses again.
RunnerInputFrame RunnerSim::KeepHelp(const RunnerInputFrame& input) const
{
    const RunnerState& s = _state;
    const bool usedUp = s.Grounded && !s.Sliding && !s.BufferedJump && !s.BufferedSlide;
    if (s.SameObstacleHits < _p.AssistAfterCrashes || s.LedgeIndex >= 0 || usedUp)
        return input;
    const ObstacleSpan* const next = _track->TryGetNextObstacle(s.X, HelpReach);
    if (!next || next->Start != s.LastObstacleHitStart)
        return input;
    RunnerInputFrame kept = input;
    kept.JumpPressed = kept.SlidePressed = kept.SlamPressed = false;
    return kept;
}

void RunnerSim::EndSlide()
{
    _state.Sliding = false;
    _state.SlideRemaining = 0;
}

void RunnerSim::EndMoves()
{
    EndSlide();
    _state.Slamming = false;
    _state.Vaulting = false;
    _state.CrestJump = false;
}

void RunnerSim::Fall()
{
    constexpr float EdgeRoom = 0.5f;
    RunnerState& s = _state;
    const float gapEnd = _track->GapEndAt(s.X);
    s.RespawnX = gapEnd >= 0 ? gapEnd + EdgeRoom : s.X;

    const auto& decks = _track->Ledges();
    for (std::size_t i = 0; i < decks.size(); ++i)
    {
        const LedgeSpan& deck = decks[i];
        if (DeckRules::Of(deck.Kind).TakesFallen && deck.Contains(s.X))
        {
            s.RespawnX = std::min(std::max(s.X, deck.Start + EdgeRoom), deck.End - EdgeRoom);
            s.LedgeIndex = static_cast<std::int32_t>(i);
            break;
        }
    }

    EndMoves();
    s.FerryIndex = -1;
    s.SlipRemaining = 0;
    ++s.FallCount;
    s.Combo = 0;
    s.LastLanding = LandingQuality::Bad;
    s.RespawnRemaining = _p.FallRecoverySeconds;
    s.Speed = 0;
    s.VelY = 0;
    s.BoostRemaining = 0;
    s.Grounded = false;
    s.JumpsUsed = 0;
    s.Y = _track->HeightAt(s.X) - _p.FallSinkDepth;
}

void RunnerSim::MarkDraw(std::int32_t tick)
{
    const RunnerState& s = _state;
    if (s.Finished)
        return;
    const auto& ferries = _track->Profile().Ferries();
    for (int i = 0; i < static_cast<int>(ferries.size()); ++i)
    {
        const FerrySpan& ferry = ferries[i];
        if (!ferry.Draw)
            continue;
        if (ferry.Start < s.X && s.X < ferry.End && s.Y >= ferry.TopY - 0.05f && _track->FerryOnDeck(i, s.X, tick))
            _track->RideFerry(i, tick);
        else if (_track->DrawShallowUnder(i, s.X, s.Y))
            _track->UnderFerry(i, tick);
    }
}

void RunnerSim::Warp(float x, std::int32_t ledge)
{
    RunnerState& s = _state;
    DropHang();
    s.LedgeIndex = ledge;
    s.FerryIndex = -1;
    s.X = x;
    s.Y = GroundYAt(x);
    s.VelY = 0;
    s.Grounded = true;
    s.AirTime = 0;
    s.HoldTime = 0;
    s.JumpsUsed = 0;
    EndMoves();
    if (s.Transformation == ItemKind::Balloon)
        s.BalloonBaseY = s.Y;
}

void RunnerSim::RestoreTrail(const TrailPoint& point)
{
    RunnerState& s = _state;
    s.X = point.X;
    s.Y = point.Y;
    s.Grounded = point.Grounded;
    s.LedgeIndex = point.LedgeIndex;
    if (s.Y != s.FerryY)
        s.FerryIndex = -1; // the runner wasn't on it then, or has lost it
    s.VelY = point.VelY;
    s.LastPadX = point.LastPadX;
    s.BalloonBaseY = point.BalloonBaseY;
    s.JumpsUsed = point.JumpsUsed;
    s.Sliding = point.Sliding;
    s.SlideRemaining = point.SlideRemaining;
    if (s.X < s.VaultedBarStart)
        s.VaultedBarStart = -1; // it has to be passed again
    s.CrestJump = false;
    s.Slamming = false;
    s.Vaulting = false;
}

void RunnerSim::Launch(float horizontalSpeed, float verticalSpeed, std::int32_t jumpsUsed)
{
    RunnerState& s = _state;
    LeaveGround(jumpsUsed);
    s.Speed = horizontalSpeed;
    s.VelY = verticalSpeed;
}
}
