#include "Core/Track/TrackProfile.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Routes/CoastDecks.h"
#include "Track/Routes/RouteLook.h"

namespace Tornik::Track::CoastDecks
{
using CoursePalette::Iron;
using CoursePalette::PileDark;
using CoursePalette::PileWet;
using TrackMesh::AddBox;

namespace
{
struct Pier
{
    const RouteSite& Site;
    const Core::LedgeSpan& Deck;
    MeshLists Mesh;
    float Top = Deck.TopY;
    float Front = Site.DeckFrontZ();
    float Back = Site.HalfWidth + 0.3f;
    float LegFront = Lanes::DeepLaneBackZ;

    void Box(Extent x, Extent y, Extent z, Color32 side, Color32 top) { AddBox(Mesh, x, y, z, side, top); }
    void Box(Extent x, Extent y, Extent z, Color32 all) { AddBox(Mesh, x, y, z, all); }
    [[nodiscard]] float GroundAt(float x) const { return Site.Profile.HeightAt(x); }
    [[nodiscard]] bool Floors(Extent x) const { return Deck.HasFloor(x.From + 0.02f) && Deck.HasFloor(x.To - 0.02f); }
    // Whoever comes to a hole sees its edge.
    [[nodiscard]] bool IsAtEdge(Extent x) const { return !Deck.HasFloor(x.From - 0.2f) || !Deck.HasFloor(x.To + 0.2f); }
};

// ---- Timber

// Those below a hole are broken off.
void AddStoneLeg(Pier& p, float x, float under)
{
    const TrackSurface& s = p.Site.Surface;
    const Color32 leg = Mix(s.Stone, s.Soil, 0.3f), joint = Darken(s.StoneDark, 0.15f), sand = Lighten(s.Soil, 0.15f);
    const float ground = p.GroundAt(x) - 0.2f, half = 0.3f + 0.06f * Hash(1.3f * x), back = p.Back - 0.05f;
    const bool isWhole = p.Deck.HasFloor(x);
    if (!isWhole)
        under = Lerp(ground, under, 0.2f + 0.3f * Hash(2.7f * x));
    p.Box(Around(x, half), {ground, under - 0.1f}, {p.LegFront, back}, leg);
    for (float y = ground + 0.3f; y < under - 0.2f; y += 0.36f)
        p.Box(Around(x, half + 0.01f), Around(y, 0.025f), {p.LegFront - 0.01f, back}, joint);
    if (isWhole)
        p.Box(Around(x, half + 0.06f), {under - 0.16f, under}, {p.LegFront - 0.06f, back + 0.04f},
              Mix(sand, joint, 0.3f), sand);
    for (int i = 0; i < 3; ++i)
    {
        const auto n = static_cast<float>(i);
        const float z = std::max(Lerp(p.LegFront, back, 0.3f + 0.2f * n), p.LegFront + 0.3f);
        TrackMesh::RockLump(p.Mesh, {x + (half + 0.15f) * (n - 1), ground + 0.05f, z},
                            {0.32f + 0.15f * Hash(n + x), 0.2f, 0.3f}, 2.1f * x + n,
                            {leg, Mix(leg, joint, 0.4f), joint});
    }
}

// Those below a hole are broken off.
void AddPiles(Pier& p, float x, float under, Color32 light)
{
    const float ground = p.GroundAt(x), wet = ground + 0.45f;
    if (!p.Deck.HasFloor(x))
        under = Lerp(wet, under, 0.2f + 0.5f * Hash(2.7f * x));
    for (const float z : {p.LegFront, p.Back - 0.34f})
    {
        p.Box(Around(x, 0.11f), {ground - 0.5f, wet}, {z, z + 0.22f}, PileWet);
        p.Box(Around(x, 0.11f), {wet, under}, {z, z + 0.22f}, PileDark, light);
    }
}

void AddTimber(Pier& p)
{
    const Color32 floor = ToColor32(p.Site.Colors.DeckTop), side = ToColor32(p.Site.Colors.DeckSide);
    const Color32 dark = ToColor32(Darken(p.Site.Colors.DeckSide, 0.3f));
    const float start = p.Deck.Start, end = p.Deck.End, under = p.Top - 0.16f, beam = under - 0.22f;
    for (float x = start; x < end - 0.01f; x += 0.5f)
        if (const Extent plank{x, std::min(x + 0.44f, end)}; p.Floors(plank))
        {
            const bool isEdge = p.IsAtEdge(plank);
            p.Box(plank, {under, p.Top}, {p.Front, p.Back}, isEdge ? dark : Mix(side, floor, 0.6f),
                  isEdge ? MixExactly(floor, dark, 0.35f) : floor);
        }
    for (const Extent& planks : FloorsOf(p.Deck)) // whose beams end a little beyond them
        for (const Extent z : {Extent{p.Front - 0.02f, p.Front + 0.22f}, {p.Back - 0.22f, p.Back + 0.02f}})
            p.Box(planks.Wider(0.3f), {beam, under}, z, PileDark, side);
    int bent = 0;
    for (float x = start + 0.6f; x < end; x += 2.8f, ++bent)
    {
        if (!p.Site.Look.Routes->StonePier)
            AddPiles(p, x, under, side);
        else if (bent % 2 == 0)
            AddStoneLeg(p, x, beam);
        if (p.Deck.HasFloor(x))
            p.Box(Around(x, 0.12f), {beam - 0.16f, beam}, {p.Front, p.Back}, PileDark);
    }
    for (float x = start + 4; x < end - 2; x += 9.5f)
        if (p.Deck.HasFloor(x))
        {
            p.Box(Around(x, 0.16f), {p.Top, p.Top + 0.62f}, {p.Back - 0.5f, p.Back - 0.18f}, PileDark, side);
            p.Box(Around(x, 0.2f), {p.Top + 0.62f, p.Top + 0.7f}, {p.Back - 0.54f, p.Back - 0.14f}, side, floor);
        }
}

// Wet pebbles on the ground below.
void AddShoreBed(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    const Color32 bed = Mix(site.Surface.Soil, {84, 90, 72, 255}, 0.5f), dark = Mix(bed, {40, 44, 38, 255}, 0.35f);
    const Color32 pebble = Mix(site.Surface.Stone, {104, 112, 92, 255}, 0.5f), light = Lighten(pebble, 0.16f);
    const float half = site.HalfWidth;
    const auto number = static_cast<float>(index);
    MeshLists shore;
    for (float x = deck.Start; x < deck.End - 0.05f; x += 0.7f)
    {
        const float end = std::min(x + 0.7f, deck.End);
        const float y = std::min(site.Profile.HeightAt(x), site.Profile.HeightAt(end));
        AddBox(shore, {x, end}, {y - 0.05f, y + 0.012f}, {-half, half}, bed,
               site.Worn(Hash(0.91f * x + number) < 0.5f ? bed : dark));
        for (int i = 0; i < 3; ++i)
        {
            const auto n = static_cast<float>(i);
            const float chance = Hash(1.37f * x + 4.1f * n + number);
            if (chance > 0.62f)
                continue;
            const Vec2 at{x + 0.7f * Hash(2.9f * x + n), half * (1.8f * Hash(2.11f * x + 7.3f * n) - 0.9f)};
            AddBox(shore, Around(at.X, 0.18f + 0.35f * Hash(3.7f * x + n)), {y + 0.005f, y + 0.02f + 0.02f * chance},
                   Around(at.Y, 0.15f + 0.25f * Hash(5.9f * x + n)), dark, chance < 0.3f ? light : pebble);
        }
    }
    site.Spawn("Route_PierShore_" + std::to_string(index), shore, site.StairFace ? site.StairFace : site.Surface.Rock);
}

// ---- Stone

struct WalkTones
{
    Color32 Walk;
    Color32 Pale;
    Color32 Joint;

    explicit WalkTones(const TrackSurface& s)
        : Walk(Mix(s.Stone, s.Soil, 0.45f)), Pale(Lighten(s.Soil, 0.12f)), Joint(Darken(s.StoneDark, 0.2f))
    {
    }
};

// Two rows of slabs as long as the mason had them.
void AddSlabs(Pier& p, const WalkTones& tones, Extent floor, float thick)
{
    const Color32 joint = Darken(tones.Joint, 0.2f), middle = Mix(tones.Walk, tones.Pale, 0.5f);
    const float front = p.Front + 0.18f, split = Lerp(front, p.Back, 0.46f);
    const Extent rows[] = {{front, split}, {split + 0.04f, p.Back}};
    for (int row = 0; row < 2; ++row)
    {
        const Extent z = rows[row];
        const auto r = static_cast<float>(row);
        float next = 0;
        for (float x = floor.From - 0.55f * r; x < floor.To - 0.01f; x = next)
        {
            next = x + 0.9f + 0.7f * Hash(4.1f * r + 1.37f * x);
            const Extent slab{std::max(x, floor.From), std::min(next - 0.05f, floor.To)};
            if (slab.To - slab.From < 0.1f)
                continue;
            const float chance = Hash(2.3f * r + 0.83f * slab.From);
            const Color32 tone = p.IsAtEdge(slab) ? Mix(tones.Walk, tones.Joint, 0.35f)
                                 : chance < 0.34f ? tones.Walk
                                 : chance < 0.67f ? tones.Pale
                                                  : middle;
            p.Box({slab.From - 0.03f, std::min(slab.To + 0.05f, floor.To)}, {p.Top - thick, p.Top - 0.03f},
                  z.Wider(0.03f), joint);
            p.Box(slab, {p.Top - thick + 0.02f, p.Top}, z, tones.Joint, p.Site.Worn(tone));
        }
    }
}

void AddArch(Pier& p, const WalkTones& tones, Extent x, float ground, float crown)
{
    constexpr int Pieces = 6;
    const float spring = std::min(crown - ground - 0.3f, 0.9f);
    if (spring <= 0.2f)
        return;
    const auto at = [&](int i) { return Lerp(x.From, x.To, static_cast<float>(i) / Pieces); };
    const auto under = [&](int i) { return crown - spring * (1 - std::sin(Pi * static_cast<float>(i) / Pieces)); };
    for (int i = 0; i < Pieces; ++i)
        p.Box({at(i), at(i + 1)}, {std::min(under(i), under(i + 1)) + 0.02f, crown + 0.02f},
              {p.LegFront + 0.05f, p.Back - 0.05f}, Mix(tones.Walk, tones.Joint, 0.15f), tones.Walk);
}

void AddWalk(Pier& p)
{
    constexpr float Thick = 0.28f, Spacing = 5.6f;
    const WalkTones tones(p.Site.Surface);
    const bool isBlocks = p.Site.Look.Course->StrataBlocks;
    const Color32 kerb = Lighten(p.Site.Surface.Soil, 0.3f), kerbSide = Mix(kerb, tones.Joint, 0.3f);
    const float start = p.Deck.Start, end = p.Deck.End, top = p.Top, under = top - Thick, crown = under - 0.34f;
    for (float x = start; x < end - 0.01f; x += 0.75f)
    {
        const Extent tile{x, std::min(x + 0.7f, end)};
        if (!p.Floors(tile))
            continue;
        if (!isBlocks)
            p.Box(tile, {under, top}, {p.Front + 0.18f, p.Back}, tones.Joint,
                  p.Site.Worn(p.IsAtEdge(tile)                ? Mix(tones.Walk, tones.Joint, 0.35f)
                              : Hash(0.83f * x + 0.4f) < 0.5f ? tones.Walk
                                                              : tones.Pale));
        p.Box(tile, {top - 0.34f, top + 0.005f}, {p.Front, p.Front + 0.18f}, kerbSide, kerb);
    }
    for (const Extent& floor : FloorsOf(p.Deck))
    {
        if (isBlocks)
            AddSlabs(p, tones, floor, Thick);
        p.Box(floor.Wider(0.3f), {crown, under}, {p.Back - 0.3f, p.Back + 0.02f}, Mix(tones.Walk, tones.Joint, 0.3f),
              tones.Walk);
        p.Box(floor.Wider(-0.3f), {top + 0.92f, top + 1}, {p.Back - 0.14f, p.Back - 0.04f}, Iron);
    }
    for (float x = start + 0.6f; x < end; x += Spacing)
    {
        const float ground = p.GroundAt(x) - 0.2f, next = x + Spacing;
        const float high = p.Deck.HasFloor(x) ? crown : Lerp(ground, crown, 0.2f + 0.3f * Hash(2.7f * x)); // fallen
        p.Box(Around(x, 0.36f), {ground, high}, {p.LegFront, p.Back}, tones.Walk);
        for (float y = ground + 0.35f; y < high - 0.2f; y += 0.38f)
            p.Box(Around(x, 0.37f), Around(y, 0.025f), {p.LegFront - 0.01f, p.Back}, tones.Joint);
        if (next < end && p.Floors({x, next}) && p.Deck.HasFloor((x + next) / 2))
            AddArch(p, tones, {x + 0.36f, next - 0.36f}, std::max(ground, p.GroundAt((x + next) / 2) - 0.2f), crown);
    }
    for (float x = start + 0.4f; x < end - 0.2f; x += 1.6f)
        if (p.Deck.HasFloor(x))
            p.Box(Around(x, 0.03f), {top, top + 0.95f}, {p.Back - 0.12f, p.Back - 0.06f}, Iron);
}
}

bool BuildPier(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    Pier pier{site, deck, {}};
    const std::string name = "Route_Pier_" + std::to_string(index);
    if (site.Look.Routes->PierWalk)
    {
        AddWalk(pier);
        site.Spawn(name, pier.Mesh,
                   site.Look.Course->StrataBlocks && site.StairFace ? site.StairFace : site.Surface.Rock);
        return true;
    }
    AddTimber(pier);
    site.Spawn(name, pier.Mesh, site.Timber());
    if (site.Look.Routes->PierShore)
        AddShoreBed(site, index, deck);
    return true;
}
}
