#include "Engine/Ui/BoxShape.h"

#include <algorithm>
#include <cmath>

#include <cairo.h>

#include "Engine/Ui/Painter.h"

namespace Tornik::Ui
{
Radii Radii::Of(const Style& s, Vec2 size)
{
    Radii r{{s.BorderTopLeftRadius, s.BorderTopRightRadius, s.BorderBottomRightRadius, s.BorderBottomLeftRadius}};
    // No two corners may want more than a side has.
    const float sides[4] = {size.X, size.Y, size.X, size.Y};
    float share = 1;
    for (int i = 0; i < 4; ++i)
        if (const float wanted = r.Corners[i] + r.Corners[(i + 1) % 4]; wanted > sides[i])
            share = std::min(share, sides[i] / wanted);
    for (float& corner : r.Corners)
        corner *= share;
    return r;
}

Radii Radii::Inside(const Edges& e) const
{
    const float widths[4] = {std::max(e.Left, e.Top), std::max(e.Top, e.Right), std::max(e.Right, e.Bottom),
                             std::max(e.Bottom, e.Left)};
    Radii inner;
    for (int i = 0; i < 4; ++i)
        inner.Corners[i] = std::max(Corners[i] - widths[i], 0.0f);
    return inner;
}

Rect Inset(const Rect& rect, const Edges& e)
{
    return {rect.X + e.Left, rect.Y + e.Top, std::max(rect.Width - e.Left - e.Right, 0.0f),
            std::max(rect.Height - e.Top - e.Bottom, 0.0f)};
}

Edges BoxShape::Ends() const
{
    const float(&r)[4] = Corners.Corners;
    // At least one, so that what is stretched never borders on the emptiness around the picture.
    const auto pixels = [this](float a, float b, float border) {
        return std::max(std::ceil(std::max({a, b, border}) * Scale), 1.0f);
    };
    return {pixels(r[0], r[3], Border.Left), pixels(r[0], r[1], Border.Top), pixels(r[1], r[2], Border.Right),
            pixels(r[2], r[3], Border.Bottom)};
}

std::array<std::uint32_t, 15> BoxShape::Key() const
{
    const auto number = [this](float units)
    { return static_cast<std::uint32_t>(RoundHalfEvenToInt(static_cast<double>(units * Scale * 8))); };
    const auto color = [](Color c)
    {
        const Color32 bytes = ToColor32(c);
        return static_cast<std::uint32_t>(bytes.R << 24 | bytes.G << 16 | bytes.B << 8 | bytes.A);
    };
    const float(&r)[4] = Corners.Corners;
    return {number(r[0]),
            number(r[1]),
            number(r[2]),
            number(r[3]),
            number(Border.Left),
            number(Border.Top),
            number(Border.Right),
            number(Border.Bottom),
            static_cast<std::uint32_t>(Size.X),
            static_cast<std::uint32_t>(Size.Y),
            static_cast<std::uint32_t>(IsBorder          ? 1
                                       : HalfUnderBorder ? 2
                                                         : 0),
            color(Colors[0]),
            color(Colors[1]),
            color(Colors[2]),
            color(Colors[3])};
}

void BoxShape::Paint(Painter& painter) const
{
    const Rect box{0, 0, Size.X / Scale, Size.Y / Scale};
    const auto trace = [&](const Edges& edges)
    {
        const Rect inside = Inset(box, edges);
        const Radii radii = Corners.Inside(edges);
        const float(&r)[4] = radii.Corners;
        painter.MoveTo({inside.X, inside.Y + r[0]});
        painter.Arc({inside.X + r[0], inside.Y + r[0]}, r[0], 180, 270);
        painter.Arc({inside.Right() - r[1], inside.Y + r[1]}, r[1], 270, 360);
        painter.Arc({inside.Right() - r[2], inside.Bottom() - r[2]}, r[2], 0, 90);
        painter.Arc({inside.X + r[3], inside.Bottom() - r[3]}, r[3], 90, 180);
        painter.ClosePath();
    };
    painter.FillColor = Color::White();
    if (!IsBorder)
    {
        const float part = HalfUnderBorder ? 0.5f : 0;
        trace({Border.Left * part, Border.Top * part, Border.Right * part, Border.Bottom * part});
        painter.Fill();
        return;
    }
    // The border is what lies between two outlines; where its sides differ, each paints its own quarter.
    cairo_t* target = painter.Target();
    trace({});
    trace(Border);
    cairo_set_fill_rule(target, CAIRO_FILL_RULE_EVEN_ODD);
    cairo_clip(target);
    const Rect inside = Inset(box, Border);
    const Vec2 outer[4] = {{0, 0}, {box.Width, 0}, {box.Width, box.Height}, {0, box.Height}};
    const Vec2 inner[4] = {{inside.X, inside.Y},
                           {inside.Right(), inside.Y},
                           {inside.Right(), inside.Bottom()},
                           {inside.X, inside.Bottom()}};
    const bool isOneColor =
        std::all_of(std::begin(Colors), std::end(Colors), [this](Color c) { return c == Colors[0]; });
    painter.FillColor = Colors[0];
    if (isOneColor)
    {
        painter.RoundedRect({-1, -1, box.Width + 2, box.Height + 2}, 0);
        painter.Fill();
        return;
    }
    const float widths[4] = {Border.Top, Border.Right, Border.Bottom, Border.Left};
    for (int side = 0; side < 4; ++side)
    {
        if (widths[side] <= 0)
            continue;
        // Round corners reach further in than the border is wide, so each quarter goes on to the middle.
        const int next = (side + 1) % 4;
        const Vec2 centre = box.Center();
        painter.FillColor = Colors[side];
        painter.BeginPath();
        painter.MoveTo(outer[side]);
        painter.LineTo(outer[next]);
        painter.LineTo(inner[next]);
        painter.LineTo(centre);
        painter.LineTo(inner[side]);
        painter.ClosePath();
        painter.Fill();
    }
}
}
