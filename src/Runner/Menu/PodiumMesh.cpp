#include "Runner/Menu/PodiumMesh.h"

#include <tuple>
#include <utility>

namespace Tornik::Runner
{
std::uint32_t PodiumMesh::Add(Vec3 corner, Vec3 normal, Color color)
{
    _data.Positions.push_back(corner);
    _data.Normals.push_back(Normalized(normal));
    _data.Colors.push_back(ToColor32(color));
    return static_cast<std::uint32_t>(_data.Positions.size() - 1);
}

void PodiumMesh::Face(std::uint32_t a, std::uint32_t b, std::uint32_t c)
{
    const auto& at = _data.Positions;
    const bool isTurned = Dot(Cross(at[b] - at[a], at[c] - at[a]), _data.Normals[a]) < 0;
    _data.AddTriangle(a, isTurned ? c : b, isTurned ? b : c);
}

void PodiumMesh::Quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Vec3 normal, Color color)
{
    const std::uint32_t first = Add(a, normal, color);
    for (const Vec3 corner : {b, c, d})
        Add(corner, normal, color);
    Face(first, first + 1, first + 2);
    Face(first, first + 2, first + 3);
}

void PodiumMesh::Triangle(Vec3 a, Vec3 b, Vec3 c, Vec3 normal, Color color)
{
    const std::uint32_t first = Add(a, normal, color);
    Add(b, normal, color);
    Add(c, normal, color);
    Face(first, first + 1, first + 2);
}

void PodiumMesh::AddBox(Vec3 min, Vec3 max, Color top, Color side, float bevel)
{
    const auto [x0, y0, z0] = std::tuple(min.X, min.Y, min.Z);
    const auto [x1, y1, z1] = std::tuple(max.X, max.Y, max.Z);
    const float xa = x0 + bevel;
    const float xb = x1 - bevel;
    const float za = z0 + bevel;
    const float zb = z1 - bevel;
    const float yb = y1 - bevel;
    const Color edge = Lerp(top, side, 0.5f);
    const Color back = Lerp(side, Color::Black(), 0.12f);

    Quad({xa, y1, za}, {xa, y1, zb}, {xb, y1, zb}, {xb, y1, za}, {0, 1, 0}, top);
    Quad({xa, y0, z0}, {xa, yb, z0}, {xb, yb, z0}, {xb, y0, z0}, {0, 0, -1}, side);
    Quad({xb, y0, z1}, {xb, yb, z1}, {xa, yb, z1}, {xa, y0, z1}, {0, 0, 1}, back);
    Quad({x0, y0, zb}, {x0, yb, zb}, {x0, yb, za}, {x0, y0, za}, {-1, 0, 0}, side);
    Quad({x1, y0, za}, {x1, yb, za}, {x1, yb, zb}, {x1, y0, zb}, {1, 0, 0}, side);
    // Around the top.
    Quad({xa, yb, z0}, {xa, y1, za}, {xb, y1, za}, {xb, yb, z0}, {0, 1, -1}, edge);
    Quad({xb, yb, z1}, {xb, y1, zb}, {xa, y1, zb}, {xa, yb, z1}, {0, 1, 1}, edge);
    Quad({x0, yb, zb}, {xa, y1, zb}, {xa, y1, za}, {x0, yb, za}, {-1, 1, 0}, edge);
    Quad({x1, yb, za}, {xb, y1, za}, {xb, y1, zb}, {x1, yb, zb}, {1, 1, 0}, edge);
    // Upright.
    Quad({x0, y0, za}, {x0, yb, za}, {xa, yb, z0}, {xa, y0, z0}, {-1, 0, -1}, side);
    Quad({xb, y0, z0}, {xb, yb, z0}, {x1, yb, za}, {x1, y0, za}, {1, 0, -1}, side);
    Quad({x1, y0, zb}, {x1, yb, zb}, {xb, yb, z1}, {xb, y0, z1}, {1, 0, 1}, back);
    Quad({xa, y0, z1}, {xa, yb, z1}, {x0, yb, zb}, {x0, y0, zb}, {-1, 0, 1}, back);
    // Corners of the top.
    Triangle({xa, y1, za}, {x0, yb, za}, {xa, yb, z0}, {-1, 1, -1}, edge);
    Triangle({xb, y1, za}, {xb, yb, z0}, {x1, yb, za}, {1, 1, -1}, edge);
    Triangle({xb, y1, zb}, {x1, yb, zb}, {xb, yb, z1}, {1, 1, 1}, edge);
    Triangle({xa, y1, zb}, {xa, yb, z1}, {x0, yb, zb}, {-1, 1, 1}, edge);
}

MeshPtr PodiumMesh::Build(std::string name) const
{
    return std::make_shared<Mesh>(std::move(name), _data);
}
}
