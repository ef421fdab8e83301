#pragma once

#include <cstdint>
#include <string_view>

#include "Engine/Math/Vectors.h"

typedef struct _cairo cairo_t;

namespace Tornik::Ui
{
enum class LineJoin : std::uint8_t
{
    Miter,
    Round,
    Bevel
};
enum class LineCap : std::uint8_t
{
    Butt,
    Round
};
enum class Turn : std::uint8_t
{
    Clockwise,
    CounterClockwise
};

// Draws paths in panel units from the element's top left, y down. Colours, width, joins and caps stay as they are set
// until the drawing is done. A path stays after Fill and Stroke: both can follow each other on the same one.
class Painter
{
public:
    explicit Painter(cairo_t* target) : _target(target) {}

    Color FillColor = Color::Black();
    Color StrokeColor = Color::Black();
    float LineWidth = 1;
    Ui::LineJoin LineJoin = Ui::LineJoin::Miter;
    Ui::LineCap LineCap = Ui::LineCap::Butt;

    void BeginPath();
    void MoveTo(Vec2 to);
    void LineTo(Vec2 to);
    // Degrees, 0 along +x and growing clockwise as seen. A line leads to the arc's beginning.
    void Arc(Vec2 centre, float radius, float from, float to, Turn turn = Turn::Clockwise);
    // A corner at `corner` on the way to `to`, rounded by an arc that touches both sides.
    void ArcTo(Vec2 corner, Vec2 to, float radius);
    void BezierTo(Vec2 control1, Vec2 control2, Vec2 to);
    void QuadraticTo(Vec2 control, Vec2 to);
    void RoundedRect(const Rect& rect, float radius);
    void ClosePath();

    void Fill(); // non-zero winding
    void Stroke();

    [[nodiscard]] cairo_t* Target() const { return _target; } // for texts

private:
    cairo_t* _target;
};
}
