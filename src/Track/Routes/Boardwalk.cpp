/*
 * Builds a plank way with a muddy bank beneath it, wet ground before it and steam. Timber and mud
 * are gathered in two mesh lists because they are spawned with different materials; steam is added
 * as separate effects. The planks are either tiled from a prefab or made of boxes, and one flag of
 * the look adds piles and switches the bank to its richer form. Ground heights come from the
 * course's profile, and colours from noise over the position, so neighbouring quads agree along
 * shared edges.
 */
#include "Track/Routes/Boardwalk.h"

#include <array>

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Props/SteamFx.h"
#include "Track/Routes/LedgeShelf.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track
{
using namespace CoursePalette;
using TrackMesh::AddBox;

namespace
{
// Length along x of one strip of mud, for the bank and the pools alike.
constexpr float Step = 0.5f;
constexpr float BankZ = 2.15f; // what bears the boards stands behind all lanes
constexpr float BoardsBackZ = 2.7f;

// ---- Boards

void AddBoards(MeshLists& to, const RouteSite& site, const Core::LedgeSpan& deck)
{
    const Color32 side = ToColor32(site.Colors.DeckSide), top = ToColor32(site.Colors.DeckTop);
    const float y = deck.TopY, front = site.DeckFrontZ(), back = BoardsBackZ;
    int board = 0;
    // Boards of 0.36 in steps of 0.42 leave gaps of 0.06, and the last is cut at the deck's end. A
    // deck from 0 to 1 gets boards at 0, 0.42 and 0.84, the last only 0.16 long.
    for (float x = deck.Start; x < deck.End - 0.05f; x += 0.42f, ++board)
        AddBox(to, {x, std::min(x + 0.36f, deck.End)}, {y - 0.12f, y}, {front, back}, side,
               Mix(top, side, 0.25f * Hash(board, 7)));
    const Extent along{deck.Start, deck.End};
    // Two beams right below the boards, which are 0.12 thick. Their underside, 0.34 below the
    // deck, is where the piles end, so both numbers must change together.
    for (const float z : {front + 0.05f, back - 0.21f})
        AddBox(to, along, {y - 0.34f, y - 0.12f}, {z, z + 0.16f}, PileDark, side);
    // Posts and rail stand at the back only, which keeps the view of the runner free.
    for (float x = deck.Start + 0.3f; x < deck.End; x += 2)
        AddBox(to, {x, x + 0.1f}, {y, y + 0.9f}, {back - 0.1f, back}, PileDark, side);
    AddBox(to, along, {y + 0.82f, y + 0.92f}, {back - 0.12f, back + 0.02f}, side, top);
}

// Piles that bear the boards, with a brace between every other two.
void AddPiles(MeshLists& to, const RouteSite& site, const Core::LedgeSpan& deck)
{
    constexpr float Spacing = 2.4f, Z = BankZ;
    const float top = deck.TopY - 0.34f;
    const auto foot = [&](float x) { return site.Profile.HeightAt(x) - 0.3f; };
    int number = 0;
    for (float x = deck.Start + 0.3f; x < deck.End - 0.2f; x += Spacing, ++number)
    {
        const float low = foot(x), next = x + Spacing;
        // Too little room for a pile. The number still counts on, so the piles after it keep their
        // places in the pattern of braces.
        if (top - low < 0.3f)
            continue;
        AddBox(to, {x - 0.08f, x + 0.08f}, {low, top}, {Z, Z + 0.16f}, PileWood, PileWoodLit);
        // The second test repeats the loop's own limit for the next pile, so no brace leads past
        // the last one.
        if (number % 2 != 0 || next > deck.End - 0.2f)
            continue;
        // The brace climbs from a quarter of this pile's height to 0.85 of the next one's: with
        // feet at 0 and tops at 2, from 0.5 to 1.7. It lies 0.02 in front of the piles, so the two
        // don't share a plane.
        const float a = Lerp(low, top, 0.25f), b = Lerp(foot(next), top, 0.85f), z = Z - 0.02f;
        AddQuad(to, {{x, a - 0.06f, z}, {x, a + 0.06f, z}, {next, b + 0.06f, z}, {next, b - 0.06f, z}},
                {PileWood, PileWoodLit, PileWoodLit, PileWood});
    }
}

// ---- Mud

Color32 ClayColor(Vec2 at, float up)
{
    const auto [x, y] = at;
    Color32 color = Mix(MudDark, Mix(MudWet, MudGrey, 0.45f), 1.6f * up);
    const float ochre = Noise(0.42f * x + 3.1f, 1.7f * y + 8.3f), sulfur = Noise(0.27f * x + 9.7f, 1.1f * y + 1.9f);
    // Ochre goes before sulfur, and rust comes last, so a point takes one tint at most. Each
    // starts at nothing on its threshold and grows from there, which avoids hard borders: ochre
    // noise of 0.8 mixes in 0.1 * 2.4 = 0.24.
    if (ochre > 0.7f)
        color = Mix(color, MudOchre, (ochre - 0.7f) * 2.4f);
    else if (sulfur > 0.74f)
        color = Mix(color, MudSulfur, (sulfur - 0.74f) * 2.6f);
    else if (ochre < 0.22f)
        color = Mix(color, MudRust, (0.22f - ochre) * 2.2f);
    // A sine is this near to zero for about a twentieth of its wave, which makes thin dark
    // streaks. The share of y slants them, and the noise bends them.
    const bool isStreak = std::abs(std::sin((0.35f * y + x) * 1.3f + 6 * Noise(0.2f * x, 4.4f))) < 0.08f;
    return isStreak ? Mix(color, MudDark, 0.55f) : color;
}

Color32 FlatColor(float x, float z, bool isRich)
{
    // One noise value serves both ends: high gives sulfur, low gives sinter, so the two never
    // meet. The rich look has narrower limits and so fewer patches; the plain one at 0.78 mixes in
    // 0.1 * 3.5 = 0.35 sulfur.
    const float patch = Noise(0.31f * x + 11, 0.6f * z + 5);
    if (!isRich)
    {
        const Color32 pale = Mix(MudGrey, MudPale, Noise(0.9f * x + 3, 1.3f * z));
        return patch > 0.68f   ? Mix(pale, MudSulfur, (patch - 0.68f) * 3.5f)
               : patch < 0.26f ? Mix(pale, MudSinter, (0.26f - patch) * 3)
                               : pale;
    }
    const Color32 color = Mix(MudWet, MudGrey, 0.5f * Noise(0.9f * x + 3, 1.3f * z) + 0.35f);
    return patch > 0.74f   ? Mix(color, MudSulfur, (patch - 0.74f) * 3)
           : patch < 0.18f ? Mix(color, MudSinter, (0.18f - patch) * 2.5f)
                           : color;
}

// What colours the edge of plain mud, one after the other along it.
Color32 EdgeColor(float x)
{
    // The slow noise keeps one colour over some distance. The steps are hard here, but the colours
    // are set at the corners of quads, so they blend over one strip.
    const float part = Noise(0.23f * x, 3.7f);
    return part < 0.3f    ? MudRust
           : part < 0.5f  ? MudOchre
           : part < 0.66f ? MudGrey
           : part < 0.8f  ? MudSulfur
                          : MudSinter;
}

// The bank below the boards leans back; behind it the mud rises into the land.
void AddBank(MeshLists& to, const RouteSite& site, const Core::LedgeSpan& deck)
{
    constexpr int Rows = 4;
    constexpr float Lean = 0.32f, ShadowBand = 0.09f;
    struct Stop
    {
        float Z;
        float Lift;
    };
    // Back edges of the strips behind the rim: their z, and their height over `base`. Both grow
    // from row to row, which makes the land rise.
    constexpr std::array<Stop, 4> Flat = {{{3, 0.03f}, {4, 0.1f}, {5.2f, 0.3f}, {6.5f, 0.55f}}};
    const bool isRich = site.Look.TrackR2;
    const float base = deck.TopY - 0.16f;
    // The waves add up to 0.1 at most and the base is 0.16 down, so the mud stays at least 0.06
    // below the deck's top.
    const auto top = [&](float x) { return base + 0.06f * std::sin(1.7f * x) + 0.04f * std::sin(4.3f * x + 1.1f); };
    // Never above the top. Where the ground is higher than the bank, both are equal, and the loop
    // below can tell that there is no face to draw.
    const auto low = [&](float x) { return std::min(site.Profile.HeightAt(x) - 0.3f, top(x)); };
    // The weights 0.4 and 0.6 add up to 1, so the wave is 0.08 at most. The front thus stays 0.02
    // or more behind BankZ, clear of the lanes.
    const auto front = [](float x)
    { return BankZ + 0.1f + 0.08f * (0.4f * std::sin(5.1f * x) + 0.6f * std::sin(2.3f * x + 0.4f)); };
    // Row 0 is the foot and row Rows the upper edge, which ends a little below the top. The strip
    // left there is filled with a dark band by addClayFace.
    const auto face = [&](float x, int row)
    {
        const float up = static_cast<float>(row) / Rows;
        return Vec3{x, Lerp(low(x), top(x) - ShadowBand, up), front(x) + up * Lean};
    };
    const auto clay = [&](Vec3 p, int row) { return ClayColor({p.X, p.Y}, static_cast<float>(row) / Rows); };
    // Both kinds of face end in this edge and the flat ground begins at it, so it must be the same
    // for all of them. In the rich look it lies 0.02 in front of the leaning face's upper edge and
    // so overhangs it.
    const auto rim = [&](float x) { return Vec3{x, top(x), front(x) + (isRich ? 0.3f : -0.04f)}; };
    const auto addPlainFace = [&](float x, float next)
    {
        const auto at = [&](float along, float up) {
            return Vec3{along, Lerp(low(along), top(along), up), front(along)};
        };
        constexpr float Wet = 0.42f; // of its height
        // From the foot to 0.42 of the height the mud goes from dark to wet; the quad after it
        // runs from there to the coloured edge.
        AddQuad(to, {at(x, 0), at(x, Wet), at(next, Wet), at(next, 0)}, {MudDark, MudWet, MudWet, MudDark});
        AddQuad(to, {at(x, Wet), rim(x), rim(next), at(next, Wet)}, {MudWet, EdgeColor(x), EdgeColor(next), MudWet});
    };
    const auto addClayFace = [&](float x, float next)
    {
        for (int row = 0; row < Rows; ++row)
        {
            const Vec3 a = face(x, row), b = face(x, row + 1), c = face(next, row + 1), d = face(next, row);
            AddQuad(to, {a, b, c, d}, {clay(a, row), clay(b, row + 1), clay(c, row + 1), clay(d, row)});
        }
        AddQuad(to, {face(x, Rows), rim(x), rim(next), face(next, Rows)}, {MudWet, MudDark, MudDark, MudWet});
    };
    const auto lay = [&](Vec3 a, Vec3 b, Vec3 c, Vec3 d)
    {
        AddQuad(to, {a, b, c, d},
                {FlatColor(a.X, a.Z, isRich), FlatColor(b.X, b.Z, isRich), FlatColor(c.X, c.Z, isRich),
                 FlatColor(d.X, d.Z, isRich)});
    };
    // The bank reaches one metre past both ends of the deck. The limit is 0.99 rather than 1, so
    // that rounding in the repeated sum doesn't add a strip: a deck from 0 to 10 has its last
    // strip from 10.5 to 11.
    for (float x = deck.Start - 1; x < deck.End + 0.99f; x += Step)
    {
        const float next = x + Step;
        // Left out only if the face has almost no height at both ends; with height at one end it
        // is still drawn, so the bank tapers off.
        if (top(x) <= low(x) + 0.05f && top(next) <= low(next) + 0.05f)
            continue;
        if (isRich)
            addClayFace(x, next);
        else
            addPlainFace(x, next);
        // a and b hold the front edge of the next strip. Each pass hands on its back edge, which
        // joins the strips: with the deck at 2, the second goes from z = 3 at 1.87 to z = 4 at
        // 1.94.
        Vec3 a = rim(x), b = rim(next);
        for (const auto& [z, lift] : Flat)
        {
            const Vec3 c{x, base + lift, z}, d{next, base + lift, z};
            lay(a, c, d, b);
            a = c;
            b = d;
        }
    }
}

// Wet ground before the boards, with pots that bubble.
void AddPools(MeshLists& to, const RouteSite& site, const Core::LedgeSpan& deck)
{
    constexpr float Width = 0.75f;
    // Lighter than mud is, so that one sees who runs there.
    const Color32 way = ToColor32(site.Colors.Top), wet = Mix(MudWet, way, 0.45f), dark = Mix(MudDark, way, 0.35f);
    // Slightly above the ground, so that the mud covers it while following its slope.
    const auto height = [&](float x) { return site.Profile.HeightAt(x) + 0.06f; };
    // Stretches the noise to strengthen the contrast: 0.25 gives the dark tone, 0.5 the even
    // mixture and 0.75 the wet one.
    const auto color = [&](float x, float z) { return Mix(dark, wet, 2 * Noise(0.45f * x + 7, 0.8f * z) - 0.5f); };
    // The wet ground keeps 3.3 m away from both ends of the deck, so a deck of 6.6 m or less has
    // none.
    const float until = deck.End - 3.3f;
    for (float x = deck.Start + 3.3f; x < until - 0.01f; x += Step)
    {
        const float next = std::min(x + Step, until);
        // Goes from the front of the course back to BankZ, where the bank takes over; the last
        // strip is cut there.
        for (float z = 0.02f - site.HalfWidth; z < BankZ - 0.01f; z += Width)
        {
            const float far = std::min(z + Width, BankZ);
            AddQuad(to, {{x, height(x), z}, {x, height(x), far}, {next, height(next), far}, {next, height(next), z}},
                    {color(x, z), color(x, far), color(next, far), color(next, z)});
        }
    }
    int pot = 0;
    // Pots begin 1.4 m inside the wet ground and stop 1.2 m before its end, more than the 0.54 of
    // the widest rim. The step uses the current pot's number, so x has to be moved before the
    // number is raised. Numbers start at 0 for each deck, so decks share one pattern.
    for (float x = deck.Start + 4.7f; x < deck.End - 4.5f; x += 1.6f * Hash(pot, 1) + 1.7f, ++pot)
    {
        const float radius = 0.22f * Hash(pot, 3) + 0.16f;
        const Vec3 at{x, height(x) + 0.005f, 2.6f * Hash(pot, 2) - 2.2f};
        // A dark rim, a paler disc on it, and for most pots a bubble, each placed higher than the
        // one before so that none hides the next.
        TrackMesh::Dome(to, at, radius + 0.16f, 0.012f, MudDark, MudDark);
        TrackMesh::Dome(to, at + Vec3{0, 0.012f, 0}, radius, 0.012f, MudPale, MudGrey);
        if (Hash(pot, 4) < 0.85f) // so flat that no ink is drawn around it
            TrackMesh::Dome(to, at + Vec3{0.2f * radius, 0.02f, 0}, 0.6f * radius, 0.05f, MudSinter, MudPale);
    }
}

void AddSteam(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    // The spread below is made for four: the last lies at 3.35 / 3.4 of the way at most, but a
    // fifth would pass the end. Being fewer than 17 also keeps the seeds of different decks apart.
    constexpr int Count = 4;
    if (!site.Look.Materials->SteamMaterial)
        return;
    for (int i = 0; i < Count; ++i)
    {
        const float x = Lerp(deck.Start + 5.3f, deck.End - 5.3f, (0.35f * Hash(i, 5) + static_cast<float>(i)) / 3.4f);
        // The effect's owner is entered among the site's objects, alongside the course's other
        // things.
        site.Objects.All.emplace_back(&SteamFx::Add(site.Course, {x, site.Profile.HeightAt(x) + 0.06f, BankZ - 0.1f},
                                                    site.Look.Materials->SteamMaterial,
                                                    {.Height = 1.6f,
                                                     .FootRadius = 0.12f,
                                                     .PuffRadius = 0.45f,
                                                     .Drift = 0.4f,
                                                     .Density = 0.7f,
                                                     .Seed = i + 17 * index})
                                           .Owner());
    }
}
}

// Reports true in every case, as there is no look or deck that it turns down.
bool BuildBoardwalk(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    constexpr float PieceLength = 6, BoardsY = 0.5f; // over a piece's origin
    const std::string number = std::to_string(index);
    MeshLists boards, mud;
    // Piece origins lie 0.5 below the deck, so that the boards in them come out at the deck's
    // height.
    if (site.Look.Routes->BoardwalkPrefab)
        site.Tile(*site.Look.Routes->BoardwalkPrefab, "Route_Boardwalk_" + number, {deck.Start, deck.End},
                  {.Length = PieceLength, .Y = deck.TopY - BoardsY});
    else
        AddBoards(boards, site, deck);
    if (site.Look.TrackR2)
        AddPiles(boards, site, deck);
    AddBank(mud, site, deck);
    AddPools(mud, site, deck);
    // With a prefab and no piles there is no timber of our own, and no object is spawned for it.
    if (!boards.IsEmpty())
        site.Spawn("Route_BoardwalkPlanks_" + number, boards, site.Timber());
    site.Spawn("Route_MudField_" + number, mud, site.StairFace);
    AddSteam(site, index, deck);
    return true;
}
}
