#pragma once

#include <cmath>
#include <string>

#include "Engine/Render/Renderer.h"
#include "Track/Look/CourseShades.h"
#include "Track/Shapes/TrackMesh.h"

// What the sets of the worlds build their props with, from MeshLists and TrackMesh.
namespace Tornik::Track
{
// Seen from where the corners run clockwise, like all that TrackMesh paints.
inline void AddQuad(MeshLists& to, const Vec3 (&corners)[4], const Color32 (&colors)[4])
{
    TrackMesh::Quad(to, corners, colors, true);
}
inline void AddTriangle(MeshLists& to, Vec3 a, Vec3 b, Vec3 c, Color32 color)
{
    const std::uint32_t n = to.Next();
    to.Add(a, color);
    to.Add(b, color);
    to.Add(c, color);
    to.AddTriangle(n, n + 1, n + 2);
}

// A quad as rock and old ice break: two triangles, each of the colour that `at` gives for its middle.
template <typename ColorAt>
void AddFacets(MeshLists& to, const Vec3 (&corners)[4], bool isTurned, ColorAt at)
{
    const auto add = [&](Vec3 a, Vec3 b, Vec3 c) { AddTriangle(to, a, b, c, at((a + b + c) * (1 / 3.0f))); };
    add(corners[0], corners[1], corners[isTurned ? 3 : 2]);
    add(corners[isTurned ? 1 : 0], corners[2], corners[3]);
}

// Wind that one sees: a thin dart that flies towards -x and fades out behind.
constexpr float WindStreakLength = 3.6f;
[[nodiscard]] MeshPtr WindStreakMesh();

// A child at the parent's origin that shows the mesh.
inline Object& AddMesh(Object& parent, const std::string& name, MeshPtr mesh, MaterialPtr material,
                       bool castsShadows = true)
{
    Object& child = parent.AddChild(name);
    child.Add<MeshRenderer>(std::move(mesh), std::move(material)).CastsShadows = castsShadows;
    return child;
}
}
