#include "Kit/Painted/ScopeGlyph.h"

#include <algorithm>

namespace Tornik::UI
{
void ScopeGlyph::Person(Ui::Painter& painter, float x, float middle, float height)
{
    Disc(painter, {x, middle - 0.2f * height}, 0.14f * height);
    painter.Fill();
    const float radius = 0.2f * height;
    painter.BeginPath();
    painter.MoveTo({x - radius, middle + 0.3f * height});
    painter.Arc({x, middle + 0.16f * height}, radius, 180, 360);
    painter.LineTo({x + radius, middle + 0.3f * height});
    painter.ClosePath();
    painter.Fill();
}

void ScopeGlyph::Draw(Ui::Painter& painter, const Rect& area)
{
    const float width = area.Width;
    const float height = area.Height;
    const float middle = height / 2;
    painter.FillColor = painter.StrokeColor = DefaultInk;
    painter.LineJoin = Ui::LineJoin::Round;
    painter.LineCap = Ui::LineCap::Round;
    if (_count >= 2)
    {
        for (const float share : {0.2f, 0.5f, 0.8f})
            Person(painter, share * width, middle, 0.92f * height);
        return;
    }
    Person(painter, (_isBack ? 0.64f : 0.36f) * width, middle, height);
    const float tip = (_isBack ? 0.2f : 0.8f) * width;
    const float arms = tip + (_isBack ? 0.2f : -0.2f) * height;
    painter.LineWidth = std::max(2.5f, 0.11f * height);
    Path(painter, {{arms, middle - 0.2f * height}, {tip, middle}, {arms, middle + 0.2f * height}}, false);
    painter.Stroke();
}

void BoxGlyph::Draw(Ui::Painter& painter, const Rect& area)
{
    constexpr float Stroke = 4;
    constexpr Color Body{1, 0.82f, 0.25f, 1};
    constexpr Color Band{1, 0.44f, 0.71f, 1};
    const Vec2 size{area.Width, area.Height};
    const float side = std::min(size.X, size.Y) - Stroke;
    if (side <= 0)
        return;
    painter.LineWidth = Stroke;
    painter.LineJoin = Ui::LineJoin::Round;
    painter.StrokeColor = DefaultInk.WithAlpha(_isOutline ? 0.4f : 1);
    const auto add = [&](const Rect& place, float radius, Color fill)
    {
        painter.BeginPath();
        painter.RoundedRect(place, radius);
        painter.FillColor = fill;
        if (!_isOutline)
            painter.Fill();
        painter.Stroke();
    };
    const Vec2 corner = (size - Vec2{side, side}) * 0.5f;
    const float band = 0.24f * side;
    add({corner.X, corner.Y, side, side}, 0.2f * side, Body);
    add({corner.X - 1, corner.Y + (side - band) / 2, side + 2, band}, 0.3f * band, Band);
}
}
