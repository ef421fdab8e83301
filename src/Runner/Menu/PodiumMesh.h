#pragma once

#include <string>

#include "Engine/Render/Mesh.h"

namespace Tornik::Runner
{
// Boxes with cut edges, flat and painted: what a podium is made of.
class PodiumMesh
{
public:
    // Without a floor; the edges are cut by `bevel` metres.
    void AddBox(Vec3 min, Vec3 max, Color top, Color side, float bevel);
    [[nodiscard]] MeshPtr Build(std::string name) const;

    [[nodiscard]] const MeshData& Data() const { return _data; }

private:
    // Seen from where the normal points, in whatever order the corners come.
    void Quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Vec3 normal, Color color);
    void Triangle(Vec3 a, Vec3 b, Vec3 c, Vec3 normal, Color color);
    std::uint32_t Add(Vec3 corner, Vec3 normal, Color color);
    void Face(std::uint32_t a, std::uint32_t b, std::uint32_t c);

    MeshData _data;
};
}
