#pragma once

#include <initializer_list>

#include "Track/Look/CourseShades.h"
#include "Track/Scenery/Scenery.h"
#include "Track/Scenery/SceneryShapes.h"

// What all water is made of: surfaces that are swept along the course, and the colours of the look.
namespace Tornik::Track::WaterShapes
{
constexpr Color32 White{255, 255, 255, 255}, Black{0, 0, 0, 255};

// Faces the camera; none when the edges are parallel.
[[nodiscard]] inline Vec3 FrontNormal(Vec3 a, Vec3 b)
{
    const Vec3 normal = Cross(a, b);
    const float length = Length(normal);
    return length > 1e-5f ? normal * ((normal.Z > 0 ? -1 : 1) / length) : Vec3{};
}

// One colour for each row of points; `at` tells where a row is at x.
template <typename At>
void Sweep(MeshData& to, Extent along, float step, std::initializer_list<Color32> rows, At at, Vec3 normal = Vec3::Up())
{
    const Color32* const colors = rows.begin();
    for (float x = along.From; x < along.To; x += step)
    {
        const float next = std::min(x + step, along.To);
        for (std::size_t row = 0; row + 1 < rows.size(); ++row)
            AddQuad(to, {at(x, row), at(next, row), at(next, row + 1), at(x, row + 1)},
                    {colors[row], colors[row], colors[row + 1], colors[row + 1]}, normal);
    }
}
}
