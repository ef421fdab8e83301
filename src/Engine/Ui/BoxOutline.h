#pragma once

#include "Engine/Ui/Element.h"
#include "Engine/Ui/Outline.h"

// Where the edge of a box runs.
namespace Tornik::Ui
{
// How far the corners of a box are round, across and down, clockwise from the top left.
struct Radii
{
    Vec2 Corners[4] = {};

    [[nodiscard]] static Radii Of(const Style& style, Vec2 size);
    [[nodiscard]] bool AreZero() const;
    // Those of a box that lies `edges` further inside.
    [[nodiscard]] Radii Inside(const Edges& edges) const;
};

[[nodiscard]] Edges BorderOf(const Style& style);
[[nodiscard]] Rect Inset(const Rect& rect, const Edges& edges);

// In pixels, with `steps` + 1 points for each corner.
[[nodiscard]] Outline OutlineOf(const Rect& box, const Radii& radii, int steps, const Affine& transform);
// Square corners, on whole pixels if asked for.
[[nodiscard]] Outline OutlineOf(const Rect& box, const Affine& transform, bool onPixels = false);
// Enough that the eye sees no corners.
[[nodiscard]] int StepsFor(const Radii& radii, const Affine& transform);
// The outline of a square box, with the part of a texture that it shows.
[[nodiscard]] Outline WithUv(Outline outline, const Rect& uv, const Affine& transform);
}
