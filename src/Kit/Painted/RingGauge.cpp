#include "Kit/Painted/RingGauge.h"

#include <algorithm>
#include <cmath>

namespace Tornik::UI
{
namespace
{
bool IsNearly(float a, float b)
{
    return std::abs(a - b) <= 1e-6f * std::max(std::abs(a), std::abs(b));
}
}

void RingGauge::DrawRing(Ui::Painter& painter, const Rect& area, float width, Color track, Color fill, float fraction)
{
    const float radius = (std::min(area.Width, area.Height) - width) / 2;
    if (radius <= 0)
        return;
    painter.LineWidth = width;
    painter.LineCap = Ui::LineCap::Round;
    painter.StrokeColor = track;
    Disc(painter, area.Center(), radius);
    painter.Stroke();
    if (fraction <= 0)
        return;
    painter.StrokeColor = fill;
    painter.BeginPath();
    painter.Arc(area.Center(), radius, -90, fraction * 360 - 90);
    painter.Stroke();
}

void RingGauge::SetFraction(float fraction)
{
    const float wanted = std::clamp(fraction, 0.0f, 1.0f);
    if (std::abs(wanted - _fraction) >= 0.002f)
        Change(_fraction, wanted);
}

void ProgressRing::SetValue(float value)
{
    const float wanted = std::clamp(value, 0.0f, 1.0f);
    if (!IsNearly(wanted, _value))
        Change(_value, wanted);
}

void ProgressRing::SetThickness(float thickness)
{
    if (!IsNearly(thickness, _thickness))
        Change(_thickness, thickness);
}

void ProgressRing::Draw(Ui::Painter& painter, const Rect& area)
{
    RingGauge::DrawRing(painter, area, _thickness, Resolved().BorderTopColor, Resolved().Color, _value);
}
}
