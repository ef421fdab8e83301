#include "Kit/Painted/Glyph.h"

namespace Tornik::UI
{
Glyph::Glyph(std::string_view classes) : Element(classes)
{
    SetPickable(false);
    OnPaint(
        [this](Ui::Painter& painter)
        {
            const Rect area = ContentRect();
            if (area.Width > 0 && area.Height > 0)
                Draw(painter, area);
        });
}

void Glyph::Follow(std::string_view property, Color& color)
{
    On(Ui::EventKind::StyleResolved, [this, name = std::string(property), &color](Ui::UiEvent&)
       { Change(color, CustomColor(name).value_or(color)); });
}

void Glyph::Path(Ui::Painter& painter, std::initializer_list<Vec2> points, bool isClosed)
{
    painter.BeginPath();
    for (const Vec2 point : points)
        painter.LineTo(point); // the first begins the path
    if (isClosed)
        painter.ClosePath();
}

void Glyph::Disc(Ui::Painter& painter, Vec2 centre, float radius)
{
    painter.BeginPath();
    painter.Arc(centre, radius, 0, 360);
    painter.ClosePath();
}
}
