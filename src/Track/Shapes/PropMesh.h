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
