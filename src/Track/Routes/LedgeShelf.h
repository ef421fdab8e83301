#pragma once

#include <cstdint>

#include "Track/Look/LedgeTones.h"
#include "Track/Shapes/TrackMesh.h"

namespace Tornik::Track
{
struct BiomeProfile;

enum class LedgeStyle : std::uint8_t
{
    LavaRock,
    WetRock,
    Sinter,
    SinterR2, // these two for worlds with richer views
    WetRockR2
};
[[nodiscard]] constexpr bool IsSinter(LedgeStyle style)
{
    return style == LedgeStyle::Sinter || style == LedgeStyle::SinterR2;
}

// Lava rock in the colours of a world whose ground is a crust of lava.
[[nodiscard]] LedgeTones CrustTones(const BiomeProfile& look, const LedgeTones& otherwise);

// A slab of natural rock to run on: from a lip that hangs down towards the camera back to where the rock begins.
struct LedgeShelf
{
    LedgeTones Tones;
    LedgeStyle Style;
    float Top;
    float Slab;   // thickness, metres
    float FrontZ; // of the lip, where it reaches out least
    float Seed;

    // `piece` counts on from one stretch of a ledge to the next, so that no two have the same details.
    void Add(MeshLists& to, Extent along, int& piece) const;

private:
    struct Edge // of the lip
    {
        float X;
        float Hang;
        float Z;
        Color32 Color;
    };
    [[nodiscard]] Edge EdgeAt(float x) const;
    [[nodiscard]] float Hang(float x) const;
    [[nodiscard]] Color32 LipColor(float x) const;
    void AddSegment(MeshLists& to, const Edge& a, const Edge& b) const;
    void AddDetails(MeshLists& to, const Edge& a, float end, int piece) const;
    void AddStreak(MeshLists& to, const Edge& a, float end, int piece) const;
    void AddChip(MeshLists& to, const Edge& a, float end, int piece) const;
    void AddTip(MeshLists& to, const Edge& a, float end, int piece) const;
    void AddDrip(MeshLists& to, const Edge& a, float end, int piece) const;
    void AddMoss(MeshLists& to, const Edge& a, float end, int piece) const;
    void AddCap(MeshLists& to, float x) const;
};
}
