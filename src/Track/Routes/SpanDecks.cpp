#include "Track/Routes/SpanDecks.h"

#include "Core/Track/TrackProfile.h"
#include "Track/Course/PitPainter.h"
#include "Track/Routes/SnowShelf.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track::SpanDecks
{
using Core::LedgeSpan;
using TrackMesh::AddBox;

namespace
{
struct Slab
{
    const char* Name;
    float Thickness;
    Color32 Side;
    Color32 Top;
};

// As thick as it may be before the heads of those who run below.
float FrontThickness(const RouteSite& site, const LedgeSpan& deck, float thickness)
{
    constexpr float Least = 0.26f, RoomForRunner = 1.5f;
    for (float x = deck.Start; x <= deck.End; x += 0.5f)
        if (const float ground = site.Profile.HeightAt(x); deck.TopY - ground > RoomForRunner)
            thickness = std::min(thickness, RoomToHang(deck.TopY, ground, site.DeckFrontZ()));
    return std::max(thickness, Least);
}

void AddPiers(MeshLists& to, const RouteSite& site, const LedgeSpan& deck, const Slab& slab)
{
    constexpr float Spacing = 18, Inset = 0.8f, Half = 0.45f, BehindLanes = Lanes::DeepLaneBackZ + 0.1f;
    const float under = deck.TopY - slab.Thickness;
    const int last = std::max(1, RoundHalfEvenToInt(static_cast<double>((deck.End - deck.Start) / Spacing)));
    for (int i = 0; i <= last; ++i)
    {
        const float x = Lerp(deck.Start + Inset, deck.End - Inset, static_cast<float>(i) / static_cast<float>(last));
        const float foot = site.Profile.HasGround(x) ? 0.5f : PitPainter::WaterDepth;
        if (const float ground = site.Profile.HeightAt(x); ground < under - 0.2f)
            AddBox(to, {x - Half, x + Half}, {ground - foot, under}, {BehindLanes, site.HalfWidth}, slab.Side);
    }
}

void AddDarts(MeshLists& to, const RouteSite& site, Extent along, float top, float thickness)
{
    constexpr float Length = 0.9f, Spacing = 2.2f;
    const float z = site.DeckFrontZ() - 0.02f, middle = top - thickness / 2, half = 0.36f * thickness;
    bool isEven = true;
    for (float x = along.From + 0.8f; x + Length <= along.To; x += Spacing, isEven = !isEven)
        AddTriangle(to, {x, middle + half, z}, {x + Length, middle, z}, {x, middle - half, z},
                    ToColor32(isEven ? site.Colors.Boost : site.Colors.BoostAlt));
}

bool Build(const RouteSite& site, int index, const LedgeSpan& deck, const Slab& slab)
{
    constexpr float Beyond = 0.4f; // at both ends
    const float top = deck.TopY, front = FrontThickness(site, deck, slab.Thickness);
    MeshLists lists;
    for (const Extent& floor : FloorsOf(deck))
    {
        const Extent along{floor.From == deck.Start ? floor.From - Beyond : floor.From,
                           floor.To == deck.End ? floor.To + Beyond : floor.To};
        AddBox(lists, along, {top - front, top}, {site.DeckFrontZ(), site.HalfWidth}, slab.Side, slab.Top);
        if (front < slab.Thickness)
            AddBox(lists, along, {top - slab.Thickness, top - front}, {Lanes::DeepLaneBackZ, site.HalfWidth},
                   slab.Side);
        AddDarts(lists, site, floor, top, front);
    }
    AddPiers(lists, site, deck, slab);
    site.Spawn(std::string("Route_") + slab.Name + "_" + std::to_string(index), lists, site.Surface.Wood);
    return true;
}

Slab InDeckColors(const RouteSite& site, const char* name, float thickness)
{
    return {name, thickness, ToColor32(site.Colors.DeckSide), ToColor32(site.Colors.DeckTop)};
}
}

bool BuildRidge(const RouteSite& site, int index, const LedgeSpan& deck)
{
    return Build(site, index, deck, InDeckColors(site, "Ridge", 0.8f));
}

bool BuildLanding(const RouteSite& site, int index, const LedgeSpan& deck)
{
    return Build(site, index, deck, InDeckColors(site, "Landing", 0.5f));
}

bool BuildIceBridge(const RouteSite& site, int index, const LedgeSpan& deck)
{
    const Color ice = site.Colors.Ice, light = site.Colors.IceAlt;
    return Build(site, index, deck, {"IceBridge", 0.6f, ToColor32(Lerp(ice, light, 0.25f)), ToColor32(light)});
}
}
