#include "Kit/TextRect.h"

#include <algorithm>

namespace Tornik::UI
{
Rect PlaceText(const Ui::TextElement& text, const Rect& room, Vec2 size)
{
    const auto align = static_cast<int>(text.Resolved().TextAlign);
    const auto share = [](int place) { return static_cast<float>(place) / 2; };
    return {room.X + (room.Width - size.X) * share(align % 3), room.Y + (room.Height - size.Y) * share(align / 3),
            size.X, size.Y};
}

Rect TextRect(const Ui::TextElement& text)
{
    const Rect room = text.ToPanel(text.ContentRect());
    const Vec2 size = text.MeasureAtMost(text.Text(), room.Width);
    return PlaceText(text, room, {std::min(size.X, room.Width), std::min(size.Y, room.Height)});
}
}
