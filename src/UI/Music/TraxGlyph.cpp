#include "UI/Music/TraxGlyph.h"

#include <algorithm>

namespace Tornik::UI
{
namespace
{
constexpr float Grid = 24; // of the shapes
constexpr float DashHeight = 14;
constexpr float DashStep = 24;

using Polygon = std::vector<Vec2>;

Polygon Bar(float left, float top, float right, float bottom)
{
    return {{left, top}, {right, top}, {right, bottom}, {left, bottom}};
}

const std::vector<Polygon>& ShapesOf(TraxGlyph::Kind kind)
{
    static const std::vector<std::vector<Polygon>> shapes = {{{{7, 4}, {21, 12}, {7, 20}}},
                                                             {Bar(6, 4, 10.5f, 20), Bar(13.5f, 4, 18, 20)},
                                                             {Bar(6, 5, 8.5f, 19), {{20, 5}, {20, 19}, {9.5f, 12}}},
                                                             {Bar(15.5f, 5, 18, 19), {{4, 5}, {14.5f, 12}, {4, 19}}},
                                                             {{{12, 3},
                                                               {21, 11},
                                                               {18, 11},
                                                               {18, 20},
                                                               {13.5f, 20},
                                                               {13.5f, 14},
                                                               {10.5f, 14},
                                                               {10.5f, 20},
                                                               {6, 20},
                                                               {6, 11},
                                                               {3, 11}}}};
    return shapes[static_cast<std::size_t>(kind)];
}
}

TraxGlyph::TraxGlyph(Kind kind) : _kind(kind)
{
    SetStyle("position: absolute; left: 0; top: 0; right: 0; bottom: 0");
}

void TraxGlyph::Draw(Ui::Painter& painter, const Rect& area)
{
    painter.FillColor = Resolved().Color;
    const auto fill = [&painter](const Polygon& polygon, Vec2 origin, float unit)
    {
        painter.BeginPath();
        painter.MoveTo(origin + polygon.front() * unit);
        for (std::size_t i = 1; i < polygon.size(); ++i)
            painter.LineTo(origin + polygon[i] * unit);
        painter.ClosePath();
        painter.Fill();
    };
    if (_kind == Kind::Dash)
    {
        for (float y = 0; y < area.Height; y += DashStep)
            fill(Bar(0, y, area.Width, std::min(y + DashHeight, area.Height)), {area.X, area.Y}, 1);
        return;
    }
    const float unit = std::min(area.Width, area.Height) / Grid;
    const Vec2 origin = area.Center() - Vec2{Grid, Grid} * (unit / 2);
    for (const Polygon& polygon : ShapesOf(_kind))
        fill(polygon, origin, unit);
}
}
