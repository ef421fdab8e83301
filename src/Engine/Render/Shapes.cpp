#include "Engine/Render/Shapes.h"

#include <array>

namespace Tornik::Shapes
{
namespace
{
// A flat face of its own corners, clockwise as seen from where the normal points, in whatever order they are given.
void AddFace(MeshData& shape, std::span<const Vec3> corners, Vec3 normal)
{
    const auto first = static_cast<std::uint32_t>(shape.Positions.size());
    normal = Normalized(normal);
    const bool isTurned = Dot(Cross(corners[1] - corners[0], corners[2] - corners[0]), normal) < 0;
    for (const Vec3 corner : corners)
    {
        shape.Positions.push_back(corner);
        shape.Normals.push_back(normal);
    }
    for (std::uint32_t i = 2; i < corners.size(); ++i)
        if (isTurned)
            shape.AddTriangle(first, first + i, first + i - 1);
        else
            shape.AddTriangle(first, first + i - 1, first + i);
}

Vec3 Around(float radius, float y, int side, int sides)
{
    const float angle = 2 * Pi * static_cast<float>(side % sides) / static_cast<float>(sides);
    return {radius * std::cos(angle), y, radius * std::sin(angle)};
}
}

MeshData Box(Vec3 size, float bevel)
{
    MeshData box;
    const Vec3 half = size * 0.5f;
    const Vec3 inner = half - Vec3{bevel, bevel, bevel};
    const auto at = [](Vec3 a, float x, float y, float z) { return Vec3{a.X * x, a.Y * y, a.Z * z}; };
    for (int axis = 0; axis < 3; ++axis)
        for (const float side : {-1.0f, 1.0f})
        {
            // The axis that the face looks along keeps its full half size.
            const Vec3 reach{axis == 0 ? half.X : inner.X, axis == 1 ? half.Y : inner.Y, axis == 2 ? half.Z : inner.Z};
            std::array<Vec3, 4> corners;
            for (std::size_t i = 0; i < 4; ++i)
            {
                const float u = i == 0 || i == 3 ? -1.0f : 1.0f;
                const float v = i < 2 ? -1.0f : 1.0f;
                corners[i] = axis == 0   ? at(reach, side, u, v)
                             : axis == 1 ? at(reach, u, side, v)
                                         : at(reach, u, v, side);
            }
            AddFace(box, corners, {axis == 0 ? side : 0, axis == 1 ? side : 0, axis == 2 ? side : 0});
        }
    if (bevel <= 0)
        return box;
    for (const float a : {-1.0f, 1.0f})
        for (const float b : {-1.0f, 1.0f})
        {
            const Vec3 x1{half.X, inner.Y, inner.Z}, y1{inner.X, half.Y, inner.Z}, z1{inner.X, inner.Y, half.Z};
            AddFace(box, std::array{at(x1, a, b, -1), at(x1, a, b, 1), at(y1, a, b, 1), at(y1, a, b, -1)}, {a, b, 0});
            AddFace(box, std::array{at(y1, -1, a, b), at(y1, 1, a, b), at(z1, 1, a, b), at(z1, -1, a, b)}, {0, a, b});
            AddFace(box, std::array{at(x1, a, -1, b), at(x1, a, 1, b), at(z1, a, 1, b), at(z1, a, -1, b)}, {a, 0, b});
            for (const float c : {-1.0f, 1.0f})
                AddFace(box, std::array{at(x1, a, b, c), at(y1, a, b, c), at(z1, a, b, c)}, {a, b, c});
        }
    return box;
}

MeshData Lathe(std::span<const Vec2> profile, int sides, bool isSmooth)
{
    MeshData body;
    for (std::size_t i = 0; i + 1 < profile.size(); ++i)
        for (int side = 0; side < sides && profile[i] != profile[i + 1]; ++side)
        {
            const Vec3 a = Around(profile[i].X, profile[i].Y, side, sides);
            const Vec3 b = Around(profile[i + 1].X, profile[i + 1].Y, side, sides);
            const Vec3 c = Around(profile[i + 1].X, profile[i + 1].Y, side + 1, sides);
            const Vec3 d = Around(profile[i].X, profile[i].Y, side + 1, sides);
            // Outwards of the slope between the two points, in the middle of the side.
            const Vec2 slope = profile[i + 1] - profile[i];
            const Vec3 out = Around(1, 0, 2 * side + 1, 2 * sides) * slope.Y - Vec3{0, slope.X, 0};
            if (profile[i].X <= 0)
                AddFace(body, std::array{a, b, c}, out);
            else if (profile[i + 1].X <= 0)
                AddFace(body, std::array{a, b, d}, out);
            else
                AddFace(body, std::array{a, b, c, d}, out);
        }
    if (!isSmooth)
        return body;
    // Each point of the profile turns with the slopes beside it, so that one round surface comes of the flat sides.
    for (std::size_t v = 0; v < body.Positions.size(); ++v)
    {
        const Vec3 p = body.Positions[v];
        const float radius = std::sqrt(p.X * p.X + p.Z * p.Z);
        Vec2 normal;
        for (std::size_t i = 0; i + 1 < profile.size(); ++i)
        {
            const auto touches = [&](Vec2 point)
            { return std::abs(point.X - radius) + std::abs(point.Y - p.Y) < 1e-4f; };
            if (!touches(profile[i]) && !touches(profile[i + 1]))
                continue;
            const Vec2 slope = profile[i + 1] - profile[i];
            const float length = std::max(Length(slope), 1e-6f);
            normal += Vec2{slope.Y, -slope.X} * (1 / length);
        }
        body.Normals[v] = radius < 1e-5f ? Vec3{0, std::copysign(1.0f, normal.Y), 0}
                                         : Normalized({p.X / radius * normal.X, normal.Y, p.Z / radius * normal.X});
    }
    body.Weld();
    return body;
}

MeshData Sphere(Vec3 size, int sides)
{
    std::vector<Vec2> profile;
    const int rings = std::max(sides / 2, 2);
    for (int i = 0; i <= rings; ++i)
    {
        const float angle = Pi * static_cast<float>(i) / static_cast<float>(rings);
        profile.push_back({i == 0 || i == rings ? 0 : std::sin(angle), -std::cos(angle)});
    }
    MeshData sphere;
    sphere.Append(Lathe(profile, sides), Matrix::FromParts({}, {}, size * 0.5f));
    return sphere;
}

MeshData Cylinder(float bottomRadius, float topRadius, float height, int sides)
{
    const float half = height / 2;
    MeshData body = Lathe(std::array{Vec2{bottomRadius, -half}, Vec2{topRadius, half}}, sides);
    for (const auto& [radius, y] : {std::pair{bottomRadius, -half}, std::pair{topRadius, half}})
    {
        std::vector<Vec3> rim;
        for (int side = 0; side < sides && radius > 0; ++side)
            rim.push_back(Around(radius, y, side, sides));
        if (!rim.empty())
            AddFace(body, rim, {0, y, 0});
    }
    return body;
}

MeshData Capsule(float radius, float height, int sides)
{
    std::vector<Vec2> profile;
    const float straight = std::max(height / 2 - radius, 0.0f);
    const int rings = std::max(sides / 4, 2);
    for (const float end : {-1.0f, 1.0f})
        for (int i = 0; i <= rings; ++i)
        {
            const float angle = Pi / 2 * static_cast<float>(end < 0 ? i : rings - i) / static_cast<float>(rings);
            const bool isTip = end < 0 ? i == 0 : i == rings;
            profile.push_back({isTip ? 0 : radius * std::sin(angle), end * (straight + radius * std::cos(angle))});
        }
    return Lathe(profile, sides);
}

MeshData Ring(float radius, float thickness, int sides)
{
    constexpr int parts = 8;
    std::vector<Vec2> profile;
    for (int i = 0; i <= parts; ++i)
    {
        const float angle = 2 * Pi * static_cast<float>(i) / parts;
        profile.push_back({radius + thickness / 2 * std::cos(angle), thickness / 2 * std::sin(angle)});
    }
    return Lathe(profile, sides);
}

MeshData Plane(float width, float depth, int parts)
{
    MeshData plane;
    const auto share = [&](int i) { return static_cast<float>(i) / static_cast<float>(parts); };
    for (int z = 0; z <= parts; ++z)
        for (int x = 0; x <= parts; ++x)
        {
            plane.Positions.push_back({(share(x) - 0.5f) * width, 0, (share(z) - 0.5f) * depth});
            plane.Normals.push_back(Vec3::Up());
            plane.Uv.push_back({share(x), share(z), 0, 0});
        }
    for (int z = 0; z < parts; ++z)
        for (int x = 0; x < parts; ++x)
        {
            const auto corner = static_cast<std::uint32_t>(z * (parts + 1) + x);
            const auto above = corner + static_cast<std::uint32_t>(parts) + 1;
            plane.AddTriangle(corner, above, above + 1);
            plane.AddTriangle(corner, above + 1, corner + 1);
        }
    return plane;
}

MeshData Card(float width, float height)
{
    const float x = width / 2, y = height / 2;
    MeshData card;
    AddFace(card, std::array{Vec3{-x, -y, 0}, Vec3{-x, y, 0}, Vec3{x, y, 0}, Vec3{x, -y, 0}}, {0, 0, -1});
    card.Uv = {{0, 0, 0, 0}, {0, 1, 0, 0}, {1, 1, 0, 0}, {1, 0, 0, 0}};
    return card;
}

void Paint(MeshData& shape, Color color)
{
    shape.Colors.assign(shape.Positions.size(), ToColor32(color));
}

void Ground(MeshData& shape, float from, float to, float amount)
{
    shape.Colors.resize(shape.Positions.size());
    for (std::size_t i = 0; i < shape.Positions.size(); ++i)
    {
        const float dark = 1 - amount * (1 - SmoothStep(InverseLerp(from, to, shape.Positions[i].Y)));
        const auto dim = [&](std::uint8_t c) { return static_cast<std::uint8_t>(static_cast<float>(c) * dark); };
        Color32& color = shape.Colors[i];
        color = {dim(color.R), dim(color.G), dim(color.B), color.A};
    }
}
}
