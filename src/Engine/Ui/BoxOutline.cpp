#include "Engine/Ui/BoxOutline.h"

#include <algorithm>
#include <cmath>

namespace Tornik::Ui
{
Radii Radii::Of(const Style& s, Vec2 size)
{
    const auto radius = [size](Length length)
    {
        return length.Unit == LengthUnit::Percent ? size * (std::max(length.Value, 0.0f) / 100)
                                                  : Vec2{1, 1} * std::max(length.Value, 0.0f);
    };
    Radii radii{{radius(s.BorderTopLeftRadius), radius(s.BorderTopRightRadius), radius(s.BorderBottomRightRadius),
                 radius(s.BorderBottomLeftRadius)}};
    // No two corners may want more than a side has.
    Vec2(&r)[4] = radii.Corners;
    const std::pair<float, float> sides[4] = {
        {r[0].X + r[1].X, size.X}, {r[1].Y + r[2].Y, size.Y}, {r[2].X + r[3].X, size.X}, {r[3].Y + r[0].Y, size.Y}};
    float share = 1;
    for (const auto& [wanted, side] : sides)
        if (wanted > side)
            share = std::min(share, side / wanted);
    for (Vec2& corner : r)
        corner = corner * share;
    return radii;
}

bool Radii::AreZero() const
{
    return std::all_of(std::begin(Corners), std::end(Corners), [](Vec2 r) { return r.X <= 0 || r.Y <= 0; });
}

Radii Radii::Inside(const Edges& e) const
{
    const Vec2 widths[4] = {{e.Left, e.Top}, {e.Right, e.Top}, {e.Right, e.Bottom}, {e.Left, e.Bottom}};
    Radii inner;
    for (int i = 0; i < 4; ++i)
        if (Corners[i].X > widths[i].X && Corners[i].Y > widths[i].Y)
            inner.Corners[i] = Corners[i] - widths[i];
    return inner;
}

Edges BorderOf(const Style& s)
{
    return {s.BorderLeftWidth, s.BorderTopWidth, s.BorderRightWidth, s.BorderBottomWidth};
}

Rect Inset(const Rect& rect, const Edges& e)
{
    return {rect.X + e.Left, rect.Y + e.Top, std::max(rect.Width - e.Left - e.Right, 0.0f),
            std::max(rect.Height - e.Top - e.Bottom, 0.0f)};
}

Outline OutlineOf(const Rect& box, const Radii& radii, int steps, const Affine& transform)
{
    constexpr Vec2 inward[4] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
    const Vec2 corners[4] = {{box.X, box.Y}, {box.Right(), box.Y}, {box.Right(), box.Bottom()}, {box.X, box.Bottom()}};
    Outline outline;
    outline.reserve(static_cast<std::size_t>(4 * (steps + 1)));
    for (int corner = 0; corner < 4; ++corner)
    {
        const Vec2 radius = radii.Corners[corner];
        const Vec2 centre = corners[corner] + Vec2{inward[corner].X * radius.X, inward[corner].Y * radius.Y};
        for (int step = 0; step <= steps; ++step)
        {
            const float part = static_cast<float>(step) / static_cast<float>(std::max(steps, 1));
            const float angle = (180 + 90 * (static_cast<float>(corner) + part)) * Radians;
            outline.push_back({transform * (centre + Vec2{std::cos(angle) * radius.X, std::sin(angle) * radius.Y})});
        }
    }
    if (transform.Determinant() < 0)
        std::reverse(outline.begin(), outline.end());
    return outline;
}

Outline OutlineOf(const Rect& box, const Affine& transform, bool onPixels)
{
    Outline outline{{transform * Vec2{box.X, box.Y}},
                    {transform * Vec2{box.Right(), box.Y}},
                    {transform * Vec2{box.Right(), box.Bottom()}},
                    {transform * Vec2{box.X, box.Bottom()}}};
    if (onPixels)
        for (OutlinePoint& point : outline)
            point.Place = {std::round(point.Place.X), std::round(point.Place.Y)};
    if (transform.Determinant() < 0)
        std::reverse(outline.begin(), outline.end());
    return outline;
}

int StepsFor(const Radii& radii, const Affine& transform)
{
    if (radii.AreZero())
        return 0;
    float largest = 0;
    for (const Vec2 corner : radii.Corners)
        largest = std::max({largest, corner.X, corner.Y});
    const float scale = std::sqrt(std::abs(transform.Determinant()));
    return std::clamp(CeilToInt(std::sqrt(largest * scale) * 1.3f), 2, 16);
}

Outline WithUv(Outline outline, const Rect& uv, const Affine& transform)
{
    const Vec2 uvs[4] = {{uv.X, uv.Y}, {uv.Right(), uv.Y}, {uv.Right(), uv.Bottom()}, {uv.X, uv.Bottom()}};
    for (std::size_t i = 0; i < 4; ++i)
        outline[i].Uv = uvs[transform.Determinant() < 0 ? 3 - i : i];
    return outline;
}
}
