/*
 * Makes the meshes of a lava fall: the pool, the tongue on the lip, the falling braids, the flood
 * over the course, and the crust with its glowing cracks. Each public function fills lists of its
 * own and returns a new mesh, so they can be called in any order. What keeps the parts together is
 * the shared outline and height of the crust: the field, its rim, the cracks and the flood all ask
 * CrustHalf or CrustHeight. Where those are used, they need the same half width, the radius plus
 * FloodMargin.
 */
#include "Track/Shapes/LavaShapes.h"

#include "Engine/Math/Noise.h"
#include "Track/Look/PropsPalette.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track::LavaShapes
{
using namespace PropsPalette;
using TrackMesh::AddBox;

namespace
{
constexpr Color32 White{255, 255, 255, 255};
constexpr float PoolMargin = 1.5f; // beyond the hazard's radius, along the course
constexpr float FloodMargin = 0.45f;
constexpr float CrustFrontZ = -2.95f;
constexpr float CrustLength = 4.9f;
constexpr float CrustRise = 0.35f; // metres from its front to where it is thickest

// The material brings the colour.
Color32 Grey(float light)
{
    // Clamped first, since a value past 255 would not fit the byte. A light of 0.59 gives 150.
    const auto value = static_cast<std::uint8_t>(255 * Clamp01(light));
    return {value, value, value, 255};
}

// The half width changes along z only, so both sides of the crust swing in and out together.
float CrustHalf(float halfWidth, float z)
{
    return (0.78f + 0.28f * Noise(0.9f * z, 4.2f)) * halfWidth;
}

float CrustHeight(float halfWidth, float x, float z)
{
    // Passes 1 at 5/7 of the half width, so the crust is level inside that and slopes down to
    // nothing over the outer 2/7.
    const float side = 3.5f * Clamp01(1 - std::abs(x) / CrustHalf(halfWidth, z));
    const float front = (z - CrustFrontZ) / CrustRise;
    const float thin = 0.06f + 0.04f * Noise(0.8f * x + 3, 0.8f * z);
    // Thickest near the course's edge, at 0.16 before the slopes are applied, and thin from 1.1
    // metres behind FloodFrontZ on.
    return Lerp(0.16f, thin, Clamp01((z - FloodFrontZ) / 1.1f)) * SmoothStep(side) * SmoothStep(front);
}

// Rocks around the pool, and a few that swim in it.
void AddShore(MeshLists& to, float radius)
{
    constexpr int Rocks = 14, Slabs = 5;
    for (int i = 0; i < Rocks; ++i)
    {
        const auto k = static_cast<float>(i);
        const float angle = 2 * Pi * k / Rocks + 0.2f, half = 0.22f + 0.12f * Fraction(0.618f * k);
        // A negative sine is the side of the camera: rocks there stay at 0.1, so that they don't
        // cover the pool.
        const float top = std::sin(angle) < 0 ? 0.1f : 0.2f + 0.15f * Fraction(0.37f * k);
        AddBox(to, Around((radius + PoolMargin + 0.1f) * std::cos(angle), half), {0, top},
               Around(PoolZ + 0.92f * std::sin(angle), 0.6f * half), CrustDark, i % 3 == 0 ? CrackHot : CrustAsh);
    }
    for (int i = 0; i < Slabs; ++i)
    {
        const auto k = static_cast<float>(i);
        const float angle = 1.26f * k + 0.4f, half = 0.18f + 0.1f * Fraction(0.53f * k);
        const float x = 0.6f * (radius + PoolMargin) * std::cos(angle);
        // From the height of the pool's rim to 0.03 over its middle, so a slab shows above the
        // lava.
        AddBox(to, {x - half, x + 1.3f * half}, {0.06f, 0.1f}, Around(PoolZ + 0.4f * std::sin(angle), 0.5f * half),
               CrustDark, CrustAsh);
    }
}

void AddField(MeshLists& to, float halfWidth)
{
    constexpr int Rows = 10, Columns = 16;
    const auto at = [&](int row, int column)
    {
        const float z = CrustFrontZ + CrustLength * static_cast<float>(row) / Rows;
        const float x = CrustHalf(halfWidth, z) * (2 * static_cast<float>(column) / Columns - 1);
        // The height is zero along the sides and the front, so this puts these edges just under
        // the course instead of level with it.
        return Vec3{x, CrustHeight(halfWidth, x, z) - 0.02f, z};
    };
    for (int i = 0; i < Rows; ++i)
        for (int j = 0; j < Columns; ++j)
        {
            const Vec3 a = at(i, j), c = at(i + 1, j + 1);
            // As light as ash, or it would pass for a hole.
            const float tone = Noise(0.35f * (a.X + c.X) + 1, 0.35f * (a.Z + c.Z));
            TrackMesh::Face(to, a, at(i + 1, j), c, at(i, j + 1),
                            Lighten(tone > 0.66f ? CrustOxide : Mix(CrustAsh, CrustDark, tone), 0.35f));
        }
}

// Where it meets the course it still glows: one sees from afar how far floods reach.
void AddRim(MeshLists& to, float halfWidth)
{
    // As many rows as in AddField, over the same length. Both then bend at the same z, and the
    // strip follows the field's edge exactly; change them together.
    constexpr int Rows = 10;
    constexpr float Width = 0.12f, Y = 0.025f;
    const auto at = [&](int row, float side, float out)
    {
        const float z = CrustFrontZ + CrustLength * static_cast<float>(row) / Rows;
        return Vec3{side * (CrustHalf(halfWidth, z) + out), Y, z};
    };
    for (int i = 0; i < Rows; ++i)
    {
        // Both sides list their corners from the smaller x to the larger, hence the swapped signs
        // of the width: otherwise one strip would face down.
        TrackMesh::Face(to, at(i, -1, Width), at(i + 1, -1, Width), at(i + 1, -1, -Width), at(i, -1, -Width),
                        DangerTip);
        TrackMesh::Face(to, at(i, 1, -Width), at(i + 1, 1, -Width), at(i + 1, 1, Width), at(i, 1, Width), DangerTip);
    }
}

// Lines that glow, each bending a few times until it would leave the crust.
void AddCracks(MeshLists& to, float halfWidth)
{
    constexpr int Cracks = 9, Bends = 4;
    constexpr float HalfLine = 0.05f;
    const auto on = [&](float x, float z) { return Vec3{x, CrustHeight(halfWidth, x, z) + 0.03f, z}; };
    for (int i = 0; i < Cracks; ++i)
    {
        const auto k = static_cast<float>(i);
        // Starts within 0.7 of the half width and between z = -2.5 and 1.65, spread by the
        // fractions so that cracks don't bunch up.
        float x = halfWidth * (1.4f * Fraction(0.618f * k + 0.1f) - 0.7f);
        float z = 4.15f * Fraction(0.382f * k + 0.3f) - 2.5f;
        for (int j = 0; j < Bends; ++j)
        {
            const auto bend = static_cast<float>(j);
            // Even cracks set out along the course and odd ones across it; each bend then strays
            // by up to 1.1 radians from that direction, not from the bend before.
            const float angle = 1.57f * static_cast<float>(i % 2) + 2.2f * (Fraction(1.37f * k + 0.71f * bend) - 0.5f);
            const float length = 0.3f + 0.3f * Fraction(0.91f * k + 0.53f * bend);
            const Vec3 way{std::cos(angle), 0, std::sin(angle)};
            const float nextX = x + length * way.X, nextZ = z + length * way.Z;
            // Tested before the piece is added, so a crack can end early or have no piece at all,
            // but none leads off the crust.
            if (nextZ < -2.7f || nextZ > FloodBackZ || std::abs(nextX) > 0.85f * CrustHalf(halfWidth, nextZ))
                break;
            const Vec3 from = on(x, z), until = on(nextX, nextZ);
            // At right angles to the way, which has length 1, so the line is 0.1 wide whatever its
            // direction.
            const Vec3 aside{-HalfLine * way.Z, 0, HalfLine * way.X};
            TrackMesh::Face(to, from + aside, until + aside, until - aside, from - aside, CrackHot);
            x = nextX;
            z = nextZ;
        }
    }
}
}

MeshPtr PoolDisc(float radius)
{
    constexpr std::uint32_t Sides = 22;
    MeshLists pool;
    pool.Add({0, 0.07f, PoolZ}, White);
    for (std::uint32_t k = 0; k < Sides; ++k)
    {
        const float angle = 2 * Pi * static_cast<float>(k) / Sides;
        // Whole multiples of the angle, or the outline would not meet itself after a full turn.
        const float wobble = 1 + 0.12f * std::sin(3 * angle + 0.7f) + 0.06f * std::sin(7 * angle);
        pool.Add({(radius + PoolMargin) * std::cos(angle) * wobble, 0.06f, PoolZ + 0.8f * std::sin(angle) * wobble},
                 Grey(0.59f));
        // Vertex 0 is the middle and 1 to 22 are the rim. The remainder closes the fan: the last
        // side joins 0, 1 and 22.
        pool.AddTriangle(0, (k + 1) % Sides + 1, k + 1);
    }
    return pool.ToMesh("LavaPoolIzl");
}

MeshPtr TongueMesh(float height)
{
    constexpr Vec2 Rows[] = {{3.3f, 0.75f}, {3.9f, 0.85f}, {4.65f, 0.6f}}; // depth and half width
    const float top = height + 0.08f;
    const auto at = [&](const Vec2& row, float side) { return Vec3{side * row.Y, top, row.X}; };
    MeshLists tongue;
    for (int i = 0; i < 2; ++i)
        TrackMesh::Face(tongue, at(Rows[i], -1), at(Rows[i + 1], -1), at(Rows[i + 1], 1), at(Rows[i], 1), Grey(0.78f));
    const Vec3 left = at(Rows[0], -1), right = at(Rows[0], 1);
    // Folds over the lip: it ends 0.4 lower, 0.06 before the cliff's face, and narrows from 0.75
    // to 0.45 on each side.
    TrackMesh::Face(tongue, left + Vec3{0.3f, -0.4f, -0.06f}, left, right, right + Vec3{-0.3f, -0.4f, -0.06f}, White);
    return tongue.ToMesh("LavaTongue");
}

MeshPtr CrustMesh(float radius)
{
    MeshLists crust;
    AddShore(crust, radius);
    // The field gets its margin here, while AddShore adds PoolMargin to the bare radius itself.
    AddField(crust, radius + FloodMargin);
    return crust.ToMesh("LavaCrustIzl");
}

MeshPtr CrackMesh(float radius)
{
    MeshLists cracks;
    AddCracks(cracks, radius + FloodMargin);
    AddRim(cracks, radius + FloodMargin);
    return cracks.ToMesh("LavaCracks");
}

MeshPtr BraidMesh(float height)
{
    constexpr int Rings = 14, Sides = 6;
    MeshData braids;
    std::vector<std::uint32_t>& corners = braids.Triangles();
    for (const auto& [phase, place, width, sway] : Braids)
    {
        // All braids share one mesh, so each counts its corners from here.
        const auto first = static_cast<std::uint32_t>(braids.Positions.size());
        for (int ring = 0; ring <= Rings; ++ring)
        {
            const float t = static_cast<float>(ring) / Rings;
            const float radius = (1 + 0.5f * t * t) * width * (1 + 0.32f * std::sin(1.7f * phase + 9 * t));
            // t runs from the lip to the landing. The root takes the braid away from the cliff
            // early: at t = 0.25 it has done half of the 0.82 towards LandZ. The last ring would
            // lie at height 0 and is held at 0.05.
            const Vec3 middle{place * (1 + 0.25f * t) + (0.35f + 0.65f * t) * sway * std::sin(phase + 5.2f * t),
                              std::max((1 - std::pow(t, 1.08f)) * height, 0.05f),
                              3.45f - 0.82f * std::sqrt(t) + 0.1f * t * std::sin(phase + 7 * t)};
            for (int side = 0; side <= Sides; ++side) // the last one closes the texture
            {
                const float part = static_cast<float>(side) / Sides, angle = 2 * Pi * part;
                braids.Positions.push_back(middle + Vec3{radius * std::cos(angle), 0, 0.8f * radius * std::sin(angle)});
                // Brightest towards the camera, at 1, and down to 0.6 on the far side.
                braids.Colors.push_back(Grey(1 - 0.2f * (std::sin(angle) + 1)));
                braids.Uv.push_back({part, t, 0, 0});
            }
        }
        for (std::uint32_t ring = 0; ring < Rings; ++ring)
            for (std::uint32_t side = 0; side < Sides; ++side)
            {
                // A ring has 7 vertices, as its first place is there twice, with u = 0 and u = 1;
                // the ring below is therefore 7 further on.
                const std::uint32_t a = first + ring * (Sides + 1) + side, below = a + Sides + 1;
                corners.insert(corners.end(), {a, a + 1, below, a + 1, below + 1, below});
            }
    }
    // Needs the places and triangles of all braids, so it comes last.
    braids.RecalculateNormals();
    return std::make_shared<Mesh>("LavaBraids", std::move(braids));
}

MeshPtr FloodMesh(float radius)
{
    constexpr std::uint32_t Rows = 8, Columns = 17;
    constexpr float OverCrust = 0.06f, OverEdge = 0.5f; // metres in front of it
    const float halfWidth = radius + FloodMargin;
    MeshLists flood;
    for (std::uint32_t column = 0; column < Columns; ++column)
    {
        const float across = static_cast<float>(column) / (Columns - 1), side = 1 - 2 * across;
        for (std::uint32_t row = 0; row < Rows; ++row)
        {
            const float out = static_cast<float>(row) / (Rows - 1);
            const float x = (1 - 0.18f * out * out) * halfWidth * side, z = 0.3f - 5.05f * out;
            // The flood's z = 0 is the crust's FloodBackZ, hence the shift. The bound keeps it off
            // the crust's front slope: at z = -4.75 the crust is asked at -2.6 instead of -2.9, so
            // the flood doesn't dip there.
            const float crust = CrustHeight(halfWidth, x, std::max(z + FloodBackZ, CrustFrontZ + CrustRise));
            flood.Add({x, crust + OverCrust, z}, Grey(1 - std::max(0.15f * out, 0.65f * side * side * side * side)));
        }
        // It drips over the course's edge.
        const float hangs = 0.08f + 0.6f * SmoothStep(0.5f + 0.5f * std::sin(17 * across)) * (1 - side * side);
        // Half a metre before the last row, at z = -5.25. The upper and lower vertex share it, so
        // the drip hangs straight down.
        const float x = 0.8f * halfWidth * side, z = FloodFrontZ - FloodBackZ - OverEdge;
        flood.Add({x, OverCrust, z}, White);
        flood.Add({x, -hangs, z}, White);
    }
    // Each column has its 8 rows and the 2 vertices of the drip, in this order from the back to
    // the lowest point.
    TrackMesh::JoinGrid(flood, 0, Columns, Rows + 2);
    return flood.ToMesh("LavaFlood");
}

MeshPtr RingMesh(float radius)
{
    constexpr std::uint32_t Segments = 20;
    constexpr float Width = 0.35f;
    constexpr float Depth = 0.6f; // of its extent along the course
    MeshLists ring;
    for (std::uint32_t k = 0; k < Segments; ++k)
    {
        const float angle = 2 * Pi * static_cast<float>(k) / Segments;
        const Vec3 way{std::cos(angle), 0, Depth * std::sin(angle)};
        ring.Add(way * radius, EmberHot);
        ring.Add(way * (radius + Width), EmberCool);
        // Inner vertices are even and outer ones odd; after the last segment it goes back to 0 and
        // closes the ring.
        const std::uint32_t next = 2 * ((k + 1) % Segments);
        ring.AddTriangle(2 * k, next + 1, 2 * k + 1);
        ring.AddTriangle(2 * k, next, next + 1);
    }
    return ring.ToMesh("LavaRing");
}

MeshPtr LipDrips(float height)
{
    MeshLists drips;
    for (int i = 0; i < 3; ++i)
    {
        const auto k = static_cast<float>(i);
        // Each hangs 0.22 lower than the one before: they end 0.5, 0.72 and 0.94 under the lip.
        // Their backs reach 0.04 into the cliff.
        AddBox(drips, Around(0.45f * k - 0.45f, 0.07f), {height - 0.5f - 0.22f * k, height - 0.1f}, {3.2f, 3.34f},
               EmberHot);
    }
    return drips.ToMesh("LavaLipDrip");
}
}
