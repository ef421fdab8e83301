#pragma once

#include <algorithm>

#include "Engine/Math/Vectors.h"

namespace Tornik::UI
{
// How much of the one lies on the other.
[[nodiscard]] constexpr float SharedArea(const Rect& a, const Rect& b)
{
    const float width = std::min(a.Right(), b.Right()) - std::max(a.X, b.X);
    const float height = std::min(a.Bottom(), b.Bottom()) - std::max(a.Y, b.Y);
    return std::max(width, 0.0f) * std::max(height, 0.0f);
}
}
