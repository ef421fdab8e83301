/*
 * Puts an item box together from simple solids, each painted before it is appended, so that one
 * mesh carries several colours. The type picks a sign and a corner colour through DressOf;
 * ItemBoxShape then adds the body, the corner blocks and the sign once for each upright side.
 * Signs are modelled facing -z around the origin and moved into place afterwards.
 */
#include "Items/ItemBoxShapes.h"

#include <algorithm>
#include <array>
#include <span>

#include "Engine/Render/Shapes.h"

namespace Tornik::Items
{
namespace
{
constexpr Vec3 Size = {0.92f, 0.88f, 0.92f}; // metres
constexpr Color Gold = Color::FromHex(0xFFC72E);
constexpr Color Frame = Color::FromHex(0xF59A1B);
constexpr Color Ink = Color::FromHex(0x7A3B12);

void Add(MeshData& to, MeshData shape, Color color, const Matrix& place)
{
    Shapes::Paint(shape, color);
    to.Append(shape, place);
}
Matrix At(Vec3 place, float roll = 0)
{
    return Matrix::FromParts(place, Quaternion::Euler(0, 0, roll), Vec3::One());
}

// A flat sign facing -z, its corners clockwise around a middle from which all can be seen.
MeshData Sign(std::span<const Vec2> outline)
{
    constexpr float thickness = 0.05f;
    MeshData sign;
    const auto count = static_cast<std::uint32_t>(outline.size());
    // Vertex 0 is the middle of the face, 1 to count its rim, and the next count vertices the rear
    // rim at z = 0. There is no back, as that side lies on the box.
    sign.Positions.push_back({0, 0, -thickness});
    for (const float z : {-thickness, 0.0f})
        for (const Vec2 corner : outline)
            sign.Positions.push_back({corner.X, corner.Y, z});
    for (std::uint32_t i = 0; i < count; ++i)
    {
        // Wraps from the last corner to the first, which closes the outline.
        const std::uint32_t next = (i + 1) % count;
        sign.AddTriangle(0, 1 + i, 1 + next);
        sign.AddTriangle(1 + i, 1 + count + i, 1 + count + next);
        sign.AddTriangle(1 + i, 1 + count + next, 1 + next);
    }
    sign.RecalculateNormals();
    // Face and edge share the front rim, so the recalculated normals lean outwards there. The
    // middle and that rim are set straight again.
    std::fill_n(sign.Normals.begin(), count + 1, Vec3{0, 0, -1}); // the face is flat
    return sign;
}

MeshData QuestionMark()
{
    MeshData mark;
    constexpr int pieces = 8;
    constexpr float radius = 0.13f;
    const auto stroke = [&](Vec2 from, Vec2 to)
    {
        const Vec2 way = to - from;
        // The extra 0.06 makes neighbouring strokes overlap, so no notch shows where they bend.
        const float length = Length(way) + 0.06f;
        const Vec2 middle = (from + to) * 0.5f;
        mark.Append(Shapes::Box({length, 0.1f, 0.07f}, 0.02f),
                    At({middle.X, middle.Y, 0}, std::atan2(way.Y, way.X) * Degrees));
    };
    // From the left over the top down to the stem.
    const auto point = [](int i)
    {
        // Runs from 170 degrees at i = 0 to -60 at i = 8, clockwise over the top.
        const float angle = (170 - 230 * static_cast<float>(i) / pieces) * Radians;
        return Vec2{radius * std::cos(angle), 0.11f + radius * std::sin(angle)};
    };
    for (int i = 0; i < pieces; ++i)
        stroke(point(i), point(i + 1));
    stroke(point(pieces), {0, -0.07f});
    mark.Append(Shapes::Box({0.11f, 0.11f, 0.07f}, 0.02f), At({0, -0.22f, 0}));
    return mark;
}

MeshData Flash()
{
    return Sign(std::array{Vec2{0.10f, 0.30f}, Vec2{0.045f, 0.06f}, Vec2{0.19f, 0.06f}, Vec2{-0.09f, -0.31f},
                           Vec2{-0.035f, -0.05f}, Vec2{-0.18f, -0.05f}});
}
MeshData Shield()
{
    return Sign(std::array{Vec2{0, 0.27f}, Vec2{0.21f, 0.2f}, Vec2{0.2f, -0.04f}, Vec2{0.12f, -0.18f}, Vec2{0, -0.28f},
                           Vec2{-0.12f, -0.18f}, Vec2{-0.2f, -0.04f}, Vec2{-0.21f, 0.2f}});
}

struct Dress
{
    MeshData (*Sign)();
    Color SignColor;
    Color Corners;
};
Dress DressOf(Core::BoxType type)
{
    switch (type)
    {
    case Core::BoxType::Attack:
        return {Flash, Color::FromHex(0xD8322B), Color::FromHex(0xE8432F)};
    case Core::BoxType::Defense:
        return {Shield, Color::FromHex(0x0F6FD6), Color::FromHex(0x22A6FF)};
    default:
        return {QuestionMark, Ink, Frame};
    }
}
}

MeshPtr ItemBoxShape(Core::BoxType type)
{
    const Dress dress = DressOf(type);
    MeshData box;
    Add(box, Shapes::Box(Size, 0.08f), Gold, {});
    // A block's middle lies 0.37 from the box's in x and its half is 0.13, so it reaches 0.50 and
    // stands 0.04 out of the body.
    const Vec3 corner = Size * 0.5f - Vec3{0.09f, 0.09f, 0.09f};
    // The three low bits of i choose the signs of x, y and z: 5 gives +x, -y, +z.
    for (int i = 0; i < 8; ++i)
        Add(box, Shapes::Box({0.26f, 0.26f, 0.26f}, 0.06f), dress.Corners,
            At({i & 1 ? corner.X : -corner.X, i & 2 ? corner.Y : -corner.Y, i & 4 ? corner.Z : -corner.Z}));
    // The sign is first pushed out to the -z face, then turned around the vertical. One offset
    // serves the four sides because Size.X equals Size.Z.
    for (int side = 0; side < 4; ++side)
        Add(box, dress.Sign(), dress.SignColor,
            Matrix::FromParts({}, Quaternion::Euler(0, 90 * static_cast<float>(side), 0), Vec3::One()) *
                At({0, 0, -Size.Z / 2}));
    return std::make_shared<Mesh>("ItemBox", std::move(box));
}
}
