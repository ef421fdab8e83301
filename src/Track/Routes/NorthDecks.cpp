/*
 * Dresses decks in snow and ice: tunnel, shore, bridge, brow and plateau. Tunnel and shore fall
 * back on plain boxes where a world has no models for them, while the bridge returns false and
 * builds nothing. With models, a SnowMass makes the body of all but the tunnel, whose hill is the
 * ground itself with mounds placed on it. What belongs to only part of a deck, such as lanterns or
 * the arch, gets its extent from Between, which tests the height of the ground.
 */
#include "Track/Routes/NorthDecks.h"

#include "Core/Track/TrackProfile.h"
#include "Track/Course/BoxSight.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Routes/LedgeShelf.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Routes/SnowMass.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track::NorthDecks
{
using Core::LedgeSpan;
using CoursePalette::SnowBank;
using CoursePalette::SnowShade;
using TrackMesh::AddBox;

namespace
{
constexpr float MassBackZ = 2.6f; // nothing taller than a step may stand nearer than that

// From the first to the last place within the deck that `holds`; the whole deck without any.
template <typename Holds>
Extent Between(const LedgeSpan& deck, Holds&& holds)
{
    // Places are tested every 0.5 from either end, so anything narrower can be missed. Finding
    // nothing looks the same as finding the whole deck; a caller that cares has to test the result
    // again, as BuildBridge does. A single place can also come back as an extent of no length.
    constexpr float Step = 0.5f;
    Extent found{deck.Start, deck.End};
    for (float x = deck.Start; x < deck.End; x += Step)
        if (holds(x))
        {
            found.From = x;
            break;
        }
    for (float x = deck.End; x > deck.Start; x -= Step)
        if (holds(x))
        {
            found.To = x;
            break;
        }
    return found;
}

// ---- In a world without models for them: plain banks of snow

void BuildSnowMouths(const RouteSite& site, int index, const LedgeSpan& tunnel)
{
    const float roof = tunnel.TopY + tunnel.Ceiling, front = -0.35f * site.HalfWidth - 0.4f;
    const Color32 ice = ToColor32(site.Colors.IceAlt);
    // The ground has to be 0.3 above the roof. The mouths are the first and last such places, or
    // the ends of the tunnel if the hill covers none of it.
    const auto isCovered = [&](float x) { return site.Profile.HeightAt(x) >= roof + 0.3f; };
    const Extent mouths = Between(tunnel, isCovered);
    MeshLists snow;
    for (const float x : {mouths.From, mouths.To})
    {
        AddBox(snow, {x - 1.4f, x + 0.6f}, {roof + 0.15f, roof + 0.95f}, {front, site.HalfWidth + 0.2f}, SnowShade,
               SnowBank);
        // Four icicles for each mouth, 0.02 in front of the snow so that they show. They start
        // 0.05 above its lower edge, which hides their roots, and their length follows from their
        // position.
        for (float at = x - 1.1f; at < x + 0.5f; at += 0.45f)
            AddTriangle(snow, {at - 0.09f, roof + 0.2f, front - 0.02f}, {at + 0.09f, roof + 0.2f, front - 0.02f},
                        {at, roof - 0.35f - 0.3f * Fraction(3.7f * at / 0.3f), front - 0.02f}, ice);
    }
    int streak = 0;
    for (float x = tunnel.Start + 2; x < tunnel.End - 1; x += 1.7f, ++streak)
    {
        // Goes through -0.6, 0 and 0.6 in turn, so the streaks lie staggered across the floor.
        const float z = 0.6f * static_cast<float>(streak % 3 - 1);
        AddBox(snow, {x, x + 1}, {tunnel.TopY + 0.03f, tunnel.TopY + 0.05f}, {z - 0.05f, z + 0.05f}, ice);
    }
    site.Spawn("Route_SnowTunnel_" + std::to_string(index), snow);
}

void BuildSnowBank(const RouteSite& site, int index, const LedgeSpan& shore)
{
    const float front = site.DeckFrontZ(), back = site.HalfWidth, top = shore.TopY, foot = shore.OtherY - 0.3f;
    const Color32 ice = ToColor32(site.Colors.IceAlt), bank = Mix(ToColor32(site.Colors.Ice), SnowShade, 0.45f);
    const Extent along{shore.Start - 0.4f, shore.End + 0.4f};
    MeshLists snow;
    // Only this slab, 0.2 thick, comes forward to the front of the deck. The bank below it stays
    // back, or it would fill the lanes of the lower way.
    AddBox(snow, along, {top - 0.2f, top}, {front - 0.05f, back}, SnowShade, SnowBank);
    AddBox(snow, along, {foot, top - 0.2f}, {Lanes::DeepLaneBackZ + 0.2f, back}, bank); // behind all lanes
    // Reaches 0.02 further forward than the slab, or the ice would be buried in it.
    for (float x = shore.Start + 2; x < shore.End; x += 3.1f)
        AddBox(snow, {x, x + 0.06f}, {top - 0.17f, top - 0.05f}, {front - 0.07f, front}, ice);
    for (float x = shore.Start + 1.5f; x < shore.End; x += 4.3f)
        AddBox(snow, {x, x + 0.9f}, {top, top + 0.35f}, {back - 0.5f, back + 0.2f}, SnowShade, SnowBank);
    site.Spawn("Route_Shore_" + std::to_string(index), snow);
}

// Behind the plates. Those of neighbouring shores lie differently.
void PlaceLake(const RouteSite& site, int index, const LedgeSpan& shore)
{
    constexpr float BelowPlates = 0.5f, Behind = 1.2f, Aside = 7;
    const TemplatePtr& lake = site.Look.Routes->LakePrefab;
    // The height comes from the first plate, so without plates there is nothing to lay the lake
    // under.
    if (!lake || site.Profile.Plates().empty())
        return;
    // Shifts by -7, 0 or 7 in turn, and every other lake is mirrored as well, which makes six
    // arrangements before one returns.
    const float x = (shore.Start + shore.End) / 2 + Aside * static_cast<float>(index % 3 - 1);
    site.Place(*lake, "Route_Lake", {x, site.Profile.Plates().front().TopY - BelowPlates, site.HalfWidth + Behind})
        .SetLocalScale({index % 2 == 0 ? 1.0f : -1.0f, 1, 1});
}

// Along the wall behind a lower way, so that one sees how fast one runs. `wall` says how deep it lies.
template <typename Wall>
void HangLanterns(const RouteSite& site, int index, Extent along, float floor, Wall&& wall)
{
    constexpr float Apart = 8, Height = 1.35f, Out = 0.12f;
    static const TemplatePtr lantern = Template::Find("north/IceLantern");
    // Rounded, so the spacing is only about 8: a way 20 long gets 2 lanterns, at 5 and 15. At a
    // length of 4 or less the count is 0 and the loop never divides by it.
    const int count = RoundHalfEvenToInt((along.To - along.From) / Apart);
    for (int i = 0; i < count; ++i)
    {
        const float part = (static_cast<float>(i) + 0.5f) / static_cast<float>(count);
        const Vec2 at{Lerp(along.From, along.To, part), floor + Height};
        // `wall` gets the lantern's own place, height included, so a slanting wall works too. The
        // lantern hangs 0.12 in front of it.
        site.Place(*lantern, "Route_Lantern_" + std::to_string(index) + "_" + std::to_string(i),
                   {at.X, at.Y, wall(at) - Out});
    }
}
}

bool BuildTunnel(const RouteSite& site, int index, const LedgeSpan& deck)
{
    if (!site.Look.Routes->SnowMoundPrefab)
    {
        BuildSnowMouths(site, index, deck);
        return true;
    }
    const auto& mounds = site.Look.Routes->Tykky;
    const float roof = deck.TopY + CourseLayout::TunnelVisualRoof + 0.38f;
    const auto height = [&](float x) { return site.Profile.HeightAt(x); };
    // Lanterns and mounds keep to where the hill is above the visible roof, not to the whole deck.
    const Extent hill = Between(deck, [&](float x) { return height(x) >= roof; });
    int k = 7 * index;
    HangLanterns(site, index, hill, deck.TopY, [&](Vec2) { return site.HalfWidth - 0.03f; });
    if (mounds.empty())
        return true;
    // The step is hashed with the old k before k goes up. Both happen on `continue` too, so a
    // missing model leaves a space and doesn't stall the loop.
    for (float x = hill.From - 2; x < hill.To + 3; x += 1.8f * Hash(k, 71) + 3.2f, ++k)
    {
        const TemplatePtr& mound = mounds[static_cast<std::size_t>(k) % mounds.size()];
        if (!mound)
            continue;
        const float scale = 0.4f * Hash(k, 73) + 0.75f, half = 2.2f * scale;
        // The lowest of five heights across the mound's width. On a slope its downhill side would
        // otherwise hang in the air; a further 0.3 sinks it in.
        const float foot =
            std::min({height(x - half), height(x - half / 2), height(x), height(x + half / 2), height(x + half)});
        Object& placed = site.Place(*mound, "Route_Tykky_" + std::to_string(index) + "_" + std::to_string(k),
                                    {x, foot - 0.3f, 2.2f * Hash(k, 72) + 3.4f});
        placed.SetLocalScale({Hash(k, 74) < 0.5f ? -scale : scale, scale, scale});
        // Has to follow the scaling, which changes how far the mound reaches forward. The sight
        // test comes last, on the bounds where the mound ends up, and one that blocks the view is
        // removed.
        KeepBehind(placed, MassBackZ);
        if (BoxSight::Blocking(site.Profile, WorldBoundsOf(placed), BoxSight::NearDepth) >= 0)
            placed.Destroy();
    }
    return true;
}

bool BuildShore(const RouteSite& site, int index, const LedgeSpan& deck)
{
    if (site.Look.Routes->LakePlatePrefab)
    {
        SnowMass{SnowStyle::Snow, 0.5f}.Build(site, index, deck);
        PlaceLake(site, index, deck);
    }
    else
        BuildSnowBank(site, index, deck);
    return true;
}

bool BuildBridge(const RouteSite& site, int index, const LedgeSpan& deck)
{
    constexpr float WidestArch = 12; // half of it
    if (!site.Look.Routes->SnowBridgePrefab)
        return false;
    SnowMass bridge{SnowStyle::Ice, 0.45f};
    const auto isPassage = [&](float x) { return site.Profile.HeightAt(x) <= deck.OtherY + 0.05f; };
    // Between gives the whole deck if there is no passage, hence the second test: without it a
    // bridge over high ground would get an arch too.
    if (const auto [from, to] = Between(deck, isPassage); to > from && isPassage(from))
    {
        // One unit wider than the passage on both sides: from 10 to 20 the arch spans 9 to 21. A
        // passage 30 wide would need 16 to each side and is held to 12.
        const float middle = (from + to) / 2, half = std::min((to - from) / 2 + 1, WidestArch);
        bridge.Arch = {middle - half, middle + half};
    }
    // The arch must be set by now, as the body is made here.
    bridge.Build(site, index, deck);
    for (const auto& [x, end] : {std::pair{deck.Start + 0.6f, "_a"}, {deck.End - 0.6f, "_b"}})
        site.Place(*site.Look.Routes->SnowBridgePrefab, "Route_SnowBridge_" + std::to_string(index) + end,
                   {x, deck.TopY, MassBackZ + 0.3f});
    return true;
}

bool BuildBrow(const RouteSite& site, int index, const LedgeSpan& deck)
{
    SnowMass{SnowStyle::Ice, 0.4f}.Build(site, index, deck);
    return true;
}

// The drift stands behind a lower road, and the lanterns hang at the height of that road, not of
// the deck as in a tunnel.
bool BuildPlateau(const RouteSite& site, int index, const LedgeSpan& deck)
{
    constexpr float Road = 0.2f; // over its lowest point
    const SnowMass drift{SnowStyle::Drift, 0.45f, MassBackZ};
    drift.Build(site, index, deck);
    const auto isRoad = [&](float x) { return site.Profile.HeightAt(x) < deck.OtherY + Road; };
    // Asks the same drift, with the same index, where its face is, so the lanterns follow the snow
    // that was built. Another index or style could leave them floating or buried.
    HangLanterns(site, index, Between(deck, isRoad), deck.OtherY,
                 [&](Vec2 at) { return drift.FaceOf(index).PointAt(at, deck.TopY, 0).Z; });
    return true;
}
}
