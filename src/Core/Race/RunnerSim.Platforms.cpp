#include <algorithm>
#include <cmath>

#include "Core/Race/RunnerSim.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Core
{
// What the platform adds to the way that the runner makes on it, both in metres per second.
float RunnerSim::FerryCarry(float own, std::int32_t tick) const
{
    constexpr float FrontEdge = 0.4f;
    const RunnerState& s = _state;
    if (s.FerryIndex < 0 || !s.Grounded)
        return 0;
    const FerrySpan& ferry = _track->Profile().Ferries()[s.FerryIndex];
    const float velocity = _track->FerryVelocity(s.FerryIndex, tick);
    if ((ferry.Surf || ferry.Chase) && !ferry.Present(tick + 1))
        return 0;
    if (ferry.Chase && velocity <= 0)
        return 0;
    const bool glides = ferry.Surf || ferry.Raft || ferry.Chase;
    if (!glides && !ferry.Shuttle)
        return velocity;
    if (!glides && _track->FerryDeckStart(s.FerryIndex, tick) + ferry.DeckLength >= ferry.End - 0.5f)
        return velocity;

    // Nobody runs off the front of these.
    const float front = _track->FerryDeckStart(s.FerryIndex, tick + 1) + ferry.DeckLength - FrontEdge;
    return std::max(-own, std::min(velocity - own, (front - s.X) / FixedDeltaTime - own));
}

bool RunnerSim::TryLandOnFerry(float prevY, std::int32_t tick)
{
    RunnerState& s = _state;
    s.FerryIndex = -1;
    if (s.VelY > 0)
        return false;
    const auto& ferries = _track->Profile().Ferries();
    for (int i = 0; i < static_cast<int>(ferries.size()); ++i)
    {
        const FerrySpan& ferry = ferries[i];
        if (s.X <= ferry.Start || s.X >= ferry.End || !_track->FerryOnDeck(i, s.X, tick) ||
            (ferry.Rack && !RackAtStation(*_track, i, tick)))
            continue;
        const float top = _track->FerryTopY(i, tick);
        if (prevY < top - 0.05f || s.Y > top)
            continue;
        _track->BoardLift(i, tick);
        s.FerryIndex = i;
        s.FerryY = top;
        Land(top, true);
        return true;
    }
    return false;
}

bool RunnerSim::RackAtStation(const TrackQuery& track, int ferry, std::int32_t tick)
{
    return track.FerryDeckStart(ferry, tick) <= track.Profile().Ferries()[ferry].Start + RackBoardSlack &&
           track.FerryVelocity(ferry, tick) >= 0;
}

bool RunnerSim::RidingRack(std::int32_t tick) const
{
    return _state.FerryIndex >= 0 && _track->Profile().Ferries()[_state.FerryIndex].Rack &&
           _track->FerryVelocity(_state.FerryIndex, tick) > 0;
}

bool RunnerSim::OnDrawDeck() const
{
    return _state.FerryIndex >= 0 && _track->Profile().Ferries()[_state.FerryIndex].Draw;
}

// A tram that comes from behind takes along whom it reaches at the height of its buffer.
void RunnerSim::TryGrabTram(float prevX, std::int32_t tick)
{
    constexpr float FasterBy = 0.5f;
    RunnerState& s = _state;
    if (!s.Grounded || s.FerryIndex >= 0 || s.HangFerry >= 0 || s.Sliding || s.StunRemaining > 0 ||
        s.PulledRemaining > 0 || s.Transformation == ItemKind::Balloon || s.Transformation == ItemKind::Ghost)
        return;
    const auto& ferries = _track->Profile().Ferries();
    for (int i = 0; i < static_cast<int>(ferries.size()); ++i)
    {
        const FerrySpan& tram = ferries[i];
        if (!tram.Chase || !tram.Present(tick) || !tram.Present(tick + 1) ||
            _track->FerryVelocity(i, tick) < s.Speed + FasterBy)
            continue;
        const float rear = _track->FerryDeckStart(i, tick + 1) - HangGap;
        const bool reached = prevX > _track->FerryDeckStart(i, tick) - HangGap && s.X <= rear;
        if (!reached || std::abs(s.Y - (tram.TopY - TrackProfile::TramFloor)) > HangCatchMargin)
            continue;
        s.HangFerry = i;
        s.HangRemaining = HangSeconds;
        s.X = rear;
        s.Y += HangStep;
        return;
    }
}

bool RunnerSim::StepHang(const RunnerInputFrame& input, std::int32_t tick)
{
    RunnerState& s = _state;
    if (s.HangFerry < 0)
        return false;
    float velocity = 0;
    if (s.Grounded && s.PulledRemaining <= 0)
    {
        velocity = _track->FerryVelocity(s.HangFerry, tick);
        s.HangRemaining -= FixedDeltaTime;
        const bool goesOn = velocity > 0 && _track->Profile().Ferries()[s.HangFerry].Present(tick + 1);
        if (input.JumpPressed && ModsFor(s).CanJump)
        {
            if (goesOn && _track->FerryVelocity(s.HangFerry, tick + HangClimbLandTicks) > 0)
            {
                Climb(velocity, tick);
                return true;
            }
        }
        else if (goesOn && s.HangRemaining > 0)
        {
            s.X = _track->FerryDeckStart(s.HangFerry, tick + 1) - HangGap;
            s.Y = GroundYAt(s.X) + HangStep;
            s.VelY = 0;
            EndSlide();
            return true;
        }
    }
    ReleaseHang(velocity);
    return false;
}

void RunnerSim::ReleaseHang(float speed)
{
    RunnerState& s = _state;
    if (s.HangFerry < 0)
        return;
    s.HangFerry = -1;
    s.HangRemaining = 0;
    s.Speed = std::max(s.Speed, std::min(speed, _p.MaxSpeed));
    if (s.Grounded)
        s.Y = GroundYAt(s.X);
}

void RunnerSim::DropHang()
{
    ReleaseHang(0);
}

// From the tram's rear onto its roof.
void RunnerSim::Climb(float tramSpeed, std::int32_t tick)
{
    RunnerState& s = _state;
    LeaveGround(1);
    s.CrestJump = false;
    s.HangFerry = -1;
    s.HangRemaining = 0;
    s.Speed = std::min(tramSpeed + HangClimbBoost, _p.MaxSpeed);
    s.VelY = _p.JumpImpulse;
    s.AutoHoldRemaining = _p.HoldTimeMax;
    TakeOff(tick);
}
}
