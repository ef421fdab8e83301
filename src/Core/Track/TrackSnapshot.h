#pragma once

#include <cstdint>
#include <vector>

#include "Core/Track/FerrySpan.h"

namespace Tornik::Core
{
// All that a race changes on its course, one entry per span of the profile's lists. TrackQuery keeps its own in one,
// and copies it to and from others for rollback. Ticks are those of the race.
struct TrackSnapshot
{
    static constexpr std::int32_t NoRide = -1'073'741'824; // never, with room to add and subtract ticks

    struct Bridge
    {
        bool Collapsed = false;
        std::int32_t CollapseTick = 0;

        bool operator==(const Bridge&) const = default;
    };
    // The latest two ticks of something that runners do to a drawbridge, so that a tick can ask for those before it.
    struct Marks
    {
        std::int32_t Last = NoRide;
        std::int32_t Previous = NoRide;

        bool operator==(const Marks&) const = default;
    };
    struct Platform
    {
        LiftBoarding Lift;
        Marks Ride;  // a runner was on it
        Marks Under; // a runner was below it

        bool operator==(const Platform&) const = default;
    };

    std::vector<Bridge> Bridges;
    std::vector<std::int32_t> GateOpenUntil; // first tick at which the gate is closed again
    std::vector<std::int32_t> PlateTouch;    // tick of the first step on it; -1 = none
    std::vector<Platform> Platforms;
    std::int32_t PlateTick = 0; // the latest tick that looked at the plates

    bool operator==(const TrackSnapshot&) const = default;
};
}
