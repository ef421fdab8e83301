#pragma once

#include <algorithm>
#include <array>
#include <optional>
#include <vector>

#include "Engine/Render/Mesh.h"

// What painters of the land share: chance without dice, light and dark patches, quads with a normal of their own.
namespace Tornik::Track
{
// 0 to 1 by a value, where Hash would show the same neighbours again.
[[nodiscard]] float SeaHash(float value);

// A colour of the look, or another one where it leaves it open.
[[nodiscard]] inline Color32 ColorOr(const Color& color, Color32 otherwise)
{
    return color.A > 0 ? ToColor32(color) : otherwise;
}
// Large ground is lighter here and darker there.
[[nodiscard]] Color32 Patch(Color32 color, float x, float z);
// The other way round when it would point down, none for parallel edges.
[[nodiscard]] Vec3 UpNormal(Vec3 a, Vec3 b);

// Where a triangle passes through that height; none if it doesn't.
[[nodiscard]] std::optional<std::array<Vec3, 2>> CutAt(const std::array<Vec3, 3>& triangle, float y);

// Triangles 0 1 2 and 0 2 3. The land is drawn from both sides, so its light comes from the normal alone.
void AddQuad(MeshData& to, const Vec3 (&corners)[4], const Color32 (&colors)[4], Vec3 normal = Vec3::Up());
inline void AddQuad(MeshData& to, const Vec3 (&corners)[4], Color32 color, Vec3 normal = Vec3::Up())
{
    AddQuad(to, corners, {color, color, color, color}, normal);
}
}
