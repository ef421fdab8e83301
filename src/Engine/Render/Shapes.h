#pragma once

#include <span>

#include "Engine/Render/Mesh.h"

// Simple bodies with normals, centred at the origin unless said otherwise. Put them together with MeshData::Append.
namespace Tornik::Shapes
{
// With a bevel its edges are cut at 45 degrees, as wide as that.
[[nodiscard]] MeshData Box(Vec3 size, float bevel = 0);
[[nodiscard]] MeshData Sphere(Vec3 size, int sides = 16); // also squashed ones
// Around the y axis, from below to above; a radius of 0 makes a tip.
[[nodiscard]] MeshData Cylinder(float bottomRadius, float topRadius, float height, int sides = 16);
[[nodiscard]] MeshData Capsule(float radius, float height, int sides = 12); // height with its round ends
// A profile of radius (x) and height (y), turned around the y axis from its lowest point up.
[[nodiscard]] MeshData Lathe(std::span<const Vec2> profile, int sides = 24, bool isSmooth = true);
[[nodiscard]] MeshData Ring(float radius, float thickness, int sides = 24); // lying flat, round in section
[[nodiscard]] MeshData Plane(float width, float depth, int parts = 1);      // facing up; Uv 0..1
[[nodiscard]] MeshData Card(float width, float height);                     // facing -z; Uv 0..1

void Paint(MeshData& shape, Color color); // every vertex
// Darker towards the ground, as things that stand on it are: by `amount` at y = from, not at all at y = to.
void Ground(MeshData& shape, float from, float to, float amount);
}
