#pragma once

#include "Core/Track/RouteBuild.h"

namespace Tornik::Core
{
// Whether a hazard stands on such a segment, and nothing else.
[[nodiscard]] bool IsHazardSegment(TrackSegmentKind kind);

// Lays a segment that is no set piece, from x at height y. Returns the height at its end.
float AddPlainSegment(const SegmentSpec& segment, float x, float y, RouteBuild& b);
}
