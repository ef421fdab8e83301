#pragma once

#include <cstdint>
#include <optional>

namespace Tornik::Core
{
class TrackQuery;
}

namespace Tornik::Items
{
// How high lies what was left at x: on the ground, or on a platform that is over the gap there now. None while nothing
// bears it.
[[nodiscard]] std::optional<float> FloorAt(const Core::TrackQuery& track, float x, std::int32_t tick);
}
