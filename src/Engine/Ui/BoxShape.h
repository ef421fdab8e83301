#pragma once

#include <array>
#include <cstdint>

#include "Engine/Ui/BoxOutline.h"

namespace Tornik::Ui
{
class Painter;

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
    [[nodiscard]] bool IsOneColor() const;
    void Paint(Painter& painter) const;
    // Equal for shapes that look the same.
    [[nodiscard]] std::array<std::uint32_t, 19> Key() const;
};
}
