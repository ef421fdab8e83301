#include "Engine/Ui/Outline.h"

#include <algorithm>
#include <cmath>

namespace Tornik::Ui
{
namespace
{
// Pixels. Where two round corners meet, rounding leaves an edge between them that is shorter and points anywhere.
constexpr float ShortestEdge = 0.01f;

// Above 0 on the inner side of the line from a to b; the distance from it.
float Inside(Vec2 a, Vec2 b, Vec2 point)
{
    const Vec2 along = b - a;
    const float length = Length(along);
    return length > ShortestEdge ? (along.X * (point.Y - a.Y) - along.Y * (point.X - a.X)) / length : INFINITY;
}

template <typename Point>
Rect Measure(std::span<const Point> points, Vec2 Point::*place)
{
    if (points.empty())
        return {};
    Vec2 least = points.front().*place;
    Vec2 most = least;
    for (const Point& point : points)
    {
        const Vec2 at = point.*place;
        least = {std::min(least.X, at.X), std::min(least.Y, at.Y)};
        most = {std::max(most.X, at.X), std::max(most.Y, at.Y)};
    }
    return {least.X, least.Y, most.X - least.X, most.Y - least.Y};
}
}

Vec2 Outward(Vec2 a, Vec2 b)
{
    const Vec2 along = b - a;
    const float length = Length(along);
    return length > ShortestEdge ? Vec2{along.Y / length, -along.X / length} : Vec2{};
}

Outline Widened(const Outline& outline, float distance)
{
    const std::size_t count = outline.size();
    // Of the nearest edge that has a length: corners without a radius are many points in one place.
    const auto outward = [&](std::size_t from, std::size_t step)
    {
        Vec2 direction;
        for (std::size_t i = 0; i < count && direction == Vec2{}; ++i, from = (from + step) % count)
            direction = Outward(outline[from].Place, outline[(from + 1) % count].Place);
        return direction;
    };
    Outline wide = outline;
    for (std::size_t i = 0; i < count; ++i)
    {
        const Vec2 before = outward((i + count - 1) % count, count - 1);
        const Vec2 sum = before + outward(i, 1);
        const float length = Dot(sum, sum);
        wide[i].Place += length > 0.01f ? sum * (2 * distance / length) : before * distance;
    }
    return wide;
}

Outline Clipped(const Outline& outline, const Outline& by)
{
    Outline kept = outline;
    Outline next;
    for (std::size_t edge = 0; edge < by.size() && !kept.empty(); ++edge)
    {
        const Vec2 a = by[edge].Place;
        const Vec2 b = by[(edge + 1) % by.size()].Place;
        next.clear();
        for (std::size_t i = 0; i < kept.size(); ++i)
        {
            const OutlinePoint& from = kept[i];
            const OutlinePoint& to = kept[(i + 1) % kept.size()];
            const float fromInside = Inside(a, b, from.Place);
            const float toInside = Inside(a, b, to.Place);
            if (fromInside >= 0)
                next.push_back(from);
            if ((fromInside >= 0) == (toInside >= 0))
                continue;
            const float t = fromInside / (fromInside - toInside);
            const bool leaves = fromInside >= 0;
            next.push_back({Lerp(from.Place, to.Place, t), Lerp(from.Uv, to.Uv, t), leaves || from.IsCut});
        }
        kept.swap(next);
    }
    return kept.size() < 3 ? Outline() : kept;
}

bool Holds(const Outline& outer, const Outline& inner)
{
    for (std::size_t edge = 0; edge < outer.size(); ++edge)
        for (const OutlinePoint& point : inner)
            if (Inside(outer[edge].Place, outer[(edge + 1) % outer.size()].Place, point.Place) < 0)
                return false;
    return true;
}

Rect Common(const Rect& a, const Rect& b)
{
    const float x = std::max(a.X, b.X);
    const float y = std::max(a.Y, b.Y);
    return {x, y, std::max(std::min(a.Right(), b.Right()) - x, 0.0f),
            std::max(std::min(a.Bottom(), b.Bottom()) - y, 0.0f)};
}

Rect Around(const Rect& a, const Rect& b)
{
    const float x = std::min(a.X, b.X);
    const float y = std::min(a.Y, b.Y);
    return {x, y, std::max(a.Right(), b.Right()) - x, std::max(a.Bottom(), b.Bottom()) - y};
}

bool Holds(const Rect& outer, const Rect& inner)
{
    return inner.X >= outer.X && inner.Y >= outer.Y && inner.Right() <= outer.Right() &&
           inner.Bottom() <= outer.Bottom();
}

Rect BoundsOf(const Outline& outline)
{
    return Measure(std::span<const OutlinePoint>(outline), &OutlinePoint::Place);
}
Rect BoundsOf(std::span<const MeshVertex> corners)
{
    return Measure(corners, &MeshVertex::Position);
}
}
