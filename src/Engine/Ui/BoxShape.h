#pragma once

#include <array>
#include <cstdint>

#include "Engine/Ui/Element.h"

namespace Tornik::Ui
{
class Painter;

// The radii of a box's corners, clockwise from the top left.
struct Radii
{
    float Corners[4] = {};

    [[nodiscard]] static Radii Of(const Style& style, Vec2 size);
    [[nodiscard]] bool AreZero() const { return Corners[0] + Corners[1] + Corners[2] + Corners[3] <= 0; }
    // Those of a box that lies `edges` further inside.
    [[nodiscard]] Radii Inside(const Edges& edges) const;
};

[[nodiscard]] Rect Inset(const Rect& rect, const Edges& edges);

// What has to be painted of a box: its filling or its border, in white unless the sides differ. Sizes in panel units.
struct BoxShape
{
    Radii Corners;
    Edges Border;
    float Scale = 1; // pixels per unit
    Vec2 Size{};     // pixels
    bool IsBorder = false;
    bool HalfUnderBorder = false; // the filling ends half-way under a solid border, or it would shine through outside
    Color Colors[4] = {Color::White(), Color::White(), Color::White(), Color::White()}; // top, right, bottom, left

    // Pixels at each edge that can't be stretched.
    [[nodiscard]] Edges Ends() const;
    void Paint(Painter& painter) const;
    // Equal for shapes that look the same.
    [[nodiscard]] std::array<std::uint32_t, 15> Key() const;
};
}
