#include "Track/Routes/RiverIce.h"

#include <array>

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Routes/SnowRelief.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track
{
using namespace CoursePalette;

void RiverIce::Add(MeshLists& ice, MeshLists& banks, Extent along) const
{
    constexpr float Shortest = 0.05f, ShortestWithBanks = 1.5f;
    const auto& plates = Profile.Plates();
    float from = along.From;
    bool isAtBank = true;
    for (std::size_t i = 0;; ++i)
    {
        const bool isLast = i == plates.size() || along.To <= plates[i].Start;
        if (!isLast && plates[i].End <= along.From)
            continue;
        const float until = isLast ? along.To : std::max(from, plates[i].Start);
        const Piece piece{{from, until}, isAtBank, isLast, 3.7f * (7 * Seed + static_cast<float>(i)) + 0.4f};
        if (isAtBank && isLast && until - from < ShortestWithBanks)
            return TrackMesh::IceSheet(ice, Profile, from, until, HalfWidth, Ice, Sheen);
        if (until - from > Shortest)
        {
            AddPiece(ice, piece);
            AddScratches(ice, piece);
            if (isAtBank)
                AddBank(banks, piece, false);
            if (isLast)
                AddBank(banks, piece, true);
        }
        if (isLast)
            return;
        from = std::min(along.To, plates[i].End);
        isAtBank = false;
    }
}

Vec3 RiverIce::At(float x, float z, float up) const
{
    constexpr float Lift = 0.02f;
    return {x, Profile.HeightAt(x) + Lift + up, z};
}

// A bank is ragged, the edge at a plate straight.
float RiverIce::ShoreAt(const Piece& piece, float z, bool isAfter) const
{
    constexpr float Ragged = 0.22f;
    const float wander = Ragged * (Noise((isAfter ? 9.1f : 0) + piece.Seed, 0.75f * z + 2.3f) - 0.35f);
    if (isAfter)
        return piece.Along.To - (piece.HasBankAfter ? wander : 0);
    return piece.Along.From + (piece.HasBankBefore ? wander : 0);
}

void RiverIce::AddPiece(MeshLists& ice, const Piece& piece) const
{
    constexpr int Rows = 6;
    const int count = std::max(1, CeilToInt((piece.Along.To - piece.Along.From) * 2));
    const auto at = [&](int i, int row)
    {
        const float z = Lerp(-Edge(), Edge(), static_cast<float>(row) / Rows);
        return At(
            Lerp(ShoreAt(piece, z, false), ShoreAt(piece, z, true), static_cast<float>(i) / static_cast<float>(count)),
            z);
    };
    // Clear ice, with frosted patches.
    const auto color = [&](Vec3 p)
    {
        const float patch = SmoothStep(0.5f, 0.68f, Noise(0.16f * p.X + piece.Seed, 0.9f * p.Z + 1.7f));
        return Mix(Ice, Sheen, 0.15f * Noise(0.35f * p.X + piece.Seed, 0.6f * p.Z) + 0.75f * patch);
    };
    for (int row = 0; row < Rows; ++row)
        for (int i = 0; i < count; ++i)
        {
            const Vec3 a = at(i, row + 1), b = at(i + 1, row + 1), c = at(i + 1, row), d = at(i, row);
            AddQuad(ice, {a, b, c, d}, {color(a), color(b), color(c), color(d)});
        }
}

void RiverIce::AddScratches(MeshLists& ice, const Piece& piece) const
{
    constexpr int Parts = 4;
    constexpr float Half = 0.035f, Lift = 0.004f;
    const float seed = piece.Seed;
    int number = 0;
    for (float x = piece.Along.From + 0.9f; x + 2.4f < piece.Along.To - 0.6f;
         x += 1.3f * Noise(0.4f * x, seed) + 2.1f, ++number)
    {
        const float length = 0.8f * Noise(x, seed + 3) + 1.6f, bend = (Noise(0.7f * x, 5) - 0.5f) * 0.22f;
        const float z = Edge() * static_cast<float>(number % 3 - 1) * 0.55f + (Noise(seed, 0.2f * x) - 0.5f) * 0.3f;
        const auto at = [&](int k, float aside)
        {
            const auto n = static_cast<float>(k);
            return At(x + length * n / Parts, z + bend * n * n / Parts + aside, Lift);
        };
        for (int k = 0; k < Parts; ++k)
            TrackMesh::Face(ice, at(k, Half), at(k + 1, Half), at(k + 1, -Half), at(k, -Half), Sheen);
    }
}

// A low ridge of snow along the shore, that tapers out towards the camera.
void RiverIce::AddBank(MeshLists& banks, const Piece& piece, bool isAfter) const
{
    constexpr int Sections = 16;
    constexpr float Taper = 0.18f;
    const float seed = 1.9f * piece.Seed + (isAfter ? 4.0f : 0.0f), land = isAfter ? 1.0f : -1.0f, edge = Edge();
    const Color32 melt = Mix(Ice, DriftShade, 0.55f), shade = Mix(Ice, DriftShade, 0.3f),
                  lit = Mix(Ice, DriftLit, 0.3f);
    const auto height = [&](float z)
    { return 0.05f + 0.07f * Clamp01(0.35f * Noise(seed, 1.3f * z) + 0.65f * std::abs(std::sin(2.3f * z + seed))); };
    struct Section
    {
        float Z;
        float Height;
        float Sunk;
    };
    const auto add = [&](const Section& near, const Section& far)
    {
        const auto points = [&](const Section& s)
        {
            const float x = ShoreAt(piece, s.Z, isAfter);
            return std::array{At(x - 0.45f * land, s.Z, 0.002f - 0.05f * s.Sunk),
                              At(x - 0.12f * land, s.Z, 0.7f * s.Height), At(x + 0.35f * land, s.Z, s.Height),
                              At(x + 1.6f * land, s.Z, -0.006f - 0.05f * s.Sunk)};
        };
        const std::array<Vec3, 4> a = points(near), b = points(far);
        constexpr std::size_t Strips = 3;
        const std::array colors = {melt, shade, lit, lit};
        for (std::size_t i = 0; i < Strips; ++i)
            if (isAfter)
                AddQuad(banks, {a[i], b[i], b[i + 1], a[i + 1]}, {colors[i], colors[i], colors[i + 1], colors[i + 1]});
            else
                AddQuad(banks, {a[i + 1], b[i + 1], b[i], a[i]}, {colors[i + 1], colors[i + 1], colors[i], colors[i]});
    };
    const auto whole = [&](float z) { return Section{z, height(z), 0}; };
    const Section half{-edge - Taper, height(-edge) / 2, 0.5f};
    add({-edge - 2 * Taper, 0, 1}, half);
    add(half, whole(-edge));
    for (int i = 0; i < Sections; ++i)
        add(whole(Lerp(-edge, edge, static_cast<float>(i) / Sections)),
            whole(Lerp(-edge, edge, static_cast<float>(i + 1) / Sections)));
}
}
