#pragma once

#include <span>
#include <vector>

#include "Engine/Ui/Mesh.h"

// Convex outlines in pixels, as boxes with round corners have them. They run clockwise as seen.
namespace Tornik::Ui
{
struct OutlinePoint
{
    Vec2 Place;
    Vec2 Uv{};
    bool IsCut = false; // the way to the next point is where something was cut away
};
using Outline = std::vector<OutlinePoint>;

// The direction, one pixel long, that leads out over the line from a to b.
[[nodiscard]] Vec2 Outward(Vec2 a, Vec2 b);
// Where the outline would run if it lay `distance` further outside.
[[nodiscard]] Outline Widened(const Outline& outline, float distance);
// What lies inside both.
[[nodiscard]] Outline Clipped(const Outline& outline, const Outline& by);
[[nodiscard]] bool Holds(const Outline& outer, const Outline& inner);

// Upright areas.
[[nodiscard]] Rect BoundsOf(const Outline& outline);
[[nodiscard]] Rect BoundsOf(std::span<const MeshVertex> corners);
[[nodiscard]] Rect Common(const Rect& a, const Rect& b); // without a size where they share nothing
[[nodiscard]] Rect Around(const Rect& a, const Rect& b); // the smallest that holds both
[[nodiscard]] bool Holds(const Rect& outer, const Rect& inner);
}
