/*
 * Builds two kinds of rocky way, a path with a rock wall at its back and a row of column heads.
 * Each builder collects its generated parts in one mesh list and spawns it with the rock material;
 * where the look supplies a prefab, tiled pieces replace some of those parts. The variation comes
 * from stone numbers, positions and the deck's index or ordinal, so the same input gives the same
 * shapes. Both lay a worn strip along the front, which marks the walkable height for the player.
 */
#include "Track/Routes/BasaltDecks.h"

#include <array>

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Routes/LedgeShelf.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Shapes/CaveCurtain.h"

namespace Tornik::Track::BasaltDecks
{
using namespace CoursePalette;
using TrackMesh::AddBox;

namespace
{
constexpr Color32 Rust{92, 78, 62, 255};
constexpr float BehindLanes = Lanes::DeepLaneBackZ + 0.1f;

// Worn by feet, and so in the colour of the way. These paths lie as high as the race is seen from: of the ground on
// them one sees this alone.
void AddWornEdge(MeshLists& to, const RouteSite& site, const Core::LedgeSpan& deck, float frontZ)
{
    const Color32 tread = Mix(Gravel, ToColor32(site.Colors.Top), 0.8f);
    AddBox(to, {deck.Start, deck.End}, {deck.TopY - 0.12f, deck.TopY}, {frontZ, frontZ + 0.3f}, tread, tread);
}

// Stones along the front of a path.
void AddKerb(MeshLists& to, const Core::LedgeSpan& deck, float frontZ, int& stone)
{
    // The stone number is the caller's and is counted on here, so whatever the caller numbers
    // afterwards draws other values than the kerb did.
    const float top = deck.TopY;
    // x is moved on at the end of the body, as stones differ in length. The 0.05 keeps a sliver
    // from being laid at the deck's end.
    for (float x = deck.Start; x < deck.End - 0.05f; ++stone)
    {
        const float end = std::min(x + Hash(stone, 31) * 0.75f + 0.45f, deck.End);
        const float chance = Hash(stone, 34);
        const Color32 tone = chance < 0.35f ? WetBasalt : chance < 0.7f ? Mix(BasaltColDark, Rust, 0.35f) : BasaltCol;
        const float foot = top - (Hash(stone, 32) * 0.13f + 0.15f), out = Hash(stone, 33) * 0.1f;
        AddBox(to, {x, end - 0.02f}, {foot, top - 0.02f}, {frontZ - 0.38f - out, frontZ + 0.1f},
               Mix(tone, BasaltColDark, 0.3f), Hash(stone, 35) < 0.2f ? MossDeep : Mix(tone, BasaltColDark, 0.15f));
        // Stands back from the stone's front by 0.2 or more and reaches below its foot, so that
        // the stone overhangs a dark base.
        AddBox(to, {x + 0.03f, end - 0.05f}, {foot - 0.06f, foot + 0.01f}, {frontZ - 0.18f, frontZ + 0.1f},
               BasaltColDark);
        if (Hash(stone, 36) < 0.1f)
            AddBox(to, {x + 0.08f, x + 0.16f + Hash(stone, 37) * 0.1f}, {foot - 0.14f, foot + 0.02f},
                   {frontZ - 0.4f - out, frontZ - 0.34f - out}, MossDeep, Moss);
        x = end;
    }
}

// Weathered rock that faces the camera, in slanting bands with moss towards its top.
struct RockWall
{
    Extent Along;
    float Top;
    float Z;
    float Seed;
    float Bend = 0; // of both ends back, metres

    // `foot` tells where it stands.
    template <typename Foot>
    void Add(MeshLists& to, Foot&& foot) const
    {
        constexpr std::uint32_t Rows = 10;
        // About one column of vertices per 0.8 m, but at least 9: a wall of 16 m gets 20, one of
        // 3.2 m gets 9 rather than 4, which leaves enough of them to shape the bend.
        const auto columns = static_cast<std::uint32_t>(std::max(9, CeilToInt((Along.To - Along.From) / 0.8f)));
        const Color32 rust = Mix(BasaltCol, Rust, 0.4f);
        const float r = Seed * 1.37f;
        // The grid is joined from this index on. The loops must therefore add exactly Rows
        // vertices per column, bottom to top, with no other vertex in between.
        const std::uint32_t first = to.Next();
        for (std::uint32_t i = 0; i < columns; ++i)
        {
            // `side` is 1 at both ends and 0 in the middle. Its cube keeps the bend near the ends:
            // halfway from the middle to an end, a Bend of 1.4 moves the rock back by only 0.125 *
            // 1.4 = 0.175.
            const float part = static_cast<float>(i) / static_cast<float>(columns - 1), side = std::abs(2 * part - 1);
            const float x = Lerp(Along.From, Along.To, part);
            for (std::uint32_t j = 0; j < Rows; ++j)
            {
                const float up = static_cast<float>(j) / (Rows - 1), y = Lerp(foot(x), Top, up);
                const float broad = Noise(r + x * 0.9f, y * 0.7f), fine = Noise(r + x * 2.3f, y * 1.9f + 4);
                // Depends on both x and y, which slants the bands, and noise makes them wavy. The
                // remainder by 3 picks the tone: q = 7.4 leaves 1.4, which is rust.
                const float q = x * 0.35f + y * 0.85f + Noise(r + x * 0.25f, 3) * 1.2f;
                const float band = q - std::floor(q / 3) * 3;
                // Height adds from -0.125 at the foot to 0.125 at the top. Noise of 0.55 thus
                // gives 0.675 at the top, which is deep moss, but 0.425 and bare rock at the foot.
                const float moss = (up - 0.5f) * 0.25f + Noise(r + x * 0.6f, y * 0.45f + 9);
                const Color32 tone = band < 1 ? BasaltCol : band < 2 ? rust : BasaltTop;
                // The sine is zero at foot and top, so the wall bulges towards the camera by up to
                // 0.35 at half its height.
                to.Add({x, y, Bend * side * side * side + broad * 0.7f + Z + fine * 0.25f - 0.35f * std::sin(Pi * up)},
                       moss > 0.7f    ? Moss
                       : moss > 0.62f ? MossDeep
                                      : Mix(tone, BasaltColDark, fine * 0.35f));
            }
        }
        TrackMesh::JoinGrid(to, first, columns, Rows);
    }
};
}

bool BuildCavePath(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    const int ordinal = CaveCurtain::OrdinalOf(site.Profile, index);
    const float top = deck.TopY, front = site.DeckFrontZ();
    const Extent along{deck.Start, deck.End};
    MeshLists cave;
    if (site.Look.Routes->CavePathPrefab)
    {
        // Picks the mirroring by the remainder, so that successive ordinals differ: 4 leaves 1,
        // which mirrors every other piece.
        constexpr std::array InTurn = {Mirrored::None, Mirrored::EveryOther, Mirrored::All};
        site.Tile(*site.Look.Routes->CavePathPrefab, "Route_CavePath_" + std::to_string(index), along,
                  {.Length = 10, .Y = top - 0.13f, .Pieces = InTurn[static_cast<std::size_t>(ordinal % 3)]});
    }
    else
    {
        AddBox(cave, along, {top - 0.2f, top}, {front, BehindLanes}, GravelDark,
               Mix(Gravel, ToColor32(site.Colors.Top), 0.6f));
        // This wall stands on the path itself, hence the constant foot; the two beside the fall
        // further down stand on the ground.
        RockWall{along, top + 3.6f, BehindLanes + 0.35f, static_cast<float>(index)}.Add(cave,
                                                                                        [top](float) { return top; });
        AddBox(cave, {deck.Start - 0.3f, deck.End + 0.3f}, {top + 3.3f, top + 3.7f}, {1, 3.6f}, BasaltCol, Moss);
    }
    // Each ordinal starts its stones at another number, so paths don't repeat each other's kerb.
    // The pillars below go on from where the kerb stopped.
    int stone = 37 * ordinal;
    AddKerb(cave, deck, front, stone);
    // Starts 0.5 before the deck's front. The kerb reaches 0.38 + 0.1 at most and ends 0.02 below
    // the deck, so the strip covers its top.
    AddWornEdge(cave, site, deck, front - 0.5f);
    for (float x = deck.Start + 0.5f; x < deck.End - 0.5f; x += 2.3f, ++stone)
    {
        // The lower ground of both ends, less 0.4, so that no pillar hangs in the air on a slope.
        // With the path at 3 and the ground at 2.9 the foot is 2.5, which is under 0.6 away, and
        // the pillar is left out.
        const float foot = std::min(site.Profile.HeightAt(x), site.Profile.HeightAt(x + 2.2f)) - 0.4f;
        if (top - foot >= 0.6f)
            AddBox(cave, {x, x + 2.25f}, {foot, top - 0.02f}, {2.15f + Hash(stone, 38) * 0.25f, 3.4f},
                   Mix(BasaltCol, BasaltTop, 0.35f + Hash(stone, 40) * 0.5f), // they stand in the path's shadow
                   Hash(stone, 39) < 0.35f ? MossDeep : BasaltCol);
    }
    if (ordinal >= CaveCurtain::NarrowFrom)
    {
        // Later paths get a wall on either side of the fall, with 0.3 left free next to it. A fall
        // from 20 to 24 has walls from 16.5 to 19.7 and from 24.3 to 27.5.
        const Extent fall = CaveCurtain::Along(site.Profile, deck, ordinal);
        const auto seed = static_cast<float>(7 * ordinal);
        const auto ground = [&](float x) { return site.Profile.HeightAt(x) - 0.3f; };
        RockWall{{fall.From - 3.5f, fall.From - 0.3f}, top + 3.4f, BehindLanes, seed + 1, 1.4f}.Add(cave, ground);
        RockWall{{fall.To + 0.3f, fall.To + 3.5f}, top + 3.4f, BehindLanes, seed + 4, 1.4f}.Add(cave, ground);
    }
    site.Spawn("Route_CaveCliff_" + std::to_string(index), cave, site.Surface.Rock);
    return true;
}

bool BuildSteps(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    struct Tones
    {
        Color32 Top;
        Color32 Light;
        Color32 Middle;
        Color32 Dark;
    };
    constexpr Tones Black{{66, 72, 82, 255}, {56, 59, 66, 255}, {46, 48, 54, 255}, {30, 32, 36, 255}};
    constexpr Tones Violet{BasaltTop, BasaltColLight, BasaltCol, BasaltColDark};
    // Both sets name their tones in the same order, so everything below is written once for either
    // look.
    const auto& [cap, light, middle, dark] = site.Look.IzlandaR2Views ? Black : Violet;
    const std::array tones = {middle, light, dark};
    const Color32 tread = Mix(cap, ToColor32(site.Colors.Top), 0.55f); // worn, so that one sees the way
    const float top = deck.TopY, front = site.DeckFrontZ() - 0.1f;
    MeshLists steps;
    AddBox(steps, {deck.Start, deck.End}, {top - 0.1f, top}, {front + 0.2f, 2.55f}, dark, tread);
    int k = 0;
    // A head is 0.53 long in a step of 0.58, which leaves a joint of 0.05 where the dark slab
    // behind shows.
    for (float x = deck.Start; x < deck.End - 0.05f; x += 0.58f, ++k)
    {
        const auto third = static_cast<float>(k % 3), half = static_cast<float>(k % 2);
        const Color32 head = tones[static_cast<std::size_t>(k % 3)];
        const float end = std::min(x + 0.53f, deck.End);
        // Heads vary downwards and forwards only, so none rises above the deck. For k = 5 the top
        // is 0.04 below it, the underside 0.12 below, and the front juts out by 0.05.
        AddBox(steps, {x, end}, {top - 0.1f - 0.01f * third, top - 0.01f - 0.03f * half},
               {front - 0.05f * half, front + 0.3f}, Mix(head, dark, 0.45f), Mix(head, tread, 0.4f));
        // Heads 3, 10, 17 and so on have moss, placed across the joint that follows them.
        if (k % 7 == 3)
            AddBox(steps, {end - 0.06f, end + 0.04f}, {top - 0.1f, top - 0.02f}, {front - 0.07f, front + 0.1f},
                   MossDeep, Moss);
    }
    AddWornEdge(steps, site, deck, front - 0.08f);
    const TemplatePtr& heads = site.Look.Routes->BasaltStepsPrefab;
    if (heads)
        site.Tile(*heads, "Route_BasaltSteps_" + std::to_string(index), {deck.Start - 1, deck.End + 1},
                  {.Length = 4.2f,
                   .Y = top - 1.55f,
                   .Z = 0.6f * site.HalfWidth + 1.5f,
                   .Pieces = Mirrored::EveryOther,
                   .NearestZ = BehindLanes});
    // k runs on from the front row. With tiled heads these columns stop just under the deck and
    // only fill the space below; without them they rise 0.25, 0.6 or 0.95 above it and form the
    // backdrop themselves.
    for (float x = deck.Start + 0.4f; x < deck.End - 0.4f; x += 0.62f, ++k)
        AddBox(steps, {x, x + 0.56f},
               {site.Profile.HeightAt(x) - 0.3f, heads ? top - 0.02f : top + 0.25f + 0.35f * static_cast<float>(k % 3)},
               {2.35f + 0.12f * static_cast<float>(k % 2), 3.05f}, Mix(k % 2 == 1 ? light : middle, dark, 0.45f),
               tread);
    site.Spawn("Route_BasaltSteps_" + std::to_string(index), steps, site.Surface.Rock);
    return true;
}
}
