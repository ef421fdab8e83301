#include "Track/Routes/GalataBridge.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track
{
using namespace CoursePalette;
using TrackMesh::AddBox;

std::optional<Extent> GalataBridge::EndsOn(const BiomeProfile& look, float courseLength)
{
    if (!look.IstanbulCity || look.Routes->GalataTo <= look.Routes->GalataFrom)
        return std::nullopt;
    return Extent{look.Routes->GalataFrom * courseLength, look.Routes->GalataTo * courseLength};
}

bool GalataBridge::Bears(const BiomeProfile& look, float courseLength, float x, float near)
{
    const auto ends = EndsOn(look, courseLength);
    return ends && ends->From - near <= x && x <= ends->To + near;
}

float GalataBridge::RoadAt(float x) const
{
    return Site.Profile.HeightAt(x);
}
bool GalataBridge::HasRoad(float x) const
{
    return Site.Profile.HasGround(x);
}

void GalataBridge::AddPlate(Extent along, Extent below, float z, Color32 color)
{
    const auto [x0, x1] = along;
    const float y0 = RoadAt(x0), y1 = RoadAt(x1);
    TrackMesh::Facing(
        Painted, {{x0, y0 - below.From, z}, {x0, y0 - below.To, z}, {x1, y1 - below.From, z}, {x1, y1 - below.To, z}},
        color, color);
}

// Pieces of two metres that follow the road; the last one ends where it ends.
void GalataBridge::AddGirder(Extent along)
{
    constexpr float Piece = 2, Band = 0.14f, Web = 1.2f;
    for (float x = along.From; x < along.To - 0.01f; x += Piece)
    {
        const float end = std::min(x + Piece, along.To), middle = (x + end) / 2;
        if (!HasRoad(middle))
            continue;
        const float y0 = RoadAt(x), y1 = RoadAt(end), low = std::min(y0, y1), z = FrontZ;
        AddPlate({x, end}, {0, Band}, z - 0.06f, Girder);
        TrackMesh::Face(Painted, {x, y0, z - 0.06f}, {x, y0, z + 0.08f}, {end, y1, z + 0.08f}, {end, y1, z - 0.06f},
                        Girder);
        AddPlate({x, end}, {Band, Web}, z, GirderDark);
        AddBox(Painted, {x, end}, {low - GirderDepth, low - Web}, {z - 0.07f, z + 0.3f}, Girder);
        AddBox(Painted, Around(x + 1, 0.05f), {low - Web, low - Band}, {z - 0.035f, z}, Girder);
        for (float rivet = x + 0.25f; rivet < end; rivet += 0.5f)
            AddBox(Painted, Around(rivet, 0.025f), {low - 0.27f, low - 0.22f}, {z - 0.02f, z}, Rivet);
    }
}

// From the course to its railing, also over the ends of the land.
void GalataBridge::AddPavement()
{
    constexpr float BackZ = 3.9f;
    for (float x = Along.From - Ashore; x < Along.To + Ashore; x += 2)
    {
        const float y = std::min(RoadAt(x), RoadAt(x + 2)) - 0.01f;
        AddBox(Painted, {x, x + 2}, {y - 0.5f, y}, {Site.HalfWidth - 0.02f, BackZ}, Girder,
               ToColor32(Site.Colors.DeckTop));
    }
}

void GalataBridge::AddAbutments()
{
    constexpr float Length = 2.6f;
    const Color32 stone = Site.Surface.Stone, dark = Site.Surface.StoneDark;
    const Color32 body = MixExactly(stone, dark, 0.25f);
    const float z = FrontZ, back = z + 2;
    for (const Extent x : {Extent{Along.From - Length, Along.From}, Extent{Along.To, Along.To + Length}})
    {
        const float top = RoadAt(x.To <= Along.From ? x.To : x.From);
        AddBox(Stone, x, {Water - 0.6f, top - 0.2f}, {z - 0.35f, back}, body);
        AddBox(Stone, x.Wider(0.04f), {Water - 0.6f, Water + 0.8f}, {z - 0.39f, back},
               MixExactly(dark, PierWet, 0.55f));
        for (float y = Water + 1.6f; y < top - 0.6f; y += 1.2f)
            AddBox(Stone, x.Wider(0.02f), {y, y + 0.08f}, {z - 0.38f, back}, dark);
        AddBox(Stone, x.Wider(0.1f), {top - 0.2f, top}, {z - 0.45f, back}, Lighten(stone, 0.15f), body);
    }
}

void GalataBridge::AddWater() const
{
    constexpr float Strip = 12, Beyond = 4, Back = 3.6f, Before = 8, BeforeGallery = 90;
    if (!Site.Surface.Water)
        return;
    const Color32 near = ToColor32(Site.Look.Waters->BackdropA), far = ToColor32(Site.Look.Waters->BackdropB),
                  foam = ToColor32(Site.Look.Waters->BackdropC);
    const float front = FrontZ - (Site.Look.Routes->GalataGallery ? BeforeGallery : Before);
    const Extent along = Along.Wider(Beyond);
    MeshLists water;
    const auto flat = [&](Extent x, Extent z, float lift, Color32 color, Color32 behind)
    {
        const float y = Water + lift;
        TrackMesh::Quad(water, {{x.From, y, z.From}, {x.From, y, z.To}, {x.To, y, z.To}, {x.To, y, z.From}},
                        {color, behind, behind, color}, true);
    };
    for (float x = along.From; x < along.To; x += Strip)
        flat({x, std::min(x + Strip, along.To)}, {front, Back}, 0, near, far);
    for (float x = Along.From + 5; x < Along.To; x += 10)
        if (HasRoad(x))
            flat(Around(x, 1.1f), {FrontZ - 0.1f, FrontZ + 2}, 0.02f, foam, foam);
    const Color32 ripple = Mix(foam, near, 0.35f);
    for (float x = along.From; x < along.To; x += 3)
    {
        const float z = FrontZ - 1.2f - 3 * Noise(0.13f * x, 2.1f);
        flat({x, x + 0.8f + 1.4f * Noise(0.31f * x, 7.7f)}, {z, z + 0.12f}, 0.015f, ripple, ripple);
    }
    Site.Spawn("Route_GalataWater", water, Site.Surface.Water).Get<MeshRenderer>()->CastsShadows = false;
}

void AddPyramid(MeshLists& to, Extent x, Extent z, Extent up, Color32 color)
{
    const Vec3 tip{x.Middle(), up.To, z.Middle()};
    const Vec3 eaves[] = {{x.From, up.From, z.From},
                          {x.To, up.From, z.From},
                          {x.To, up.From, z.To},
                          {x.From, up.From, z.To},
                          {x.From, up.From, z.From}};
    for (int i = 0; i < 4; ++i)
        AddTriangle(to, eaves[i], tip, eaves[i + 1], color);
}

namespace
{
void AddIronPiers(GalataBridge& bridge)
{
    const float water = bridge.Water, z = bridge.FrontZ;
    for (float x = bridge.Along.From + 5; x < bridge.Along.To; x += 10)
    {
        if (!bridge.HasRoad(x))
            continue;
        const float top = bridge.RoadAt(x) - GalataBridge::GirderDepth;
        AddBox(bridge.Painted, Around(x, 0.55f), {water + 0.7f, top}, {z + 0.25f, z + 1.6f}, Pier);
        AddBox(bridge.Painted, Around(x, 0.62f), {water - 0.6f, water + 0.7f}, {z + 0.18f, z + 1.67f}, PierWet);
        AddBox(bridge.Painted, Around(x, 0.75f), {top - 0.25f, top}, {z + 0.15f, z + 1.7f}, Girder);
    }
}
}

void BuildGalataBridge(const RouteSite& site)
{
    constexpr float AboveWater = 3.5f;
    const auto ends = GalataBridge::EndsOn(site.Look, site.Profile.Length());
    if (!ends)
        return;
    float lowest = site.Profile.HeightAt(ends->From);
    for (float x = ends->From; x <= ends->To; x += 2)
        lowest = std::min(lowest, site.Profile.HeightAt(x));
    GalataBridge bridge{
        site, *ends, (ends->From + ends->To) / 2, CourseLayout::TunnelFrontZ(site.HalfWidth), lowest - AboveWater,
        {},   {}};
    if (site.Look.Routes->GalataGallery)
        bridge.AddGallery();
    else
    {
        bridge.AddGirder(bridge.Along);
        AddIronPiers(bridge);
        bridge.AddUpperDeck();
        if (site.Look.BogazRules)
            bridge.AddUpperEnds();
    }
    bridge.AddPavement();
    bridge.AddAbutments();
    site.SpawnAlong("Route_GalataBridge", bridge.Painted, site.Paintwork());
    site.SpawnAlong("Route_GalataAbutment", bridge.Stone, site.Masonry());
    bridge.AddWater();
}
}
