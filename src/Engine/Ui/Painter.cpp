#include "Engine/Ui/Painter.h"

#include <algorithm>
#include <cmath>

#include <cairo.h>

namespace Tornik::Ui
{
namespace
{
double D(float value)
{
    return static_cast<double>(value);
}

void SetColor(cairo_t* target, Color color)
{
    cairo_set_source_rgba(target, D(color.R), D(color.G), D(color.B), D(color.A));
}
}

void Painter::BeginPath()
{
    cairo_new_path(_target);
}

void Painter::MoveTo(Vec2 to)
{
    cairo_move_to(_target, D(to.X), D(to.Y));
}

void Painter::LineTo(Vec2 to)
{
    cairo_line_to(_target, D(to.X), D(to.Y));
}

void Painter::Arc(Vec2 centre, float radius, float from, float to, Turn turn)
{
    const auto draw = turn == Turn::Clockwise ? cairo_arc : cairo_arc_negative;
    draw(_target, D(centre.X), D(centre.Y), D(std::max(radius, 0.0f)), D(from * Radians), D(to * Radians));
}

void Painter::ArcTo(Vec2 corner, Vec2 to, float radius)
{
    double x = D(corner.X);
    double y = D(corner.Y);
    if (cairo_has_current_point(_target))
        cairo_get_current_point(_target, &x, &y);
    const Vec2 back = Vec2{static_cast<float>(x), static_cast<float>(y)} - corner;
    const Vec2 on = to - corner;
    const float cross = back.X * on.Y - back.Y * on.X;
    const float lengths = Length(back) * Length(on);
    if (lengths < 1e-6f || std::abs(cross) < 1e-6f * lengths || radius <= 0)
    {
        LineTo(corner);
        return;
    }
    // The arc touches both sides at the same distance from the corner.
    const float half = std::acos(std::clamp(Dot(back, on) / lengths, -1.0f, 1.0f)) / 2;
    const float distance = radius / std::tan(half);
    const Vec2 begin = corner + back * (distance / Length(back));
    const Vec2 end = corner + on * (distance / Length(on));
    const Vec2 middle = back * (1 / Length(back)) + on * (1 / Length(on));
    const Vec2 centre = corner + middle * (radius / std::sin(half) / Length(middle));
    const auto angle = [centre](Vec2 p) { return std::atan2(p.Y - centre.Y, p.X - centre.X) * Degrees; };
    Arc(centre, radius, angle(begin), angle(end), cross < 0 ? Turn::Clockwise : Turn::CounterClockwise);
}

void Painter::BezierTo(Vec2 control1, Vec2 control2, Vec2 to)
{
    cairo_curve_to(_target, D(control1.X), D(control1.Y), D(control2.X), D(control2.Y), D(to.X), D(to.Y));
}

void Painter::QuadraticTo(Vec2 control, Vec2 to)
{
    double x = D(control.X);
    double y = D(control.Y);
    if (cairo_has_current_point(_target))
        cairo_get_current_point(_target, &x, &y);
    const Vec2 from{static_cast<float>(x), static_cast<float>(y)};
    BezierTo(from + (control - from) * (2.0f / 3), to + (control - to) * (2.0f / 3), to);
}

void Painter::RoundedRect(const Rect& rect, float radius)
{
    const float r = std::clamp(radius, 0.0f, std::min(rect.Width, rect.Height) / 2);
    cairo_new_sub_path(_target);
    Arc({rect.X + r, rect.Y + r}, r, 180, 270);
    Arc({rect.Right() - r, rect.Y + r}, r, 270, 360);
    Arc({rect.Right() - r, rect.Bottom() - r}, r, 0, 90);
    Arc({rect.X + r, rect.Bottom() - r}, r, 90, 180);
    ClosePath();
}

void Painter::ClosePath()
{
    cairo_close_path(_target);
}

void Painter::Fill()
{
    SetColor(_target, FillColor);
    cairo_set_fill_rule(_target, CAIRO_FILL_RULE_WINDING);
    cairo_fill_preserve(_target);
}

void Painter::Stroke()
{
    SetColor(_target, StrokeColor);
    cairo_set_line_width(_target, D(LineWidth));
    cairo_set_line_join(_target, LineJoin == LineJoin::Miter   ? CAIRO_LINE_JOIN_MITER
                                 : LineJoin == LineJoin::Round ? CAIRO_LINE_JOIN_ROUND
                                                               : CAIRO_LINE_JOIN_BEVEL);
    cairo_set_line_cap(_target, LineCap == LineCap::Round ? CAIRO_LINE_CAP_ROUND : CAIRO_LINE_CAP_BUTT);
    cairo_stroke_preserve(_target);
}
}
