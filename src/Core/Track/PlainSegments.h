#pragma once

#include "Core/Track/RouteBuild.h"

namespace Tornik::Core
{
// Lays a segment that is no set piece, from x at height y. Returns the height at its end.
float AddPlainSegment(const SegmentSpec& segment, float x, float y, RouteBuild& b);
}
