/*
 * Builds rock beneath decks in worlds of lava, as one mesh per deck. A shelf or an ash path fills
 * a Ledge with its style and slab thickness; that samples an outline column by column, lays face,
 * top and any water on the samples, and adds a shelf for each floor. The arch goes its own way,
 * with a curve for the opening, but takes depth and color from RockBody as a Ledge does. Variation
 * comes from index, position and a seed, with no running random state. The public functions return
 * false before anything is made, and true once the mesh is spawned.
 */
#include "Track/Routes/NaturalLedges.h"

#include <optional>

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Props/SteamFx.h"
#include "Track/Routes/RockBody.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track::NaturalLedges
{
using TrackMesh::AddBox;

namespace
{
// An aggregate: callers give the first six members in order, and the rest are worked out from
// them. Initializers run in order of declaration, so Seed has to stay above Outline, and Style and
// Site above Tones. Site and Deck are references and must outlive the Ledge, which holds for the
// temporaries built below.
struct Ledge
{
    const RouteSite& Site;
    const Core::LedgeSpan& Deck;
    int Index;
    LedgeStyle Style;
    float Slab;
    bool HasBoulders;

    LedgeTones Tones = TonesOf(Style, Site.Look);
    float Top = Deck.TopY;
    // Shifts the noise from ledge to ledge, so that neighbours aren't copies of each other: index
    // 2 gives 7.4.
    float Seed = static_cast<float>(Index) * 3.7f;
    float BackZ = Site.HalfWidth + 1.7f;
    RockBody::Outline Outline{Site.Profile, Deck, Seed};

    void Build();

private:
    using Edge = RockBody::Outline::Edge;

    // Picks the colors by style. What is neither lava nor sinter counts as wet rock, so a new
    // style would end up there unless it gets a branch of its own.
    [[nodiscard]] static LedgeTones TonesOf(LedgeStyle style, const BiomeProfile& look)
    {
        if (style == LedgeStyle::LavaRock)
            return CrustTones(look, LavaTones);
        if (IsSinter(style))
            return style == LedgeStyle::Sinter ? SinterTones : SinterR2Tones;
        LedgeTones wet = WetTones;
        wet.Walk = Mix(wet.Walk, ToColor32(look.Course->TrackTop), 0.55f); // one has to see the way
        return wet;
    }
    [[nodiscard]] float GroundAt(float x) const { return Site.Profile.HeightAt(x); }
    // The crack is a parameter of its own, though the edge has one: rims and basins pass 0 to get
    // the depth of the unbroken rock.
    [[nodiscard]] float DepthAt(const Edge& at, float y, float crack) const
    {
        return RockBody::DepthAt(Style, {at.X, y}, at.Top, crack, Seed);
    }
    void AddBody(MeshLists& to) const;
    void AddFace(MeshLists& to, const Edge& a, const Edge& b, int rows) const;
    void AddTop(MeshLists& to, const Edge& a, const Edge& b) const;
    void AddRims(MeshLists& to, const Edge& a, float until, int rows) const;
    void AddBasins(MeshLists& to, const Edge& a, const Edge& b) const;
    [[nodiscard]] std::optional<Vec3> BasinRim(const Edge& at, int terrace) const;
    void AddPool(MeshLists& to, Extent along, float y, Extent across) const
    {
        TrackMesh::Face(to, {along.From, y, across.From}, {along.From, y, across.To}, {along.To, y, across.To},
                        {along.To, y, across.From}, Tones.StainAlt);
    }
    void AddTerraces(MeshLists& to, Extent shoulder, bool risesAhead, int salt) const;
    void AddSteam(const std::vector<Extent>& floors) const;
};

// Cuts the outline into columns of equal width, at most 0.45, and decides for each what goes on
// it. A ledge 10 long gets 23 columns, each about 0.435 wide.
void Ledge::AddBody(MeshLists& to) const
{
    constexpr float Width = 0.45f, RowHeight = 0.3f;
    const Extent along = Outline.Along();
    const int count = std::max(1, CeilToInt((along.To - along.From) / Width));
    const auto edge = [&](int i)
    { return Outline.At(Lerp(along.From, along.To, static_cast<float>(i) / static_cast<float>(count))); };
    // The lowest foot sets one number of rows for all columns. With the top at 3 and the lowest
    // foot at 0.2 that is 10 rows; a shorter column squeezes the same 10 into its height, so that
    // neighbours share their points and no holes open between them.
    float low = Top;
    for (int i = 0; i <= count; ++i)
        low = std::min(low, edge(i).Foot);
    const int rows = std::max(2, CeilToInt((Top - low) / RowHeight));
    const float boulders = Style == LedgeStyle::LavaRock ? 0.3f : 0.1f;

    Edge a = edge(0);
    for (int i = 0; i < count; ++i)
    {
        // Hands the right edge on as the next column's left one. It has to happen before the
        // `continue` below, or the column after a skipped one would start too far back.
        const Edge b = edge(i + 1), left = std::exchange(a, b);
        // Left out only if both edges are lower than 0.2; with one edge higher, the column still
        // tapers down to the ground.
        if (left.Top - left.Foot < 0.2f && b.Top - b.Foot < 0.2f)
            continue;
        AddFace(to, left, b, rows);
        // Basins need both edges within 0.2 of the deck's top, so the sloping shoulders have none;
        // AddTerraces puts steps there instead. Rims have no such limit. Neither is laid across a
        // crack.
        if (Style == LedgeStyle::SinterR2 && left.Crack < 0.5f && std::min(left.Top, b.Top) > Top - 0.2f)
            AddBasins(to, left, b);
        else if (Style == LedgeStyle::Sinter && left.Crack < 0.5f)
            AddRims(to, left, b.X, rows);
        AddTop(to, left, b);
        if (!HasBoulders || left.Crack >= 0.01f || Hash(Index * 97 + i, 10) >= boulders)
            continue;
        // The radius goes into the depth as well, so that a bigger boulder grows backwards: its
        // front stays at 2.1 plus the hashed offset, whatever its size.
        const float radius = 0.2f + 0.22f * Hash(i, 11);
        TrackMesh::Dome(to, {left.X + 0.2f, GroundAt(left.X), 2.1f + radius + 0.2f * Hash(i, 12)}, radius,
                        radius * (0.3f + 0.25f * Hash(i, 13)), IsSinter(Style) ? Tones.Light : Tones.Mid, Tones.Dark);
    }
}

// A grid of quads between two edges. Row 0 is the foot and the last row the top of each edge, so a
// quad leans where the edges differ in height. Depth and color depend on the edge and the height
// alone, which makes the next column repeat exactly the points on the shared edge.
void Ledge::AddFace(MeshLists& to, const Edge& a, const Edge& b, int rows) const
{
    const auto point = [&](const Edge& at, int row)
    {
        const float y = Lerp(at.Foot, at.Top, static_cast<float>(row) / static_cast<float>(rows));
        return Vec3{at.X, y, DepthAt(at, y, at.Crack)};
    };
    const auto color = [&](const Edge& at, Vec3 p) {
        return RockBody::ColorAt(Tones, Style, {p.X, p.Y}, at.Top, at.Crack, Seed);
    };
    for (int row = 0; row < rows; ++row)
    {
        const Vec3 lowA = point(a, row), highA = point(a, row + 1), highB = point(b, row + 1), lowB = point(b, row);
        AddQuad(to, {lowA, highA, highB, lowB}, {color(a, lowA), color(a, highA), color(b, highB), color(b, lowB)});
    }
}

// Closes the body from the front edge back to BackZ. Both ends depend only on their own edge, so
// the strips join.
void Ledge::AddTop(MeshLists& to, const Edge& a, const Edge& b) const
{
    const Color32 behind = IsSinter(Style) ? Tones.Mid : Tones.StainAlt;
    const auto front = [&](const Edge& at) {
        // Where there is no crack the rock stays 0.02 below the outline, clear of surfaces laid at
        // the full height.
        return Vec3{at.X, at.Crack > 0.01f ? at.Top : at.Top - 0.02f, DepthAt(at, at.Top, at.Crack)};
    };
    const auto back = [&](const Edge& at) {
        return Vec3{at.X, front(at).Y + 0.12f * Noise(Seed + 0.4f * at.X, 2), BackZ};
    };
    const auto lip = [&](const Edge& at) { return at.Crack > 0.5f ? Tones.Dark : Tones.Accent; };
    AddQuad(to, {front(a), back(a), back(b), front(b)}, {lip(a), behind, behind, lip(b)});
}

// The edges of terraces, with water behind them.
void Ledge::AddRims(MeshLists& to, const Edge& a, float until, int rows) const
{
    // The whole number of the terrace at a height, counted by the depth below the top. A rim
    // belongs where that number changes from one row to the next.
    const auto terrace = [&](float y) { return FloorToInt(RockBody::Terrace(Style, a.X, a.Top - y, Seed)); };
    const auto height = [&](int row)
    { return Lerp(a.Foot, a.Top, static_cast<float>(row) / static_cast<float>(rows)); };
    // Starts at 1 since each row is compared with the one below it. The top row is left out, as is
    // what lies within 0.15 of the top.
    for (int row = 1; row < rows; ++row)
    {
        const float y = height(row);
        if (a.Top - y < 0.15f || terrace(height(row - 1)) == terrace(y))
            continue;
        // The rim juts out 0.16 from the rock. It is level and straight, taken from the left edge
        // alone, and reaches 0.02 past both sides to cover the seams.
        const float z = DepthAt(a, y, 0) - 0.16f;
        AddBox(to, {a.X - 0.02f, until + 0.02f}, {y - 0.05f, y + 0.03f}, {z, z + 0.4f}, Tones.Mid, Tones.Accent);
        // The water lies 0.002 above the box, and the stain below 0.005 in front of it; in the
        // same plane they would flicker.
        AddPool(to, {a.X, until}, y + 0.032f, {z + 0.06f, z + 0.36f});
        TrackMesh::Face(to, {a.X, y - 0.05f, z - 0.005f}, {a.X, y - 0.02f, z - 0.005f}, {until, y - 0.02f, z - 0.005f},
                        {until, y - 0.05f, z - 0.005f}, Tones.Stain);
    }
}

// Where that terrace begins, from above; none where the ledge is too low for it.
std::optional<Vec3> Ledge::BasinRim(const Edge& at, int terrace) const
{
    constexpr float Highest = 0.3f, Lowest = 0.12f; // below the top, over the ground
    const auto number = [&](float depth) { return RockBody::Terrace(Style, at.X, depth, Seed); };
    // Both are depths below the top: `high` is the upper end of the search, `low` the lower one.
    // The terrace number must not fall with depth, and the wanted one has to lie between the
    // numbers at both ends, or halving would settle on a place that means nothing.
    float high = Highest, low = at.Top - at.Foot - Lowest;
    const auto wanted = static_cast<float>(terrace);
    if (low <= high || number(high) > wanted || number(low) < wanted)
        return std::nullopt;
    // Keeps `high` above the terrace and `low` at or below its beginning. Ten halvings leave a
    // thousandth of the range: with a top at 2.4 over a foot at 0, the range from 0.3 to 2.28
    // shrinks to about 0.002.
    for (int i = 0; i < 10; ++i)
    {
        const float middle = (high + low) / 2;
        (number(middle) < wanted ? high : low) = middle;
    }
    // The depth is read 0.02 below the rim, on the side of the terrace that begins there, and then
    // brought 0.14 forward so that the rim overhangs.
    return Vec3{at.X, at.Top - low, DepthAt(at, at.Top - low - 0.02f, 0) - 0.14f};
}

// Basins one below the other, each with a rim that runs on along the ledge.
void Ledge::AddBasins(MeshLists& to, const Edge& a, const Edge& b) const
{
    // Offsets from a point on the rim: the lip is 0.105 high and leans out towards its upper edge,
    // its flat top is 0.07 deep, and the water runs on behind to 0.34, sinking by 0.01.
    constexpr Vec3 Up{0, 0.035f, 0}, Down{0, -0.07f, 0.02f}, Rim{0, 0, 0.07f}, Back{0, -0.01f, 0.34f};
    // Rounded outwards and taken from the left edge only. Numbers too many do no harm, as BasinRim
    // finds nothing for them.
    const int first = FloorToInt(RockBody::Terrace(Style, a.X, 0, Seed)),
              last = CeilToInt(RockBody::Terrace(Style, a.X, a.Top - a.Foot, Seed));
    for (int terrace = first; terrace <= last; ++terrace)
    {
        const auto from = BasinRim(a, terrace), until = BasinRim(b, terrace);
        // A rim needs both ends. Where one edge is too low for this terrace the basin stops at the
        // column before.
        if (!from || !until)
            continue;
        const Vec3 left = *from + Up, right = *until + Up;
        AddQuad(to, {*from + Down, left, right, *until + Down}, {Tones.Mid, Tones.Accent, Tones.Accent, Tones.Mid});
        TrackMesh::Face(to, left, left + Rim, right + Rim, right, Tones.Accent);
        TrackMesh::Face(to, left + Rim, left + Back, right + Back, right + Rim, Tones.StainAlt);
    }
}

// Steps of sinter at the ends of a ledge.
void Ledge::AddTerraces(MeshLists& to, Extent shoulder, bool risesAhead, int salt) const
{
    const float length = shoulder.To - shoulder.From;
    if (length < 0.6f)
        return;
    // A shoulder 3 long gets 5 steps of 0.6. Beyond 12 steps they grow longer instead of more
    // numerous.
    const int count = std::clamp(FloorToInt(length / 0.55f), 1, 12);
    for (int j = 0; j < count; ++j)
    {
        const auto edge = [&](int i)
        { return shoulder.From + length * static_cast<float>(i) / static_cast<float>(count); };
        const float from = edge(j), until = edge(j + 1), middle = (from + until) / 2, ground = GroundAt(middle);
        const float part = (middle - shoulder.From) / length;
        // Height at the middle of the step, between ground and deck. With ground at 0, a deck at 2
        // and 5 rising steps that gives 0.12, 0.52, 0.92, 1.32 and 1.72; the first is under 0.15
        // and is dropped below.
        const float y = Lerp(ground, Top, risesAhead ? part : 1 - part) - 0.08f;
        if (y - ground < 0.15f)
            continue;
        const float z = 2.35f + 0.2f * Noise(0.8f * middle + Seed, 1);
        AddBox(to, {from - 0.03f, until + 0.03f}, {y - 0.06f, y + 0.04f}, {z, BackZ - 0.2f}, Tones.Mid, Tones.Accent);
        if (Hash(salt + j, 31) < 0.35f)
            AddPool(to, {from + 0.05f, until - 0.05f}, y + 0.045f, {z + 0.1f, z + 0.6f});
    }
}

// Columns of steam rise from the gaps between floors and from floors at least 8 long. Without a
// material for steam there are none.
void Ledge::AddSteam(const std::vector<Extent>& floors) const
{
    if (!Site.Look.Materials->SteamMaterial)
        return;
    const auto add = [&](Vec3 at, const SteamFx::Column& column) {
        Site.Objects.All.emplace_back(
            &SteamFx::Add(Site.Course, at, Site.Look.Materials->SteamMaterial, column).Owner());
    };
    // Made signed before the subtraction, so that an empty list gives -1 and no gaps rather than a
    // huge number.
    const int gaps = static_cast<int>(floors.size()) - 1;
    for (int i = 0; i < gaps; ++i)
    {
        const auto at = static_cast<std::size_t>(i);
        add({(floors[at].To + floors[at + 1].From) / 2, Top - 0.9f, 3.1f}, {.Height = 2.2f,
                                                                            .FootRadius = 0.15f,
                                                                            .PuffRadius = 0.55f,
                                                                            .Drift = 0.35f,
                                                                            .Density = 0.8f,
                                                                            .Seed = Index * 23 + i});
    }
    // Goes on counting where the gaps stopped, which keeps the seeds of one ledge apart. Floors of
    // 10, 5 and 12 have gaps 0 and 1; the first floor gets 2, the short one none, the last 3.
    int number = gaps;
    for (const Extent& floor : floors)
        if (const float length = floor.To - floor.From; length >= 8)
        {
            add({floor.From + (0.3f + 0.4f * Hash(Index + number, 27)) * length, Top + 0.02f, 4.1f},
                {.Height = 1.4f,
                 .FootRadius = 0.1f,
                 .PuffRadius = 0.4f,
                 .Drift = 0.3f,
                 .Density = 0.6f,
                 .Seed = Index * 23 + number});
            ++number;
        }
}

// Gathers body, shelves and end steps in one mesh and spawns it once. Steam comes afterwards, as
// objects of its own.
void Ledge::Build()
{
    const std::vector<Extent> floors = FloorsOf(Deck);
    MeshLists rock;
    AddBody(rock);
    int piece = Index * 131;
    for (const Extent& floor : floors)
        LedgeShelf{Tones, Style, Top, Slab, Site.DeckFrontZ(), Seed}.Add(rock, floor, piece);
    if (Style == LedgeStyle::SinterR2)
    {
        AddTerraces(rock, {Outline.Along().From, Deck.Start}, true, 0);
        // AddTerraces makes at most 12 steps, so a salt of 17 keeps this end's hashes clear of the
        // other's 0 to 11, and the pools don't repeat.
        AddTerraces(rock, {Deck.End, Outline.Along().To}, false, 17);
    }
    const bool isSinter = IsSinter(Style);
    Site.Spawn("Route_NaturalLedge_" + std::to_string(Index), rock, isSinter ? Site.StairFace : Site.Ledge)
        .Get<MeshRenderer>()
        ->ReceivesShadows = !isSinter;
    if (isSinter)
        AddSteam(floors);
}

// Asks whether the deck starts inside an updraft of mist. The far end counts and the near one
// doesn't: for mist from 10 to 20, a deck starting at 20 is fed, one starting at 10 isn't.
bool IsMistFed(const Core::TrackProfile& profile, const Core::LedgeSpan& deck)
{
    for (std::size_t i = 0; i < profile.Updrafts().size(); ++i)
        if (const auto& mist = profile.Updrafts()[i];
            profile.IsMistUpdraft(static_cast<int>(i)) && mist.Start < deck.Start && deck.Start <= mist.End)
            return true;
    return false;
}
}

// Gaps decide before mist does: a deck with gaps becomes sinter even where mist feeds it. The
// prefab serves only as a switch here, and without it such a deck is treated as rock.
bool BuildShelf(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    if (!site.Look.IsOfLava())
        return false;
    const bool isRich = site.Look.IzlandaR2Views;
    if (deck.HasGaps() && site.Look.Routes->SinterShelfPrefab) // hot springs have left sinter there
        Ledge{site, deck, index, isRich ? LedgeStyle::SinterR2 : LedgeStyle::Sinter, 0.45f, true}.Build();
    else
        Ledge{
            site,
            deck,
            index,
            !IsMistFed(site.Profile, deck) ? LedgeStyle::LavaRock : isRich ? LedgeStyle::WetRockR2 : LedgeStyle::WetRock,
            0.6f,
            true}
            .Build();
    return true;
}

// Makes the arch from a grid of columns and rows whose lower edge follows the opening. A world
// with a prefab for the arch gets false, and no mesh.
bool BuildArch(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    constexpr float Crown = 0.75f; // thickness of the rock in the middle
    constexpr float Leg = 0.35f;   // how much of the width both legs have at their feet, beyond the deck
    constexpr int Rows = 7;
    if (!site.Look.IsOfLava() || site.Look.Routes->LavaArchPrefab)
        return false;
    const LedgeTones tones = CrustTones(site.Look, LavaTones);
    const float top = deck.TopY, seed = static_cast<float>(index) * 3.7f, length = deck.End - deck.Start;
    // The rock reaches 1.4 beyond the deck at both ends.
    const float middle = (deck.Start + deck.End) / 2, from = deck.Start - Leg * 4, to = deck.End + Leg * 4;
    MeshLists arch;
    int piece = index * 131;
    LedgeShelf{tones, LedgeStyle::LavaRock, top, 0.5f, site.DeckFrontZ(), seed}.Add(arch, {deck.Start, deck.End},
                                                                                    piece);

    // From the rock's lower edge up; in the opening that edge is a curve.
    const auto foot = [&](float x)
    {
        const float ground = site.Profile.HeightAt(x) - 0.3f;
        // 0 in the middle, 1 where the opening ends, at 0.46 of the length to either side. A deck
        // 10 long has its opening end at 4.6 and its rock at 6.4, which leaves legs 1.8 wide.
        const float aside = std::min(std::abs(x - middle) / (0.46f * length), 1.0f);
        // A quarter of an ellipse: flat at the crown, steep at the legs. With top 4 and ground 0
        // the edge is at 3.25 in the middle, at 2.6 for an `aside` of 0.6, and at 1.95 for 0.8.
        const float curve = 1 - std::sqrt(std::max(0.0f, 1 - aside * aside));
        return aside >= 1 ? ground : std::max(ground, top - Crown - (top - Crown - ground) * curve);
    };
    const int columns = std::max(8, CeilToInt((to - from) / 0.4f));
    const auto point = [&](int column, int row)
    {
        const float x = Lerp(from, to, static_cast<float>(column) / static_cast<float>(columns));
        const float high = x < deck.Start || x > deck.End ? top - 0.5f - 0.6f * Noise(0.7f * x, seed) : top - 0.02f;
        // Beyond the deck the ground can be higher than the lowered shoulder. Taking the smaller
        // value flattens such a column to nothing instead of turning it upside down.
        const float y = Lerp(std::min(foot(x), high), high, static_cast<float>(row) / Rows);
        return Vec3{x, y, RockBody::DepthAt(LedgeStyle::LavaRock, {x, y}, top, 0, seed)};
    };
    const auto color = [&](Vec3 p) { return RockBody::ColorAt(tones, LedgeStyle::LavaRock, {p.X, p.Y}, top, 0, seed); };
    const Vec3 deep{0, 0.1f, 1.8f};
    for (int i = 0; i < columns; ++i)
    {
        for (int row = 0; row < Rows; ++row)
        {
            const Vec3 a = point(i, row), b = point(i, row + 1), c = point(i + 1, row + 1), d = point(i + 1, row);
            AddQuad(arch, {a, b, c, d}, {color(a), color(b), color(c), color(d)});
        }
        const Vec3 a = point(i, 0), b = point(i + 1, 0);
        // The underside of the opening, wound the other way round from the strip on top, since it
        // is seen from below.
        AddQuad(arch, {a, b, b + deep, a + deep}, {tones.Dark, tones.Dark, tones.Deep, tones.Deep});
        const Vec3 c = point(i, Rows), d = point(i + 1, Rows);
        AddQuad(arch, {c, c + deep, d + deep, d}, {tones.Accent, tones.StainAlt, tones.StainAlt, tones.Accent});
    }
    site.Spawn("Route_BasaltArch_" + std::to_string(index), arch, site.Ledge);
    return true;
}

// Lava rock even where mist falls, with a thinner slab and no boulders at its foot.
bool BuildAshPath(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    if (!site.Look.IsOfLava())
        return false;
    Ledge{site, deck, index, LedgeStyle::LavaRock, 0.36f, false}.Build();
    return true;
}
}
