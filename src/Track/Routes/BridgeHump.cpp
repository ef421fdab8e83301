/*
 * Turns the rise that FindHump picks out of the course into a road bridge. The stretch is kept in
 * Along, and all else is measured from it: ShareAt fades the side and kerb in from both feet,
 * AddFascia adds the side to mesh lists given by the caller, and Build spawns the kerb, railing,
 * lamps, piers and end blocks. Build does nothing for an empty stretch.
 */
#include "Track/Routes/BridgeHump.h"

#include "Core/Track/TrackProfile.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Routes/RouteLook.h"

namespace Tornik::Track
{
using namespace CoursePalette;
using TrackMesh::AddBox;

namespace
{
constexpr float Fascia = 0.75f; // metres below the course
constexpr float UnderLowest = 4;
}

// The look gives the stretch to search as shares of the course: 0.25 and 0.5 on a course of 400 m
// search from 100 to 200 m.
BridgeHump BridgeHump::Of(const Core::TrackProfile& profile, const BiomeProfile& look)
{
    const float length = profile.Length();
    return {FindHump({look.Routes->BridgeHumpFrom * length, look.Routes->BridgeHumpTo * length},
                     [&](float x) { return profile.HeightAt(x); })};
}

float BridgeHump::ShareAt(float x) const
{
    // Both ends fade over 3.5 m: 1.75 m from a foot the share is a half, and a hump shorter than 7
    // m never reaches the full share.
    constexpr float Run = 3.5f;
    return SmoothStep(std::min(x - Along.From, Along.To - x) / Run);
}

void BridgeHump::AddFascia(MeshLists& to, Vec2 from, Vec2 until, float halfWidth) const
{
    const float edge = -halfWidth, out = edge - 0.1f;
    // Depths shrink with the share while z does not, so at a foot, where the share is 0, the three
    // bands fold up to the height of the course.
    const float share0 = ShareAt(from.X), share1 = ShareAt(until.X);
    const auto band = [&](float above, float aboveZ, float below, float belowZ, Color32 color)
    {
        TrackMesh::Facing(to,
                          {{from.X, from.Y - above * share0, aboveZ},
                           {from.X, from.Y - below * share0, belowZ},
                           {until.X, until.Y - above * share1, aboveZ},
                           {until.X, until.Y - below * share1, belowZ}},
                          color, color);
    };
    band(0, edge, 0.1f, out, HumpShade);
    band(0.1f, out, Fascia, out, HumpConcrete);
    band(Fascia, out, Fascia, halfWidth, HumpShade);
}

void BridgeHump::Build(const RouteSite& site) const
{
    constexpr float Kerb = 0.22f, LampStep = 11, LampHeight = 4.4f, PierStep = 13;
    const auto [start, end] = Along;
    if (end <= start)
        return;
    const Core::TrackProfile& profile = site.Profile;
    const float half = site.HalfWidth;
    const auto height = [&](float x) { return profile.HeightAt(x); };
    float foot = height(0);
    // The lowest sample of the whole course, not just of the hump, sets how far down piers and end
    // blocks reach.
    for (float x = 0; x <= profile.Length(); x += 4)
        foot = std::min(foot, height(x));
    foot -= UnderLowest;

    MeshLists bridge, lamps;
    const auto addPost = [&](float x) {
        AddBox(bridge, {x, x + 0.09f}, {height(x), height(x) + 1}, {half - 0.02f, half + 0.07f}, HumpShade,
               HumpRailCol);
    };
    // The margin of 0.01 keeps rounding from adding a sliver after the last full metre.
    for (float x = start; x < end - 0.01f; x += 1)
    {
        const float next = std::min(x + 1, end), y = height(x), nextY = height(next);
        const auto band = [&](float low, float high, float z, Color32 color) {
            TrackMesh::Face(bridge, {x, y + low, z}, {x, y + high, z}, {next, nextY + high, z}, {next, nextY + low, z},
                            color);
        };
        const float kerb = y + Kerb * ShareAt(x), nextKerb = nextY + Kerb * ShareAt(next), out = -0.11f - half;
        TrackMesh::Face(bridge, {x, y, out}, {x, kerb, out}, {next, nextKerb, out}, {next, nextY, out}, HumpConcrete);
        TrackMesh::Face(bridge, {x, kerb, out}, {x, kerb, 0.15f - half}, {next, nextKerb, 0.15f - half},
                        {next, nextKerb, out}, HumpShade);
        band(0.9f, 1, half + 0.02f, HumpShade);
        band(0.48f, 0.54f, half + 0.03f, HumpShade);
        addPost(x);
    }
    addPost(end - 0.09f);
    // The first lamp needs a bridge longer than 7.5 m; one of 30 m gets three, at 5.5, 16.5 and
    // 27.5 m.
    for (float x = start + 5.5f; x < end - 2; x += LampStep)
    {
        const float top = height(x) + LampHeight, z = half + 0.25f;
        AddBox(bridge, {x - 0.07f, x + 0.07f}, {height(x), top}, {z - 0.07f, z + 0.07f}, HumpPole);
        AddBox(bridge, {x - 0.05f, x + 0.05f}, {top - 0.08f, top}, {z - 1.1f, z}, HumpPole);
        AddBox(lamps, {x - 0.22f, x + 0.22f}, {top - 0.24f, top - 0.06f}, {z - 1.35f, z - 0.95f}, HumpLamp);
    }
    for (float x = start + 7.8f; x < end - 4; x += PierStep)
    {
        // The lower of two heights keeps the beam beneath the side on a slope. Piers stand more
        // than 3.5 m from both feet, so the side has its full depth here.
        const float under = std::min(height(x - 0.5f), height(x + 0.5f)) - Fascia;
        AddBox(bridge, {x - 0.45f, x + 0.45f}, {under - 0.5f, under}, {0.1f - half, half - 0.1f}, HumpShade,
               HumpConcrete);
        for (const float z : {0.5f - half, half - 0.6f})
            AddBox(bridge, {x - 0.28f, x + 0.28f}, {foot, under - 0.5f}, {z - 0.28f, z + 0.28f}, HumpConcrete,
                   HumpShade);
    }
    for (const Extent& along : {Extent{start - 0.2f, start + 1.4f}, Extent{end - 1.4f, end + 0.2f}})
        AddBox(bridge, along, {foot, std::min(height(along.From), height(along.To)) - Fascia},
               {-0.3f - half, half + 0.4f}, HumpShade, HumpConcrete);
    site.Spawn("Route_KuzeyBridge", bridge, site.Surface.Metal);
    // Lamps are a mesh of their own because they glow and cast no shadow. A short bridge has none,
    // and then no object is made for them.
    if (!lamps.IsEmpty())
        site.Spawn("Route_KuzeyBridgeLamps", lamps, site.Look.Materials->GlowMaterial)
            .Get<MeshRenderer>()
            ->CastsShadows = false;
}
}
