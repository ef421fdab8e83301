#include "Track/Routes/Quays.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/Water/WaterLook.h"

namespace Tornik::Track::Quays
{
using CoursePalette::Iron;
using TrackMesh::AddBox;

namespace
{
constexpr float Slab = 0.36f;

// ---- Paved quays, with a railing

void AddRailing(MeshLists& to, const Core::LedgeSpan& deck, float back)
{
    const float top = deck.TopY;
    for (float x = deck.Start + 1; x <= deck.End - 0.5f; x += 2)
        AddBox(to, Around(x, 0.03f), {top, top + 0.95f}, {back - 0.1f, back - 0.04f}, Iron);
    AddBox(to, {deck.Start, deck.End}, {top + 0.9f, top + 0.95f}, {back - 0.12f, back - 0.02f}, Iron);
}

void AddMoorings(MeshLists& to, const Core::LedgeSpan& deck, float back)
{
    const float top = deck.TopY, z = back - 0.35f;
    for (float x = deck.Start + 6; x < deck.End - 2; x += 14)
    {
        if (deck.Kind == Core::DeckKind::Wharf)
        {
            AddBox(to, Around(x, 0.25f), {top, top + 0.6f}, Around(z, 0.25f), Iron);
            continue;
        }
        AddBox(to, Around(x, 0.24f), {top, top + 0.08f}, Around(z, 0.24f), Iron);
        AddBox(to, Around(x, 0.17f), {top + 0.08f, top + 0.46f}, Around(z, 0.17f), Iron);
        AddBox(to, Around(x, 0.28f), {top + 0.46f, top + 0.58f}, Around(z, 0.28f), Iron);
    }
}

MeshLists PavedQuay(const RouteSite& site, const Core::LedgeSpan& deck)
{
    const float top = deck.TopY, back = site.HalfWidth, front = site.DeckFrontZ();
    const bool isQuay = deck.Kind == Core::DeckKind::Quay;
    const bool hasWalk = isQuay && site.Look.BogazRules;
    const float thick = isQuay && !site.Look.IstanbulCity ? 0.6f : Slab;
    const float behind = Lanes::DeepLaneBackZ;
    const float slabZ = hasWalk ? behind : front;
    const Color32 floor = Lighten(site.Surface.Stone, 0.25f), side = site.Surface.StoneDark;
    const Extent along{deck.Start, deck.End};
    MeshLists quay;
    if (hasWalk) // over the lanes there is only a thin one
        AddBox(quay, along, {top - 0.1f, top}, {front, behind}, side, floor);
    AddBox(quay, along, {top - thick, top}, {slabZ, back + 0.3f}, side, floor);
    AddBox(quay, along, {top - thick - 0.1f, top - thick}, {slabZ - 0.1f, slabZ + 0.3f}, side);
    AddRailing(quay, deck, back);
    AddMoorings(quay, deck, back);
    constexpr float Deep = 2.8f; // into the water
    const float pierZ = std::max(0.7f * back, 2.3f);
    for (float x = deck.Start + 4; x < deck.End - 3; x += 10)
        AddBox(quay, Around(x, 0.4f), {deck.OtherY - Deep, top - thick}, {pierZ, back + 0.3f}, side);
    return quay;
}

// ---- Wharfs of cut stone

MeshLists StoneWharf(const RouteSite& site, const Core::LedgeSpan& deck)
{
    const TrackSurface& s = site.Surface;
    const float top = deck.TopY, start = deck.Start, end = deck.End, water = deck.OtherY;
    const float back = site.HalfWidth, front = site.DeckFrontZ(), under = top - Slab;
    const Color32 kerb = Lighten(s.Soil, 0.28f), pale = Lighten(s.Soil, 0.1f), stone = Mix(s.Soil, s.Stone, 0.35f);
    const Color32 dark = Darken(s.StoneDark, 0.2f), kerbFace = Mix(kerb, dark, 0.3f), bollard = Mix(stone, dark, 0.2f);
    MeshLists wharf;
    for (float x = start; x < end - 0.05f; x += 0.9f)
    {
        const float to = std::min(x + 0.86f, end);
        AddBox(wharf, {x, to}, {under, top}, {front + 0.2f, back + 0.3f}, dark,
               site.Worn(Hash(0.71f * x + 0.3f) < 0.5f ? stone : pale));
        AddBox(wharf, {to, std::min(x + 0.9f, end)}, {under, top - 0.012f}, {front + 0.2f, back + 0.3f}, dark);
        AddBox(wharf, {x, to}, {top - 0.4f, top + 0.004f}, {front, front + 0.2f}, kerbFace, kerb);
    }
    AddBox(wharf, {start, end}, {top - 0.012f, top + 0.002f}, Around(0.05f * back, 0.02f), dark);

    const bool isClear = site.Look.Routes->RockWharfClear;
    const float z0 = isClear ? back + 0.25f : Lanes::DeepLaneBackZ;
    const float z1 = back + (isClear ? 1.05f : 0.3f);
    for (float x = start + 4; x < end - 3; x += 10)
    {
        AddBox(wharf, Around(x, 0.45f), {water - 1.5f, under}, {z0, z1}, stone);
        AddBox(wharf, Around(x, 0.47f), {water - 1.5f, water + 0.35f}, {z0 - 0.02f, z1}, dark);
        AddBox(wharf, Around(x, 0.6f), {under - 0.18f, under}, {z0 - 0.06f, z1}, Mix(kerb, dark, 0.25f), kerb);
        for (float y = water + 0.6f; y < top - 0.66f; y += 0.4f)
            AddBox(wharf, Around(x, 0.46f), Around(y, 0.02f), {z0 - 0.01f, z1}, dark);
    }
    for (float x = start + 5; x < end - 2; x += 9)
    {
        AddBox(wharf, Around(x, 0.2f), {top, top + 0.55f}, {back - 0.55f, back - 0.15f}, bollard, kerb);
        AddBox(wharf, Around(x, 0.24f), {top + 0.5f, top + 0.6f}, {back - 0.59f, back - 0.11f}, kerb);
        AddBox(wharf, {x + 0.6f, x + 0.85f}, {top, top + 0.05f}, {back - 0.3f, back - 0.12f}, Iron);
    }
    return wharf;
}

// ---- Wharfs of rough rock

MeshLists RockWharf(const RouteSite& site, const Core::LedgeSpan& deck)
{
    const TrackSurface& s = site.Surface;
    const float top = deck.TopY, start = deck.Start, end = deck.End, water = deck.OtherY;
    const float back = site.HalfWidth, front = site.DeckFrontZ();
    const Color32 dark = Darken(s.StoneDark, 0.25f), light = Mix(s.Stone, s.Soil, 0.4f);
    const Color32 side = Mix(s.Stone, s.SoilDeep, 0.25f);
    MeshLists wharf;
    for (float x = start; x < end - 0.05f; x += 1.3f)
    {
        const float chance = Hash(0.91f * x + 0.2f);
        AddBox(wharf, {x, std::min(x + 1.2f + 0.2f * Hash(1.7f * x), end)}, {top - Slab, top - 0.02f * chance},
               {front + 0.1f, back + 0.3f}, dark, site.Worn(chance < 0.5f ? side : light));
    }
    for (float x = start + 0.4f; x < end - 0.3f; x += 1.1f)
        TrackMesh::RockLump(wharf, {x + 0.3f * Hash(2.3f * x), top - 0.22f, front + 0.15f},
                            {0.45f + 0.2f * Hash(x), 0.24f, 0.3f}, 3.1f * x, {light, side, dark});

    const bool isClear = site.Look.Routes->RockWharfClear;
    const auto isAtBoat = [&](float x)
    {
        return std::ranges::any_of(site.Profile.Ferries(),
                                   [x](const Core::FerrySpan& boat) { return boat.Start - 3 < x && x < boat.End + 3; });
    };
    const float height = top - Slab - water + 0.4f;
    const Color32 pile = isClear ? light : side;
    for (float x = start + 3; x < end - 2; x += 7)
    {
        if (isClear && isAtBoat(x))
            continue;
        for (int i = 0; i < 3; ++i)
        {
            const auto n = static_cast<float>(i);
            TrackMesh::RockLump(wharf,
                                {x + 0.5f * (n - 1), water - 0.4f + height * n / 3,
                                 isClear ? back + 0.55f : std::max(0.7f * back, 2.7f)},
                                {0.6f, (isClear ? 0 : 0.1f) + height / 5, 0.55f}, x + 1.3f * n,
                                {pile, Mix(pile, dark, isClear ? 0.25f : 0.4f), dark});
        }
    }
    return wharf;
}

// ---- The wall of a harbour, below the course's edge

struct WallTones
{
    Color32 Block;
    Color32 Dark;
    Color32 Wet;
    Color32 Moss;

    explicit WallTones(const RouteSite& site)
        : Block(MixExactly(site.Surface.StoneDark, site.Surface.Stone, 0.4f)),
          Dark(Darken(site.Surface.StoneDark, 0.25f)),
          Wet(MixExactly(site.Surface.StoneDark, ToColor32(site.Colors.Water), 0.3f)), Moss{78, 96, 72, 255}
    {
    }
    // Cut stone: weed up to a wavy line, and blocks of several ages above.
    [[nodiscard]] Color32 OfStone(const RouteSite& site, float x, int row, float top, float water) const
    {
        if (top < water + 0.12f)
            return Wet;
        if (top < water + 0.35f + 0.4f * Noise(0.35f * x, 1.7f))
            return Moss;
        const float chance = Hash(1.31f * x + 7.7f * static_cast<float>(row));
        return chance < 0.33f ? Mix(Block, site.Surface.Soil, 0.45f) : chance < 0.7f ? Block : Mix(Block, Dark, 0.35f);
    }
    [[nodiscard]] Color32 OfRubble(int column, int row, float top, float water) const
    {
        if (top < water + 0.12f)
            return Wet;
        const int pattern = column + row;
        if (top < water + 0.6f && pattern % 2 == 0)
            return Moss;
        return pattern % 3 == 0 ? Dark : Block;
    }
};

// Along the front of a basin, where its water runs out over the course's edge.
void AddFoam(MeshLists& to, const RouteSite& site, Extent x, Extent y)
{
    constexpr float Above = 0.015f;
    const Color32 foam = ToColor32(site.Colors.WaterFoam);
    const float edge = BasinFrontZ(site.HalfWidth), top = y.To + Above;
    const auto inner = [&](float at) { return Vec3{at, top, edge + 0.08f + 0.3f * Noise(0.7f * at, 2.3f)}; };
    const Vec3 from{x.From, top, edge}, until{x.To, top, edge};
    TrackMesh::Face(to, {x.From, y.From, -site.HalfWidth}, from, until, {x.To, y.From, -site.HalfWidth}, foam);
    TrackMesh::Face(to, from, inner(x.From), inner(x.To), until, foam);
}

void AddHarbourColumn(MeshLists& to, const RouteSite& site, const WallTones& tones, int number, Extent x,
                      const Core::LedgeSpan& deck)
{
    constexpr float Row = 0.36f, Pitch = 0.7f, Joint = 0.04f;
    const float h0 = site.Profile.HeightAt(x.From), h1 = site.Profile.HeightAt(x.To), low = std::min(h0, h1);
    const float basin = deck.OtherY + BasinDepth(site.Look), bottom = deck.OtherY - 1.4f, top = low - 0.06f;
    const float water =
        site.Look.Waters->ShoreBreak ? deck.OtherY - CourseLayout::SeaBelowHarbour : basin; // before the wall
    const Extent z{-site.HalfWidth - 0.19f, -site.HalfWidth - 0.1f};
    if (low > deck.TopY - 0.45f)
        return;
    float built = bottom;
    for (int row = 0; bottom + Row * static_cast<float>(row) < top; ++row)
    {
        const float y = bottom + Row * static_cast<float>(row), until = std::min(y + 0.33f, top);
        if (until - y < 0.08f)
            break;
        const float shift = row % 2 == 0 ? 0 : Pitch / 2;
        const Color32 tone = site.Look.Routes->WharfStone ? tones.OfStone(site, x.From + shift, row, until, water)
                                                          : tones.OfRubble(number, row, until, water);
        for (float at = x.From - Pitch + shift; at < x.To; at += Pitch)
        {
            const Extent block{std::max(at, x.From), std::min(at + Pitch - Joint, x.To)};
            if (block.To - block.From > 0.1f)
                AddBox(to, block, {y, until}, z, Mix(tone, tones.Dark, 0.3f), tone);
        }
        built = until;
    }
    if (const float g0 = h0 - 0.06f, g1 = h1 - 0.06f; std::max(g0, g1) > built + 0.02f)
    {
        TrackMesh::Face(to, {x.From, built, z.From}, {x.From, g0, z.From}, {x.To, g1, z.From}, {x.To, built, z.From},
                        tones.Block);
        TrackMesh::Face(to, {x.To, built, z.To}, {x.To, g1, z.To}, {x.From, g0, z.To}, {x.From, built, z.To},
                        tones.Block);
        TrackMesh::Face(to, {x.From, g0, z.From}, {x.From, g0, z.To}, {x.To, g1, z.To}, {x.To, g1, z.From},
                        tones.Block);
    }
    if (low < basin + 0.1f)
        AddFoam(to, site, x, {deck.OtherY, basin});
}

void AddHarbourWall(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    const WallTones tones(site);
    MeshLists wall;
    int number = 0;
    for (float x = deck.Start; x < deck.End - 0.05f; ++x, ++number)
        AddHarbourColumn(wall, site, tones, number, {x, std::min(x + 1, deck.End)}, deck);
    if (!wall.IsEmpty())
        site.Spawn("Route_HarborFace_" + std::to_string(index), wall, site.Masonry());
}
}

float BasinDepth(const BiomeProfile& look)
{
    return look.Course->HarborShallow ? 0.1f : 0.32f;
}

float LowerQuay(const Core::TrackProfile& track, float x)
{
    if (track.HasGround(x))
        return track.HeightAt(x);
    float start = x;
    while (start > 0 && !track.HasGround(start))
        start -= Core::TrackProfile::SampleStep;
    return std::min(track.HeightAt(std::max(start, 0.0f)), track.HeightAt(std::min(track.GapEndAt(x), track.Length())));
}

bool BuildQuay(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    site.Spawn("Route_Quay_" + std::to_string(index), PavedQuay(site, deck), site.Masonry());
    return true;
}

bool BuildWharf(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    const float rocksFrom = site.Look.Ground->CalataSpan.Y * site.Profile.Length();
    const MeshLists wharf = !site.Look.Routes->WharfStone                  ? PavedQuay(site, deck)
                            : rocksFrom > 0 && deck.Start > rocksFrom + 10 ? RockWharf(site, deck)
                                                                           : StoneWharf(site, deck);
    site.Spawn("Route_Quay_" + std::to_string(index), wharf, site.Masonry());
    AddHarbourWall(site, index, deck);
    return true;
}
}
