#include "Engine/Ui/BoxShape.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include <cairo.h>

#include "Engine/Ui/Painter.h"

namespace Tornik::Ui
{
Edges BoxShape::Ends() const
{
    const Vec2(&r)[4] = Corners.Corners;
    // At least one, so that what is stretched never borders on the emptiness around the picture.
    const auto pixels = [this](float a, float b, float border) {
        return std::max(std::ceil(std::max({a, b, border}) * Scale), 1.0f);
    };
    return {pixels(r[0].X, r[3].X, Border.Left), pixels(r[0].Y, r[1].Y, Border.Top),
            pixels(r[1].X, r[2].X, Border.Right), pixels(r[2].Y, r[3].Y, Border.Bottom)};
}

bool BoxShape::IsOneColor() const
{
    return std::all_of(std::begin(Colors), std::end(Colors), [this](Color c) { return c == Colors[0]; });
}

std::array<std::uint32_t, 19> BoxShape::Key() const
{
    const auto number = [this](float units)
    { return static_cast<std::uint32_t>(RoundHalfEvenToInt(static_cast<double>(units * Scale * 8))); };
    const auto color = [](Color c)
    {
        const Color32 bytes = ToColor32(c);
        return static_cast<std::uint32_t>(bytes.R << 24 | bytes.G << 16 | bytes.B << 8 | bytes.A);
    };
    const Vec2(&r)[4] = Corners.Corners;
    return {number(r[0].X),
            number(r[0].Y),
            number(r[1].X),
            number(r[1].Y),
            number(r[2].X),
            number(r[2].Y),
            number(r[3].X),
            number(r[3].Y),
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
        const Vec2(&r)[4] = radii.Corners;
        // A quarter of an ellipse; one without a size is the corner itself.
        const auto corner = [&](Vec2 centre, Vec2 radius, double from)
        {
            cairo_t* target = painter.Target();
            cairo_save(target);
            cairo_translate(target, static_cast<double>(centre.X), static_cast<double>(centre.Y));
            constexpr float least = 1e-4f; // nothing can be drawn at a scale of 0
            cairo_scale(target, static_cast<double>(std::max(radius.X, least)),
                        static_cast<double>(std::max(radius.Y, least)));
            cairo_arc(target, 0, 0, 1, from * std::numbers::pi / 2, (from + 1) * std::numbers::pi / 2);
            cairo_restore(target);
        };
        painter.MoveTo({inside.X, inside.Y + r[0].Y});
        corner({inside.X + r[0].X, inside.Y + r[0].Y}, r[0], 2);
        corner({inside.Right() - r[1].X, inside.Y + r[1].Y}, r[1], 3);
        corner({inside.Right() - r[2].X, inside.Bottom() - r[2].Y}, r[2], 0);
        corner({inside.X + r[3].X, inside.Bottom() - r[3].Y}, r[3], 1);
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
    painter.FillColor = Colors[0];
    if (IsOneColor())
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
