#pragma once

#include "Core/Track/TrackSpans.h"
#include "Track/Routes/RouteSite.h"

// Flights of steps that are a slope with something across it: hewn stones in the mountains, basalt on lava, ridges of
// snow in the north.
namespace Tornik::Track::SlopeSteps
{
enum class Kind : std::uint8_t
{
    None, // real steps
    Stone,
    Basalt,
    Snow
};
[[nodiscard]] Kind KindOf(const BiomeProfile& look);
// On the slope itself, which is ground like any other.
void Add(const RouteSite& site, const Core::StairSpan& flight, Kind kind);
}
