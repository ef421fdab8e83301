#include <algorithm>
#include <cmath>

#include "Core/Track/TrackQuery.h"

// Moving platforms as one race has them: lifts that left early, drawbridges that wait for runners.
namespace Tornik::Core
{
namespace
{
void Mark(TrackSnapshot::Marks& marks, std::int32_t tick)
{
    if (marks.Last < tick)
        marks = {.Last = tick, .Previous = marks.Last};
}

std::int32_t LastBefore(const TrackSnapshot::Marks& marks, std::int32_t tick)
{
    return marks.Last < tick ? marks.Last : marks.Previous;
}
}

float TrackQuery::FerryDeckStart(int ferry, std::int32_t tick) const
{
    return _profile->Ferries()[ferry].DeckStart(tick, _state.Platforms[ferry].Lift);
}
float TrackQuery::FerryVelocity(int ferry, std::int32_t tick) const
{
    return _profile->Ferries()[ferry].Velocity(tick, _state.Platforms[ferry].Lift);
}
float TrackQuery::FerryTopY(int ferry, std::int32_t tick) const
{
    return _profile->Ferries()[ferry].TopYAt(tick, _state.Platforms[ferry].Lift);
}

bool TrackQuery::FerryOnDeck(int ferry, float x, std::int32_t tick) const
{
    const FerrySpan& span = _profile->Ferries()[ferry];
    if (span.Draw)
        return span.Start <= x && x <= span.End && DrawDown(ferry, tick);
    return span.OnDeck(x, tick, _state.Platforms[ferry].Lift);
}

void TrackQuery::BoardLift(int ferry, std::int32_t tick)
{
    const FerrySpan& span = _profile->Ferries()[ferry];
    LiftBoarding& lift = _state.Platforms[ferry].Lift;
    const std::int32_t cycle = span.CycleIndex(tick);
    const float seconds = span.SecondsIntoCycle(tick);
    const bool gone = seconds >= FerrySpan::LiftDwellA;
    if (span.Lift() && lift.SkipCycle != cycle && !gone)
        lift = {cycle, std::min(FerrySpan::LiftDwellA, seconds + FerrySpan::LiftLeaveDelay)};
}

bool TrackQuery::LiftDocked(int ferry, std::int32_t tick, std::int32_t aheadTicks) const
{
    const FerrySpan& span = _profile->Ferries()[ferry];
    const float docked = span.Start + 0.05f;
    return span.Rise != 0 && FerryDeckStart(ferry, tick) <= docked &&
           FerryDeckStart(ferry, tick + aheadTicks) <= docked;
}

void TrackQuery::RideFerry(int ferry, std::int32_t tick)
{
    if (_profile->Ferries()[ferry].Draw)
        Mark(_state.Platforms[ferry].Ride, tick);
}
void TrackQuery::UnderFerry(int ferry, std::int32_t tick)
{
    if (_profile->Ferries()[ferry].Draw)
        Mark(_state.Platforms[ferry].Under, tick);
}

bool TrackQuery::DrawRidden(int ferry, std::int32_t tick) const
{
    return LastBefore(_state.Platforms[ferry].Ride, tick) >= tick - 1;
}

bool TrackQuery::DrawDown(int ferry, std::int32_t tick) const
{
    if (DrawRidden(ferry, tick))
        return true;
    return _profile->Ferries()[ferry].Present(tick) &&
           LastBefore(_state.Platforms[ferry].Under, tick) < tick - FerrySpan::DrawWarnTicks;
}

bool TrackQuery::DrawShallowUnder(int ferry, float x, float y) const
{
    constexpr float Slack = 0.05f; // who is closer to the deck stands on it
    const FerrySpan& span = _profile->Ferries()[ferry];
    return span.Draw && x >= span.Start && x < (span.Start + span.End) * 0.5f && _profile->HasGround(x) &&
           span.TopY - _profile->HeightAt(x) < TrackProfile::DrawHeadroom && y < span.TopY - Slack;
}

bool TrackQuery::RaftUnderAfter(float x, float speed, std::int32_t tick, float flightSeconds, int exceptFerry) const
{
    constexpr float Edge = 0.5f;
    const std::int32_t flight = TruncateToInt(flightSeconds * 60);
    const float landing = speed * flightSeconds + x;
    for (int i = 0; i < static_cast<int>(_profile->Ferries().size()); ++i)
    {
        const FerrySpan& raft = _profile->Ferries()[i];
        if (!raft.Raft || i == exceptFerry)
            continue;
        const float start = flightSeconds * FerrySpan::RaftSpeed + raft.DeckStart(tick);
        // A raft that starts its cycle anew meanwhile is elsewhere.
        const bool stays = std::abs(raft.DeckStart(tick + flight) - start) <= 1;
        if (stays && landing >= start + Edge && landing <= start + raft.DeckLength - Edge)
            return true;
    }
    return false;
}
}
