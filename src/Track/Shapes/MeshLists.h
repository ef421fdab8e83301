#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Engine/Render/Mesh.h"

namespace Tornik::Track
{
// What painters of the course add to: positions with a colour each, and the corners of triangles. A triangle shows on
// the side from which its corners run clockwise. Painters share no corners, so that every edge stays sharp.
struct MeshLists
{
    std::vector<Vec3> Positions;
    std::vector<Color32> Colors;
    std::vector<std::uint32_t> Triangles;

    [[nodiscard]] std::uint32_t Next() const { return static_cast<std::uint32_t>(Positions.size()); }
    [[nodiscard]] bool IsEmpty() const { return Positions.empty(); }
    void Add(Vec3 position, Color32 color)
    {
        Positions.push_back(position);
        Colors.push_back(color);
    }
    void AddTriangle(std::uint32_t a, std::uint32_t b, std::uint32_t c)
    {
        Triangles.insert(Triangles.end(), {a, b, c});
    }
    void Reserve(std::size_t positions, std::size_t corners);
    void Clear(); // keeps its memory

    // With normals of its own.
    [[nodiscard]] MeshData ToData() const;
    [[nodiscard]] MeshPtr ToMesh(std::string name) const;
};
}
