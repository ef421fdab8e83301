#include <algorithm>

#include "Core/Race/RunnerSim.h"
#include "Core/Race/Timers.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Core
{
// A balloon floats at its own speed over gaps and slopes. It flaps up, dives, and bursts on what stands in its way.
void RunnerSim::StepBalloon(const RunnerInputFrame& input)
{
    constexpr float Rise = 3; // of BalloonHighLift, per second of holding
    constexpr float Sink = 1.2f;
    constexpr float DiveEase = 10; // per second
    constexpr float FloatEase = 6;
    RunnerState& s = _state;
    s.Grounded = false;
    s.Slamming = false;
    s.Vaulting = false;
    s.VelY = 0;
    s.JumpsUsed = 1;
    s.SlipRemaining = 0;
    s.FerryIndex = -1;
    const LedgeSpan* const tunnel = EnclosedDeck();
    if (!tunnel)
        s.LedgeIndex = -1;

    const float speed = _p.BaseSpeed * _p.BalloonSpeedFactor;
    const float nextX = s.X + Pull() * (speed * FixedDeltaTime);
    if (_track->HasGround(nextX))
        s.BalloonBaseY = GroundYAt(nextX);

    if (input.SlidePressed)
    {
        s.BalloonFlap = 0;
        s.BalloonDive = _p.BalloonDiveSeconds;
    }
    else if (input.JumpPressed)
    {
        s.BalloonDive = 0;
        s.BalloonFlap = std::max(s.BalloonFlap, _p.BalloonFlapHeight);
    }

    const bool diving = s.BalloonDive > 0;
    float height = _p.BalloonDiveHeight;
    if (diving)
    {
        if (_track->IsInsideTunnel(s.X) || _track->IsInsideTunnel(s.X + _p.TunnelApproach))
            s.BalloonDive = std::max(s.BalloonDive, FixedDeltaTime);
        else
            CountDown(s.BalloonDive);
    }
    else
    {
        s.BalloonFlap = input.JumpHeld
                            ? std::min(_p.BalloonHighLift, s.BalloonFlap + _p.BalloonHighLift * Rise * FixedDeltaTime)
                            : std::max(0.0f, s.BalloonFlap - _p.BalloonHighLift * Sink * FixedDeltaTime);
        height = _p.BalloonHoverHeight + s.BalloonFlap;
    }
    float target = s.BalloonBaseY + height;
    if (tunnel)
        target = std::min(target, tunnel->TopY + tunnel->Ceiling - _p.StandHeight);

    s.Sliding = diving;
    s.X = nextX;
    s.Speed = speed;
    s.Y += (target - s.Y) * std::min(1.0f, (diving ? DiveEase : FloatEase) * FixedDeltaTime);
    if (_track->HasGround(nextX)) // which may rise faster than a balloon
        s.Y = std::max(s.Y, s.BalloonBaseY);
    PopOnObstacle();
}

void RunnerSim::PopOnObstacle()
{
    RunnerState& s = _state;
    const ObstacleSpan* const obstacle = _track->TryGetNextObstacle(s.X, 0);
    if (!obstacle || s.X < obstacle->Start || s.X > obstacle->End || obstacle->Kind == ObstacleKind::Low)
        return;
    const float ground = _track->HeightAt(s.X);
    if (ground + obstacle->Bottom >= s.Y + BodyHeight() || s.Y >= ground + obstacle->Top)
        return;
    s.Transformation = ItemKind::None;
    s.TransformRemaining = 0;
    s.BalloonDive = 0;
    ++s.BalloonPops;
    Crash(*obstacle);
}

void RunnerSim::ClearWind(RunnerState& state)
{
    state.WindLandX = 0;
    state.WindTarget = -1;
    state.WindPhase = 0;
    state.WindTicks = 0;
}

void RunnerSim::BeginWind(std::int32_t target)
{
    RunnerState& s = _state;
    DropHang();
    ClearWind(s);
    s.WindTarget = target;
    s.WindPhase = 1;
    s.FerryIndex = -1;
    s.LedgeIndex = -1;
    s.Grounded = false;
    s.VelY = 0;
    s.JumpsUsed = 2;
    s.HoldTime = 0;
    EndMoves();
}

void RunnerSim::Carry(float x, float y, float velY)
{
    _state.X = x;
    _state.Y = y;
    _state.VelY = velY;
}

void RunnerSim::LandWind(float x, std::int32_t ledge, float speed)
{
    ClearWind(_state);
    Warp(x, ledge);
    _state.Speed = std::max(_state.Speed, std::min(speed, _p.MaxSpeed));
    ++_state.WindsUsed;
}

void RunnerSim::BreakWind()
{
    RunnerState& s = _state;
    if (s.WindTarget < 0)
        return;
    ClearWind(s);
    s.LedgeIndex = -1;
    s.Grounded = false;
    s.VelY = std::max(s.VelY, 0.0f);
    s.CrestJump = false;
    s.JumpsUsed = 1;
    s.HoldTime = 0;
}
}
