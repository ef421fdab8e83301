#pragma once

#include <span>

#include "Engine/Math/Vectors.h"
#include "Services/Input/Pad.h"

// Where a step from one thing on the screen leads, when others lie in all directions around it.
namespace Tornik::Services::SpatialNav
{
// The best of the candidates, as its number: what lies straight ahead before what lies aside, and near before far. Of
// equals the first. -1 without one. `skip` is a candidate that doesn't count, such as the source itself.
[[nodiscard]] int Find(const Rect& source, NavDir direction, std::span<const Rect> candidates, int skip = -1);
}
