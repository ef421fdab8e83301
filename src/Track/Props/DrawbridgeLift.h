#pragma once

#include <cstdint>

#include "Core/Track/FerrySpan.h"
#include "Core/Track/TrackSnapshot.h"

// How far a drawbridge is raised where it is shown: 0 flat, 1 whole. The race only knows whether it bears runners.
namespace Tornik::Track::DrawbridgeLift
{
inline constexpr float Degrees = 60; // at 1

// By the bridge's own cycle and the last ticks at which a runner was on it or below it. Ticks may be in between.
[[nodiscard]] float At(const Core::FerrySpan& bridge, float tick, std::int32_t lastRide = Core::TrackSnapshot::NoRide,
                       std::int32_t lastUnder = Core::TrackSnapshot::NoRide);
}
