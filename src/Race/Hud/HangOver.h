#pragma once

#include <algorithm>

#include "Engine/Ui/Element.h"

namespace Tornik::Race
{
// Hangs a text over a point of the panel, in its middle, but never at the sides of the layer that its anchor is in.
inline void HangOver(Ui::Element& text, Vec2 point)
{
    Ui::Element& anchor = *text.Parent();
    const Ui::Element& layer = *anchor.Parent();
    constexpr float Edge = 24; // panel units, with the outline
    Rect room = layer.WorldRect();
    room.X += Edge;
    room.Width -= 2 * Edge;
    const float half = text.LayoutRect().Width / 2;
    if (half > 0) // it has been laid out
        point.X = std::clamp(point.X, room.X + half, std::max(room.X + half, room.Right() - half));
    const Vec2 place = layer.ToLocal(point);
    anchor.Set(&Ui::Style::Translate, {place.X, place.Y});
}
}
