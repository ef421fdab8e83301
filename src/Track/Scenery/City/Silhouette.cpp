/*
 * Adds single triangles and fans of them to the silhouette's mesh, with normals that point up
 * although the shapes face the camera.
 */
#include "Track/Scenery/City/Silhouette.h"

namespace Tornik::Track
{
void Silhouette::Triangle(Vec3 a, Vec3 b, Vec3 c, Color32 color)
{
    const auto first = static_cast<std::uint32_t>(_mesh.Positions.size());
    for (const Vec3 corner : {a, b, c})
    {
        _mesh.Positions.push_back(corner);
        _mesh.Colors.push_back(color);
        _mesh.Normals.push_back(Vec3::Up());
    }
    _mesh.AddTriangle(first, first + 1, first + 2);
}

void Silhouette::Fan(const Arc& arc, Color32 color)
{
    const auto at = [&arc](int i)
    {
        const float angle = arc.To * Radians * static_cast<float>(i) / static_cast<float>(arc.Parts);
        return arc.Center + Vec3{arc.Wide * std::cos(angle), arc.High * std::sin(angle), 0};
    };
    // The later point comes first, which keeps the clockwise order of the other shapes; a half
    // circle in 10 parts turns 18 degrees each.
    for (int i = 0; i < arc.Parts; ++i)
        Triangle(arc.Center, at(i + 1), at(i), color);
}
}
