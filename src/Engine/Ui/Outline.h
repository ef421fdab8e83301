#pragma once

#include <vector>

#include "Engine/Math/Vectors.h"

// Convex outlines in pixels, as boxes with round corners have them. They run clockwise as seen.
namespace Tornik::Ui
{
struct OutlinePoint
{
    Vec2 Place;
    Vec2 Uv{};
};
using Outline = std::vector<OutlinePoint>;

// Where the outline would run if it lay `distance` further outside.
[[nodiscard]] Outline Widened(const Outline& outline, float distance);
// What lies inside both.
[[nodiscard]] Outline Clipped(const Outline& outline, const Outline& by);
// Whether `inner` lies within, and not closer to the edge than `distance`.
[[nodiscard]] bool Holds(const Outline& outer, const Outline& inner, float distance);
}
