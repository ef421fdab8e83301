#include <algorithm>
#include <cmath>

#include "Core/Race/RunnerSim.h"
#include "Core/Race/Timers.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Core
{
void RunnerSim::StepGrounded(const RunnerInputFrame& input, std::int32_t tick)
{
    RunnerState& s = _state;
    // Runners get onto decks by landings, but also by items and rescues.
    if (s.LedgeIndex >= 0)
        EnterDeck(s, s.LedgeIndex);

    Footing on = {.Mods = ModsFor(s),
                  .Slope = s.LedgeIndex >= 0 || OnDrawDeck() ? 0 : _track->SlopeAt(s.X),
                  .Sin = 0,
                  .Cos = 1,
                  .OnIce = OnIce(),
                  .InAsh = InAsh(),
                  .InWave = InWaveNow(tick),
                  .Boosting = s.BoostRemaining > 0,
                  .Slip = s.SlipRemaining,
                  .Base = 0,
                  .Cap = 0};
    on.Cos = 1 / std::sqrt(on.Slope * on.Slope + 1);
    on.Sin = on.Slope * on.Cos;

    if (!on.Boosting && OnLavaLowerPath())
        s.EmberRemaining = std::max(s.EmberRemaining, _p.LavaEmberSeconds);
    if (on.InWave && !s.InWave)
        ++s.WaveHits;
    s.InWave = on.InWave;

    SlideOnGround(input, on);
    LimitSpeeds(on, tick);
    Accelerate(on, tick);

    if (input.JumpPressed && TryVault(on))
    {
        TakeOff(tick);
        return;
    }
    if (_track->IsBoostAt(s.X) || _track->OnCollapsedBridge(s.X))
        s.Speed = std::max(s.Speed, _p.MaxSpeed * _p.BoostSpeedFactor);
    if (on.Mods.CanJump)
    {
        if (TryBouncePad(on))
        {
            TakeOff(tick);
            return;
        }
        if (input.JumpPressed && !RidingRack(tick))
        {
            Jump(on);
            TakeOff(tick);
            return;
        }
    }
    s.AutoHoldRemaining = 0; // the jump that it was for didn't come
    MoveOn(on, tick);
}

void RunnerSim::KeepSliding(float leastSeconds)
{
    if (!_state.Sliding)
    {
        _state.Sliding = true;
        _state.SlideRemaining = 0;
    }
    _state.SlideRemaining = std::max(_state.SlideRemaining, leastSeconds);
}

void RunnerSim::SlideOnGround(const RunnerInputFrame& input, const Footing& on)
{
    constexpr float OnIceSeconds = 0.08f;
    constexpr float OnOilSeconds = 0.06f;
    RunnerState& s = _state;
    if (on.OnIce)
        KeepSliding(OnIceSeconds);
    if (on.Slip > 0)
    {
        CountDown(s.SlipRemaining);
        KeepSliding(OnOilSeconds);
        s.Speed = std::max(_p.MinSpeed, s.Speed - _p.SlipDecel * FixedDeltaTime);
    }

    if (!s.Sliding && !input.SlidePressed)
        return;
    if (!s.Sliding)
    {
        s.Sliding = true;
        s.SlideRemaining = _p.SlideSeconds;
        s.Speed *= _p.SlideSpeedFactor;
    }
    s.SlideRemaining -= FixedDeltaTime;
    const bool atTunnel = _track->IsInsideTunnel(s.X) || _track->IsInsideTunnel(s.X + _p.TunnelApproach);
    const bool over = s.SlideRemaining <= 0 && !atTunnel && !OnScree();
    const bool jumpedOff = input.JumpPressed && on.Slip <= 0 && !on.OnIce;
    if (over || jumpedOff)
        EndSlide();
}

// Sets the cruise speed and the cap, and takes speed away where the ground does. Each rule builds on those before it.
void RunnerSim::LimitSpeeds(Footing& on, std::int32_t tick)
{
    constexpr float SledDownhill = -0.03f;
    RunnerState& s = _state;
    const bool onDeck = s.LedgeIndex >= 0;
    const bool onGroundLine = !onDeck && s.FerryIndex < 0;

    const float behind = std::clamp(
        (LeaderGap() - _p.CatchUpStartGap) / std::max(_p.CatchUpFullGap - _p.CatchUpStartGap, 0.01f), 0.0f, 1.0f);
    const float catchUp = _p.CatchUpSpeedBonus * behind + 1;
    on.Cap = catchUp * _p.MaxSpeed;
    on.Base = catchUp * _p.BaseSpeed;

    const bool coasting = s.SledRemaining > 0 && on.Sin >= SledDownhill;
    if (coasting)
    {
        on.Base *= _p.SledFlatFactor;
        on.Cap *= _p.SledFlatFactor;
    }
    else if (s.SledRemaining > 0)
        on.Cap *= _p.SledMaxFactor;
    if (s.SlowRemaining > 0)
    {
        on.Base *= s.SlowFactor;
        on.Cap *= s.SlowFactor;
    }
    if (s.Transformation == ItemKind::Ghost)
    {
        on.Base *= _p.GhostSpeedFactor;
        on.Cap *= _p.GhostSpeedFactor;
    }
    // A sled keeps the speed it has. No factor may come on top, or a boost, which runs at the cap, gains it every tick.
    if (coasting)
        on.Cap = std::max(on.Cap, s.Speed);

    const bool onLava = OnLavaLowerPath();
    if (s.EmberRemaining > 0 && !(on.Boosting && onLava))
        on.Cap = std::min(on.Cap, _p.MaxSpeed * _p.EmberSpeedFactor);
    if (onLava && !on.Boosting && onGroundLine && _track->IsLavaAt(s.X))
        on.Cap = std::min(on.Cap, std::max(_p.MinSpeed, _p.LavaRiverSpeedCap * on.Base));

    // A boost carries through what lies on the lower path of a fork.
    const TrackProfile& profile = _track->Profile();
    if (!onDeck && !s.Sliding && profile.IsGustAt(s.X, tick))
        BrakeInGust(on.Base);
    if (on.InAsh && !(on.Boosting && profile.IsLowerPathAshAt(s.X)))
        on.Cap = std::min(on.Cap, _p.MaxSpeed * _p.AshSpeedFactor);
    if (onGroundLine && profile.IsCrowdAt(s.X) && !(on.Boosting && profile.IsLowerPathCrowdAt(s.X)))
    {
        on.Base *= _p.CrowdSpeedFactor;
        on.Cap = std::min(on.Cap, on.Base);
    }
    if (!s.Sliding && OnScree())
        on.Cap = std::min(on.Cap, _p.ScreeWalkFactor * on.Base);
    LimitInWinter(on, tick);
}

void RunnerSim::LimitInWinter(Footing& on, std::int32_t tick)
{
    constexpr float ConvoyFactor = 0.85f; // without a plough ahead
    RunnerState& s = _state;
    const TrackProfile& profile = _track->Profile();
    if (const LedgeSpan* const deck = Deck())
    {
        if (deck->Kind == DeckKind::Plateau && !s.Sliding && profile.IsCrossGustAt(s.X, tick))
            BrakeInGust(on.Base);
        return;
    }
    if (s.LastLedge >= 0 && TrackProfile::IsIceFallDeck(_track->Ledges()[s.LastLedge].Kind))
        s.LastLedge = -1;
    if (s.FerryIndex >= 0 || !profile.IsConvoyLaneAt(s.X))
        return;
    if (profile.InPloughDraft(s.X, tick))
        on.Cap = std::min(on.Cap, PloughSpan::Speed);
    else if (!(on.Boosting && profile.IsLowerPathConvoyAt(s.X)))
        on.Cap = std::min(on.Cap, on.Base * ConvoyFactor);
}

void RunnerSim::BrakeInGust(float base)
{
    constexpr float Brake = 0.26666668f; // 16 m/s in a second
    constexpr float Share = 0.55f;       // of the cruise speed is left
    _state.Speed = std::max(std::min(_state.Speed, base * Share), _state.Speed - Brake);
}

void RunnerSim::Accelerate(const Footing& on, std::int32_t tick)
{
    RunnerState& s = _state;
    const bool sled = s.SledRemaining > 0;
    const float uphillFloor = _p.UphillMinSpeedFactor * on.Base;
    const bool hitLately =
        s.StunImmune > 0 || (s.LastHitTick >= 0 &&
                             static_cast<float>(tick - s.LastHitTick) * FixedDeltaTime <= _p.UphillGetUpWindowSeconds);
    const bool gettingUp = on.Sin > 0 && !on.OnIce && s.Speed < uphillFloor && hitLately;

    float acceleration = 0;
    if (on.Sin < 0)
        acceleration = (sled ? _p.SledDownhillMul : 1) * (_p.DownhillAccel * -on.Sin * on.Mods.DownhillMul);
    else if (!on.Boosting && !gettingUp)
        acceleration = -(on.Sin * _p.UphillDecel) * on.Mods.UphillMul;

    float recovery = gettingUp ? _p.UphillGetUpRecovery : _p.SpeedRecovery * (sled ? _p.SledGlide : 1);
    if (on.OnIce)
        recovery *= s.Speed > on.Base ? _p.IceRecoveryFactor : _p.IceTractionFactor;
    if (s.Speed > on.Base)
        acceleration -= recovery;
    else if (s.Speed < on.Base)
        acceleration += recovery;

    float speed = s.Speed + acceleration * FixedDeltaTime;
    speed = speed < _p.MinSpeed ? _p.MinSpeed : std::min(speed, on.Cap);
    if (s.Transformation == ItemKind::Rock)
        speed = std::max(speed, _p.RockMinSpeedFactor * on.Base);
    // A climb doesn't slow a runner below this, but doesn't lift a slower one to it either.
    if (on.Sin > 0 && speed < uphillFloor && s.Speed >= uphillFloor - 0.01f)
        speed = uphillFloor;
    s.Speed = on.Boosting ? on.Cap : speed;

    const LedgeSpan* const deck = Deck();
    if (deck && !(on.Boosting && deck->Kind == DeckKind::SnowTunnel))
        s.Speed = DeckSpeed(deck->Kind, s.Speed, on.Base, on.Cap);
    if (on.InWave && !on.Boosting)
    {
        const float wet = _track->Profile().IsShallowPoolAt(s.X)
                              ? std::min(s.Speed, on.Base * _p.ShallowWaterSpeedCap)
                              : std::min(s.Speed - _p.WaveDrag * FixedDeltaTime, on.Base * _p.WaveSpeedCap);
        s.Speed = std::max(_p.MinSpeed, wet);
    }
}

// Most decks are a fast line: they lift a runner above the cruise speed.
float RunnerSim::DeckSpeed(DeckKind kind, float speed, float base, float cap) const
{
    switch (kind)
    {
    case DeckKind::Ledge:
        return std::max(speed, cap * _p.LedgeSpeedFactor);
    case DeckKind::Ridge:
    case DeckKind::Roof:
    case DeckKind::Stair:
    case DeckKind::Bridge:
    case DeckKind::Cable:
        return std::max(speed, base * _p.RidgeWindFactor);
    case DeckKind::Tunnel:
        return std::max(speed, cap * _p.RailSpeedFactor);
    case DeckKind::Quay:
        return std::max(speed, base * _p.QuaySpeedFactor);
    case DeckKind::SnowTunnel:
        return std::min(speed, base * _p.SnowTrailSpeedFactor);
    case DeckKind::IceBridge:
    case DeckKind::IceBrow:
        return std::max(speed, base * _p.IceBridgeSpeedFactor);
    case DeckKind::Pier:
        return std::max(speed, base * _p.PierSpeedFactor);
    case DeckKind::RockShelf:
        return std::max(speed, base * _p.RockShelfSpeedFactor);
    case DeckKind::Obsidian:
        return std::max(speed, base * _p.ObsidianSpeedFactor);
    case DeckKind::AshPath:
        return std::max(speed, base * _p.AshPathSpeedFactor);
    case DeckKind::IceStep:
        return speed < base * 0.6f ? speed : std::max(speed, base * 1.15f); // too slow to be carried up
    default:
        return speed;
    }
}

bool RunnerSim::TryVault(const Footing& on)
{
    RunnerState& s = _state;
    if (!on.Mods.CanJump || on.Mods.IgnoreObstacles || s.Sliding)
        return false;
    const float reach = std::max(_p.VaultTriggerDistance, s.Speed * _p.VaultWindowSeconds);
    const ObstacleSpan* const bar = _track->TryGetNextObstacle(s.X, reach);
    if (!bar || bar->Start < s.X || bar->Kind != ObstacleKind::Low)
        return false;
    if (const LedgeSpan* const deck = Deck(); deck && deck->Contains(bar->Start))
        return false;

    ++s.VaultCount;
    const bool onTime = bar->Start - s.X <= _p.VaultTriggerDistance;
    s.LastVaultTimed = onTime && bar->Start != s.LastObstacleHitStart;
    if (s.LastVaultTimed)
        s.Combo = std::min(s.Combo + 1, _p.ComboMax);
    s.Speed *= s.LastVaultTimed ? _p.VaultTimedSpeedFactor : _p.VaultSpeedFactor;

    const float speed = std::max(on.Cos * s.Speed, 0.5f);
    const float flight = (bar->End + _p.VaultLandingMargin - s.X) / speed;
    LeaveGround(1);
    s.Speed = speed;
    s.VelY = std::clamp(flight * (_p.Gravity * 0.5f * on.Mods.GravityScale), _p.VaultImpulse, _p.VaultImpulseMax);
    s.Vaulting = true;
    s.VaultedBarStart = bar->Start;
    return true;
}

bool RunnerSim::TryBouncePad(const Footing& on)
{
    RunnerState& s = _state;
    const std::optional<float> pad = _track->TryGetPadAt(s.X);
    if (!pad || *pad == s.LastPadX)
        return false;
    LeaveGround(1);
    s.LastPadX = *pad;
    s.CrestJump = false;
    EndSlide();
    s.Speed = PadHorizontalSpeed(*pad, on.Cos * s.Speed);
    s.VelY = _p.BounceImpulse;
    return true;
}

// Fast enough to carry the runner over the next gap.
float RunnerSim::PadHorizontalSpeed(float pad, float speed) const
{
    constexpr float Step = 0.5f;
    for (float x = pad; x <= pad + _p.PadGapLookahead; x += Step)
    {
        if (_track->HasGround(x))
            continue;
        const float gapEnd = _track->GapEndAt(x);
        const float flight = _p.BounceImpulse * 2 / _p.Gravity;
        return gapEnd < 0 ? speed : std::max(speed, (gapEnd + _p.PadLandMargin - _state.X) / flight);
    }
    return speed;
}

void RunnerSim::Jump(const Footing& on)
{
    RunnerState& s = _state;
    s.CrestJump =
        on.Slope <= _p.CrestSlopeThreshold && _track->SlopeAt(std::max(s.X - 1, 0.0f)) > _p.CrestSlopeThreshold;
    if (on.OnIce)
        EndSlide();
    LeaveGround(1);
    s.Speed = on.Cos * s.Speed;
    s.VelY = (on.OnIce ? _p.IceJumpFactor : 1) * _p.JumpImpulse * (on.InAsh ? _p.AshJumpFactor : 1);
}

void RunnerSim::LeaveGround(std::int32_t jumpsUsed)
{
    RunnerState& s = _state;
    s.Grounded = false;
    s.JumpsUsed = jumpsUsed;
    s.HoldTime = 0;
    s.AirTime = 0;
    s.Slamming = false;
    s.Vaulting = false;
}

// The tick that leaves the ground moves on already, but not yet up.
void RunnerSim::TakeOff(std::int32_t tick)
{
    const float prevX = _state.X;
    _state.X += _state.Speed * FixedDeltaTime * Pull();
    CrossGateAirborne(prevX, tick);
}

void RunnerSim::MoveOn(const Footing& on, std::int32_t tick)
{
    const RunnerState& s = _state;
    MoveTo(s.X + (on.Cos * s.Speed * Pull() + FerryCarry(s.Speed * Pull(), tick)) * FixedDeltaTime, on.Sin, on.Cos,
           tick);
}

// Along the ground, whose slope is what sin and cos say.
void RunnerSim::MoveTo(float nextX, float sin, float cos, std::int32_t tick)
{
    RunnerState& s = _state;
    if (TryEnterGate(nextX, tick))
    {
        s.X = nextX;
        return;
    }

    const bool footing = HasFooting(nextX, tick);
    const float ground = footing ? GroundYAt(nextX) : 0;
    s.X = nextX;
    if (footing && s.Y - ground <= GroundDropThreshold)
    {
        s.Y = ground;
        return;
    }
    // Over an edge without a jump: both are left.
    const float rise = sin * s.Speed;
    LeaveGround(0);
    s.VelY = footing ? std::max(0.0f, rise) : rise;
    s.Speed = cos * s.Speed;
}

float RunnerSim::LeaderGap() const
{
    float leader = _state.X;
    for (const RunnerState* const runner : _track->Runners())
        leader = std::max(leader, runner->X);
    return leader - _state.X;
}

bool RunnerSim::OnIce() const
{
    if (const LedgeSpan* const deck = Deck())
        return (deck->Kind == DeckKind::IceStep || deck->Kind == DeckKind::SnowTunnel) && deck->Contains(_state.X);
    return _track->IsIceAt(_state.X);
}

bool RunnerSim::InAsh() const
{
    const LedgeSpan* const deck = Deck();
    return _track->IsAshAt(_state.X) && !(deck && deck->Kind == DeckKind::Boardwalk);
}

bool RunnerSim::InWaveNow(std::int32_t tick) const
{
    return _state.FerryIndex < 0 && _state.LedgeIndex < 0 && _track->IsWaveAt(_state.X, tick) &&
           !_track->IsLavaAt(_state.X);
}

bool RunnerSim::OnLavaLowerPath() const
{
    return _track->OnLavaLowerPath(_state.X, _state.Y) ||
           (_state.LedgeIndex < 0 && _state.FerryIndex < 0 && _track->IsLavaAt(_state.X));
}

bool RunnerSim::OnScree() const
{
    return _state.LedgeIndex < 0 && _track->Profile().IsScreeAt(_state.X);
}
}
