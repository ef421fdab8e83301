#include "Kit/Painted/HandGlyph.h"

#include <array>
#include <cmath>

#include "Engine/Clock.h"

namespace Tornik::UI
{
namespace
{
struct Oval
{
    Vec2 Centre; // all shares of the element's size
    Vec2 Radii;
};

void Prepare(Ui::Painter& painter, Color fill, Color ink, float stroke)
{
    painter.FillColor = fill;
    painter.StrokeColor = ink;
    painter.LineWidth = stroke;
}

void FillAndStroke(Ui::Painter& painter)
{
    painter.Fill();
    painter.Stroke();
}

void Ellipse(Ui::Painter& painter, Vec2 size, const Oval& oval)
{
    constexpr int Points = 28;
    painter.BeginPath();
    for (int i = 0; i < Points; ++i)
    {
        const float angle = static_cast<float>(i) * 360 / Points * Radians;
        painter.LineTo({(oval.Centre.X + std::cos(angle) * oval.Radii.X) * size.X,
                        (oval.Centre.Y + std::sin(angle) * oval.Radii.Y) * size.Y});
    }
    painter.ClosePath();
    FillAndStroke(painter);
}

void Capsule(Ui::Painter& painter, Vec2 from, Vec2 to, float radius)
{
    const Vec2 along = (to - from) * (1 / Length(to - from));
    const Vec2 side{-along.Y * radius, along.X * radius};
    const float angle = std::atan2(along.Y, along.X) * Degrees;
    painter.BeginPath();
    painter.MoveTo(from + side);
    painter.LineTo(to + side);
    painter.Arc(to, radius, angle + 90, angle - 90, Ui::Turn::CounterClockwise);
    painter.LineTo(from - side);
    painter.Arc(from, radius, angle - 90, angle - 270, Ui::Turn::CounterClockwise);
    painter.ClosePath();
    FillAndStroke(painter);
}
}

Ui::Job HandGlyph::Press()
{
    constexpr std::int64_t StepMs = 16;
    constexpr double Hz = 1.4;
    return Every(StepMs,
                 [this]
                 {
                     const float turn = static_cast<float>(std::fmod(Clock::Frame().Real * Hz, 1)) * 360;
                     Set(&Ui::Style::Translate, Ui::Offset{0, (0.5f - 0.5f * std::cos(turn * Radians)) * PressReach});
                 });
}

void HandGlyph::Draw(Ui::Painter& painter, const Rect& area)
{
    const Vec2 size{area.Width, area.Height};
    Prepare(painter, Fill, Ink, Stroke);
    painter.LineJoin = Ui::LineJoin::Round;
    Ellipse(painter, size, {{0.56f, 0.27f}, {0.29f, 0.22f}});
    const float finger = 0.12f * size.X;
    Capsule(painter, {TipU * size.X, 0.36f * size.Y}, {TipU * size.X, TipV * size.Y - finger}, finger);
    constexpr std::array<Oval, 4> Fingers = {{{{0.6f, 0.47f}, {0.085f, 0.075f}},
                                              {{0.74f, 0.45f}, {0.08f, 0.072f}},
                                              {{0.85f, 0.37f}, {0.07f, 0.068f}},
                                              {{0.24f, 0.33f}, {0.075f, 0.1f}}}};
    for (const Oval& one : Fingers)
        Ellipse(painter, size, one);
}

void PawGlyph::Draw(Ui::Painter& painter, const Rect& area)
{
    const Vec2 size{area.Width, area.Height};
    Prepare(painter, Fill, Ink, Stroke);
    Ellipse(painter, size, {{0.5f, 0.66f}, {0.23f, 0.18f}});
    for (const Vec2 toe : {Vec2{0.24f, 0.42f}, {0.42f, 0.29f}, {0.6f, 0.29f}, {0.78f, 0.42f}})
        Ellipse(painter, size, {toe, {0.1f, 0.1f}});
}
}
