/*
 * Turns a short text into a flat figure and tells how deep a point lies in it: above 0 inside,
 * below 0 outside. The constructor splits the text at semicolons into a kind and its numbers, Add
 * makes bars or polygons of them, and DepthAt joins these into one depth.
 */
#include "Runner/Vfx/Figure.h"

#include <algorithm>
#include <cmath>

#include "Base/Errors.h"
#include "Base/Text.h"

namespace Tornik::Runner
{
namespace
{
// Degrees count from +Y towards +X: 90 gives {distance, 0}.
Vec2 Around(float degrees, float distance)
{
    return {std::sin(degrees * Radians) * distance, std::cos(degrees * Radians) * distance};
}

// Of the nearest point between the two ends, 0..1.
float Along(Vec2 place, Vec2 from, Vec2 to)
{
    const Vec2 way = to - from;
    const float length = Dot(way, way);
    return length > 0 ? Clamp01(Dot(place - from, way) / length) : 0;
}

// The distance to the nearest edge, with its sign from the edges crossed on the way towards +X: an
// odd number means inside.
float DepthIn(const std::vector<Vec2>& polygon, Vec2 place)
{
    float nearest = 10;
    bool isInside = false;
    for (std::size_t i = 0, before = polygon.size() - 1; i < polygon.size(); before = i++)
    {
        const Vec2 a = polygon[before], b = polygon[i];
        nearest = std::min(nearest, Length(place - (a + (b - a) * Along(place, a, b))));
        if ((a.Y > place.Y) != (b.Y > place.Y) && place.X < (b.X - a.X) * (place.Y - a.Y) / (b.Y - a.Y) + a.X)
            isInside = !isInside;
    }
    return isInside ? nearest : -nearest;
}
}

Figure::Figure(std::string_view text)
{
    for (const std::string& part : Text::Split(std::string(text), ';'))
    {
        std::vector<std::string> words = Text::Split(Text::Trim(part), ' ');
        std::vector<float> numbers;
        for (std::size_t i = 1; i < words.size(); ++i)
            numbers.push_back(static_cast<float>(Text::ParseDouble(words[i]).value_or(0)));
        // Missing numbers become 0 and those after the sixth are dropped, so Add can read n[0] to
        // n[5] for any kind.
        numbers.resize(6);
        Add(words.front(), numbers);
    }
}

void Figure::Add(std::string_view kind, const std::vector<float>& n)
{
    const auto count = static_cast<int>(n[0]);
    // A disc is a bar without length, which Along handles by returning 0.
    if (kind == "disc" || kind == "hole")
        _bars.push_back({{n[0], n[1]}, {n[0], n[1]}, n[2], n[2], kind == "hole"});
    else if (kind == "bar")
        _bars.push_back({{n[0], n[1]}, {n[2], n[3]}, n[4], n[5]});
    else if (kind == "ring")
        for (int i = 0; i < count; ++i)
        {
            const Vec2 at = Around(360 * static_cast<float>(i) / n[0] + n[3], n[1]);
            // The radii go round in threes: 0.85, 1 and 1.15 times n[2].
            const float radius = n[2] * (0.85f + 0.15f * static_cast<float>(i % 3));
            _bars.push_back({at, at, radius, radius});
        }
    else if (kind == "star")
    {
        auto& polygon = _polygons.emplace_back();
        // Outer and inner corners take turns: five points give ten corners, 36 degrees apart.
        for (int i = 0; i < 2 * count; ++i)
            polygon.push_back(Around(180 * static_cast<float>(i) / n[0] + n[3], i % 2 == 0 ? n[1] : n[2]));
    }
    else if (kind == "spiral")
    {
        constexpr int steps = 14;
        const auto at = [&](int arm, int step)
        {
            const float t = static_cast<float>(step) / steps;
            // An arm winds n[1] times around, from 0.06 to 0.92 away from the middle, and `width`
            // thins it from 1.1 to 0.1 times n[2].
            return Around(360 * (static_cast<float>(arm) / n[0] + t * n[1]) + n[3], 0.06f + 0.86f * t);
        };
        const auto width = [&](int step) { return n[2] * (1.1f - static_cast<float>(step) / steps); };
        for (int arm = 0; arm < count; ++arm)
            for (int step = 0; step < steps; ++step)
                _bars.push_back({at(arm, step), at(arm, step + 1), width(step), width(step + 1)});
    }
    else
        throw FormatError("no such figure: " + std::string(kind));
}

float Figure::DepthAt(Vec2 place) const
{
    float depth = -10;
    // Polygons come before the bars, wherever they stand in the text. So a hole cuts every star,
    // but only those bars that were added before it.
    for (const auto& polygon : _polygons)
        depth = std::max(depth, DepthIn(polygon, place));
    for (const Bar& bar : _bars)
    {
        const float along = Along(place, bar.From, bar.To);
        const float radius = bar.FromRadius + (bar.ToRadius - bar.FromRadius) * along;
        const float own = radius - Length(place - (bar.From + (bar.To - bar.From) * along));
        depth = bar.Cuts ? std::min(depth, -own) : std::max(depth, own);
    }
    return depth;
}
}
