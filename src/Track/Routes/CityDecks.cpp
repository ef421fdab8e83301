/*
 * Builds what one runs on above a city's streets: a cable, a road bridge or a street over shops.
 * Each of the three builders takes one ledge, fills mesh lists with shapes measured from its top,
 * spawns them under names ending in the index and returns true. BuildPassage works through a
 * shared record, Passage, which AddShop and AddTable add to before its two meshes are spawned.
 */
#include "Track/Routes/CityDecks.h"

#include "Core/Track/TrackProfile.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Routes/StreetLights.h"

namespace Tornik::Track::CityDecks
{
using namespace CoursePalette;
using TrackMesh::AddBox;

namespace
{
// A light edge shows where to land.
void AddKerb(MeshLists& to, const RouteSite& site, Extent along, Extent y, Extent z)
{
    AddBox(to, along, y, z, ToColor32(Lighten(site.Colors.DeckTop, 0.35f)));
}
}

bool BuildCable(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    constexpr Color32 Rope{120, 128, 138, 255};
    // BogazRules changes only the colours here and adds two end posts; the sizes of the cable are
    // the same either way.
    const bool isStrait = site.Look.BogazRules;
    const Color32 side = isStrait ? Mix(Rope, {40, 44, 52, 255}, 0.4f) : Color32{92, 98, 110, 255};
    const Color32 top = isStrait ? Rope : Color32{150, 158, 170, 255};
    const Color32 walk = site.Worn(isStrait ? Mix(Rope, {236, 240, 246, 255}, 0.45f) : Color32{222, 228, 236, 255});
    const float y = deck.TopY;
    const Extent along{deck.Start - 0.5f, deck.End + 0.5f};
    MeshLists cable;
    AddBox(cable, along, {y - 0.42f, y - 0.08f}, Around(0, 0.3f), side, top);
    AddBox(cable, along, {y - 0.08f, y}, Around(0, 0.22f), walk); // light from all sides: it is narrow
    // The kerb stands 5 mm above the walk so that their tops do not share a plane. The bridge uses
    // the same lift.
    AddKerb(cable, site, along, {y - 0.2f, y + 0.005f}, {-0.36f, -0.22f});
    for (float x = deck.Start; x < deck.End; x += 1.2f)
        AddBox(cable, {x, x + 0.08f}, {y - 0.44f, y + 0.01f}, Around(0, 0.32f), side);

    // The rope that one holds on to.
    const auto hangs = [&](float x)
    { return y + 1.9f - 0.35f * std::sin(Pi * Clamp01((x - along.From) / (along.To - along.From))); };
    // The rope sags from 1.9 m above the deck at its ends to 1.55 m in the middle. Steps are whole
    // metres, so the last may pass the end; the clamp in hangs holds it level there, where the
    // sine would otherwise lift it.
    for (float x = along.From; x < along.To; ++x)
        TrackMesh::Facing(cable,
                          {{x, hangs(x) + 0.03f, 0.55f},
                           {x, hangs(x) - 0.03f, 0.55f},
                           {x + 1, hangs(x + 1) + 0.03f, 0.55f},
                           {x + 1, hangs(x + 1) - 0.03f, 0.55f}},
                          side, side);
    // These posts take the ends of the hand rope, whose z of 0.55 lies within their depth of 0.5
    // to 0.6.
    if (isStrait)
        for (const float x : {deck.Start - 0.4f, deck.End + 0.4f})
            AddBox(cable, Around(x, 0.04f), {y - 0.08f, y + 1.95f}, {0.5f, 0.6f}, side);
    const float ground = site.Profile.HeightAt(deck.Start);
    for (float x = deck.Start + 3; x < deck.End; x += 6)
        AddBox(cable, Around(x, 0.04f), {ground, y - 0.42f}, {0.3f, 0.36f}, side);
    site.Spawn("Route_Cable_" + std::to_string(index), cable,
               site.Surface.Sign ? site.Surface.Sign : site.Surface.Metal);
    return true;
}

bool BuildBridge(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    constexpr float Thick = 0.45f;
    const float top = deck.TopY, under = top - Thick, front = site.DeckFrontZ(), back = site.HalfWidth;
    const Extent along{deck.Start, deck.End};
    MeshLists bridge;
    AddBox(bridge, along, {under, top}, {front - 0.2f, back + 0.3f}, Girder, site.Worn(Asphalt));
    AddBox(bridge, along, {under - 0.08f, under}, {front - 0.25f, front + 0.1f}, GirderDark);
    AddKerb(bridge, site, along, {top - 0.11f, top + 0.005f}, {front - 0.24f, front - 0.04f});
    // The extra 0.01 keeps the last post when rounding puts it just past the end: a deck of 10 m
    // gets six, from 0 to 10 m.
    for (float x = deck.Start; x <= deck.End + 0.01f; x += 2)
        AddBox(bridge, Around(x, 0.03f), {top, top + 1}, {back - 0.1f, back - 0.04f}, Iron);
    AddBox(bridge, along, {top + 0.94f, top + 1}, {back - 0.12f, back - 0.02f}, Iron);

    // A deck of 24 m has lamps at 6 and 18 m. With GalataGallery they are street lamps, less those
    // that HidesBox reports; otherwise a pole of 4.2 m carries a lantern or a plain glowing box.
    for (float x = deck.Start + 6; x < deck.End - 2; x += 12)
    {
        const Vec3 foot{x, top, back + 0.12f};
        if (site.Look.Routes->GalataGallery)
        {
            if (!StreetLights::HidesBox(site, foot))
                StreetLights::AddLamp(bridge, foot);
            continue;
        }
        AddBox(bridge, Around(x, 0.08f), {top, top + 4.2f}, {back + 0.05f, back + 0.2f}, GirderDark);
        if (site.Look.BogazRules)
            StreetLights::AddLantern(bridge, foot + Vec3{0, 4.2f, 0});
        else
            AddBox(bridge, Around(x, 0.25f), {top + 4.2f, top + 4.6f}, {back - 0.1f, back + 0.35f}, LampGlow);
    }

    // True when 1.2 m to either side of x touches an obstacle on the course. One from 20 to 22 m
    // keeps pillars out between 18.8 and 23.2 m; such a pillar is left out, not moved.
    const auto isAtObstacle = [&](float x)
    {
        constexpr float Room = 1.2f;
        return std::ranges::any_of(site.Profile.Obstacles(),
                                   [=](const Core::ObstacleSpan& o) { return x + Room > o.Start && x - Room < o.End; });
    };
    // Sunk by 0.3 m so that pillars still meet ground that falls a little.
    const float ground = site.Profile.HeightAt(deck.Start + 1) - 0.3f;
    for (float x = deck.Start + 4; x < deck.End - 1; x += 8)
        if (!isAtObstacle(x))
            AddBox(bridge, Around(x, 0.2f), {ground, under}, {back - 0.4f, back}, GirderDark);
    site.Spawn("Route_Bridge_" + std::to_string(index), bridge, site.Paintwork());
    return true;
}

// ---- Passages

namespace
{
struct Passage
{
    // The record holds a reference, so the ledge must outlive it. Stone and Shops are kept apart
    // because each is spawned with its own material: the list a box goes into decides its surface.
    const Core::LedgeSpan& Deck;
    float WallZ; // of the shops below
    Color32 Side;
    Color32 Top;
    Color32 Dark;
    MeshLists Stone;
    MeshLists Shops;
};

Color32 OneOf(const std::array<Color32, 4>& tones, float chance)
{
    // The remainder brings a chance of exactly 1 back to the first tone instead of past the end.
    return tones[static_cast<std::size_t>(chance * 4) % 4];
}

// The window starts at x, and the shop's one pier stands to its left. Frame, glass and bars each
// lie 2 cm further forward than the one before, so their fronts share no plane. The glass needs
// more than 1.75 m between floor and deck to have any height.
void AddShop(Passage& p, float x, float backZ)
{
    const float top = p.Deck.TopY, floor = p.Deck.OtherY, z = p.WallZ;
    const Extent window{x, x + 2.4f}, frame{x - 0.1f, x + 2.5f}, bars{z - 0.12f, z - 0.1f};
    AddBox(p.Stone, {x - 0.47f, x - 0.13f}, {top - 0.77f, top - 0.55f}, {z - 0.2f, backZ + 0.3f}, p.Side);
    AddBox(p.Stone, {x - 0.43f, x - 0.17f}, {top - 0.97f, top - 0.77f}, {z - 0.1f, z}, p.Dark, p.Side);
    AddBox(p.Stone, {x - 0.45f, x - 0.15f}, {floor, top - 0.55f}, {z - 0.1f, z}, p.Side);
    AddBox(p.Shops, frame, {floor + 0.15f, top - 1.1f}, {z - 0.08f, z}, ShopFrame);
    AddBox(p.Shops, window, {floor + 0.55f, top - 1.2f}, {z - 0.1f, z - 0.02f}, ShopGlow);
    AddBox(p.Shops, window, {top - 1.6f, top - 1.55f}, bars, ShopFrame);
    for (const float bar : {x + 0.8f, x + 1.6f})
        AddBox(p.Shops, Around(bar, 0.03f), {floor + 0.55f, top - 1.2f}, bars, ShopFrame);
    AddBox(p.Shops, frame, {top - 1.05f, top - 0.77f}, {z - 0.1f, z}, OneOf(SignTones, Hash(x, 2)));
    if (Hash(x, 4) < 0.5f)
        StreetLights::AddAwning(p.Shops, window, top - 1.11f, z - 0.02f, OneOf(AwnTones, Hash(x, 6)));
}

// A table with two stools, below a lamp or beside ivy.
void AddTable(Passage& p, float x, bool hasLamp)
{
    const float top = p.Deck.TopY, floor = p.Deck.OtherY, z = p.WallZ;
    // Without a lamp, two boxes of ivy hang beside the table, the second reaching 0.15 m lower.
    if (hasLamp)
    {
        AddBox(p.Shops, Around(x, 0.015f), {top - 1.1f, top - 0.55f}, {z - 1.1f, z - 1.07f}, Iron);
        AddBox(p.Shops, Around(x, 0.12f), {top - 1.35f, top - 1.1f}, {z - 1.2f, z - 0.97f}, LampGlow);
    }
    else
        for (const float i : {0.0f, 1.0f})
            AddBox(p.Shops, {x - 0.6f + 1.1f * i, x - 0.1f + 1.1f * i}, {top - 0.9f - 0.15f * i, top - 0.6f},
                   {z - 0.2f, z - 0.02f}, Ivy);
    AddBox(p.Shops, Around(x, 0.3f), {floor + 0.68f, floor + 0.73f}, {z - 0.75f, z - 0.2f},
           hasLamp ? TableCloth : TeaTable, TableCloth);
    AddBox(p.Shops, Around(x, 0.04f), {floor, floor + 0.68f}, {z - 0.5f, z - 0.44f}, Iron);
    for (const float stool : {x - 0.5f, x + 0.5f})
        AddBox(p.Shops, Around(stool, 0.16f), {floor, floor + 0.45f}, {z - 0.62f, z - 0.3f}, ShopFrame);
}
}

bool BuildPassage(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    const float top = deck.TopY, back = site.HalfWidth, front = site.DeckFrontZ();
    const float walkBack = 0.7f * back, start = deck.Start, end = deck.End;
    // Passages with an even index get a glass canopy and lamps over the tables, the others bare
    // iron bars and ivy.
    const bool hasCanopy = index % 2 == 0;
    const Extent along{start, end};
    Passage p{deck,
              0.75f * back,
              Lighten(site.Surface.Stone, 0.3f),
              Lighten(site.Surface.Stone, 0.15f),
              Mix(site.Surface.StoneDark, Iron, 0.3f),
              {},
              {}};
    AddBox(p.Stone, along, {top - 0.1f, top}, {front - 0.2f, walkBack}, p.Side, p.Top);
    // Where TramsFrom falls before the end of the deck, the slab is widened to the front from
    // there on.
    if (const float trams = Lanes::TramsFrom(deck, site.Profile); trams < end)
        AddBox(p.Stone, {trams, end}, {top - 0.1f, top}, {Lanes::TramDeckFrontZ, front}, p.Side, p.Top);
    AddBox(p.Stone, along, {top - 0.55f, top}, {walkBack, back + 0.3f}, p.Side, p.Top);
    AddBox(p.Stone, along, {top - 0.63f, top - 0.55f}, {walkBack - 0.08f, walkBack + 0.25f}, CorniceShade);
    for (float x = start + 0.15f; x < end - 0.1f; x += 0.3f)
        AddBox(p.Stone, {x, x + 0.13f}, {top - 0.75f, top - 0.63f}, {walkBack - 0.06f, walkBack + 0.1f}, p.Dark);
    AddBox(p.Stone, {start + 0.5f, end}, {deck.OtherY - 0.2f, top - 0.55f}, {p.WallZ, back + 0.3f}, PassageWall);
    for (const float z : {-0.45f, 0.45f})
        AddBox(p.Shops, along, {top, top + 0.03f}, Around(Lanes::TramZ + z, 0.04f), Rail);

    // A shop is added only if its window ends more than 0.5 m before the deck does: 20 m give
    // three, at 4, 8.5 and 13 m.
    for (float x = start + 4; x + 2.4f < end - 0.5f; x += 4.5f)
        AddShop(p, x, walkBack);
    for (float x = start + 1.5f; x < end - 0.8f; x += 1.5f)
        AddBox(p.Shops, Around(x, 0.05f), {top - 0.67f, top - 0.55f}, {front + 0.1f, p.WallZ}, Iron);
    if (hasCanopy)
        AddBox(p.Shops, {start + 0.5f, end - 0.5f}, {top - 0.59f, top - 0.57f}, {front + 0.15f, p.WallZ - 0.05f},
               GlassPaleC);
    for (float x = start + 2.2f; x < end - 1; x += 3)
        AddTable(p, x, hasCanopy);
    site.Spawn("Route_Pasaj_" + std::to_string(index), p.Stone, site.Masonry());
    site.Spawn("Route_PasajShop_" + std::to_string(index), p.Shops, site.Paintwork());
    return true;
}
}
