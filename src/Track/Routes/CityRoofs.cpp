/*
 * Builds one roof over the course as a bazaar, a palace or a house. Build fills a Roof with the
 * measures of the deck and picks the kind from the look and the deck's middle; the chosen function
 * adds its shapes to the one mesh in Roof, which Build then spawns. Palaces and houses share the
 * slope of AddPitch, and whatever is laid on it must follow the same line. Front is the lower z:
 * walls stand back from the eaves, which leaves room to run below.
 */
#include "Track/Routes/CityRoofs.h"

#include "Core/Track/TrackProfile.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Routes/StreetLights.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track::CityRoofs
{
using namespace CoursePalette;
using TrackMesh::AddBox;

namespace
{
// What all kinds of roofs are built from.
struct Roof
{
    // Site and Deck must stay first, because the defaults further down read them and members are
    // set in order of declaration. Both are references and must outlive the Roof.
    const RouteSite& Site;
    const Core::LedgeSpan& Deck;
    MeshLists Mesh;
    // The lower end counts, so that walls reach the ground at both.
    float Ground = std::min(Site.Profile.HeightAt(Deck.Start), Site.Profile.HeightAt(Deck.End));
    float Top = Deck.TopY;
    float FrontZ = Site.DeckFrontZ();
    float Back = Site.HalfWidth;

    void Box(Extent x, Extent y, Extent z, Color32 all) { AddBox(Mesh, x, y, z, all); }
    void Box(Extent x, Extent y, Extent z, Color32 side, Color32 top) { AddBox(Mesh, x, y, z, side, top); }

    // What leans out from a wall to the eaves, its head at a height and depth. So far below the roof its foot is, but
    // above the heads of those who run below.
    void Brace(float x, float wallZ, float roof, float down, Vec2 head, Color32 color)
    {
        constexpr float HeadRoom = 1.6f;
        constexpr float Wide = 0.05f, High = 0.06f;
        // With ground at 0 and down at 1.1, a roof at 4 m puts the foot at 2.9 m, and one at 2.5 m
        // lifts it to the head room of 1.6 m. Under a roof at 1.8 m the last limit wins over head
        // room: the foot is at 1.4 m, so that the brace still rises to its head.
        const float foot = std::min(std::max(Ground + HeadRoom, roof - down), roof - 0.4f);
        const auto at = [&](float side, float up, bool isHead) {
            return isHead ? Vec3{x + side, head.X + up, head.Y} : Vec3{x + side, foot + up, wallZ};
        };
        // The first corner is repeated so that four sheets close the beam all round; its two ends
        // stay open, at the wall and the eaves.
        constexpr Vec2 Corners[] = {{-Wide, -High}, {-Wide, High}, {Wide, High}, {Wide, -High}, {-Wide, -High}};
        for (int i = 0; i < 4; ++i)
        {
            const Vec2 a = Corners[i], b = Corners[i + 1];
            TrackMesh::Sheet(Mesh, {at(a.X, a.Y, false), at(a.X, a.Y, true), at(b.X, b.Y, true), at(b.X, b.Y, false)},
                             color);
        }
    }
};

// ---- Bazaars

void AddDome(MeshLists& to, Vec3 foot, float radius)
{
    // Ten segments of 0.2 Pi make a full turn, and three bands of Pi / 6 the quarter from rim to
    // crown, so counts and angles must change together.
    constexpr int Segments = 10, Bands = 3;
    constexpr float Drum = 0.45f;
    const auto at = [&](float out, float angle, float up) {
        return foot + Vec3{out * std::cos(angle), up, out * std::sin(angle)};
    };
    for (int i = 0; i < Segments; ++i)
    {
        const float a = Pi * (-0.5f + 0.2f * static_cast<float>(i)), b = a + 0.2f * Pi;
        const float wall = 1.05f * radius;
        TrackMesh::Face(to, at(wall, a, 0), at(wall, a, Drum), at(wall, b, Drum), at(wall, b, 0), BazaarStone);
        for (int band = 0; band < Bands; ++band)
        {
            const float low = static_cast<float>(band) * Pi / 6, high = low + Pi / 6;
            const auto on = [&](float angle, float up)
            { return at(radius * std::cos(up), angle, Drum + 0.8f * radius * std::sin(up)); };
            TrackMesh::Face(to, on(a, low), on(a, high), on(b, high), on(b, low), band == 0 ? LeadDark : Lead);
        }
    }
    const float tip = foot.Y + Drum + 0.8f * radius;
    AddBox(to, Around(foot.X, 0.04f), {tip, tip + 0.45f}, Around(foot.Z, 0.04f), Iron);
}

// The height is a level, not a length from the ground. The opening starts at x and is 1.6 m wide,
// with the piers outside it on both sides.
void AddMarketBay(Roof& r, float x, float height, float z)
{
    constexpr Color32 Board{95, 125, 102, 255};
    const float width = 1.6f, g = r.Ground, h = height;
    const Color32 pier = MixExactly(BazaarStone, BazaarShade, 0.25f);
    r.Box({x, x + width}, {g, h}, {z - 0.06f, z}, BazaarShade);
    r.Box({x + 0.12f, x + 1.48f}, {g + 0.1f, h - 0.55f}, {z - 0.07f, z - 0.05f}, BazaarGlow);
    for (const float side : {x - 0.2f, x + width})
        r.Box({side, side + 0.2f}, {g, h + 0.1f}, {z - 0.45f, z}, pier);
    r.Box({x, x + width}, {h - 0.5f, h}, {z - 0.1f, z - 0.06f}, Board);
    r.Box({x - 0.24f, x + 1.84f}, {h, h + 0.26f}, {z - 0.5f, z}, BazaarBrick);
    r.Box({x - 0.1f, x + 1.7f}, {h + 0.26f, h + 0.36f}, {z - 0.8f, z}, Awning);
    for (int i = 0; i < 3; ++i)
    {
        const float sack = x + 0.15f + 0.48f * static_cast<float>(i);
        r.Box({sack, sack + 0.35f}, {g, g + (i == 1 ? 0.4f : 0.32f)}, {z - 0.42f, z - 0.12f},
              i == 1 ? Awning : BazaarBrick, BazaarStone);
    }
}

// Lead on stone, with domes behind, over a row of market stalls.
void AddBazaar(Roof& r)
{
    const float start = r.Deck.Start, end = r.Deck.End, under = r.Top - 0.22f, z = std::max(0.55f * r.Back, 2.6f);
    const Extent along{start - 0.3f, end + 0.3f}, wall{start + 0.2f, end - 0.2f};
    r.Box(along, {under, r.Top}, {r.FrontZ - 0.25f, r.Back + 0.6f}, BazaarStone, r.Site.Worn(Lead));
    for (float x = start + 0.9f; x < end; x += 1.8f)
        r.Box({x, x + 0.06f}, {r.Top + 0.001f, r.Top + 0.03f}, {r.FrontZ - 0.2f, r.Back + 0.5f}, LeadDark);
    r.Box(wall, {r.Ground - 0.5f, under}, {z, r.Back + 0.5f}, BazaarStone);
    for (float y = r.Ground + 0.7f; y < under - 0.3f; ++y)
        r.Box(wall, {y, y + 0.14f}, {z - 0.04f, z}, BazaarBrick);
    // A stall is 2.3 m high, or lower where it must leave 0.6 m under the roof for its lintel and
    // awning, which need 0.36 m. With 2.5 m below the roof it is 1.9 m.
    for (float x = start + 1; x + 1.6f < end - 0.4f; x += 3.2f)
        AddMarketBay(r, x, r.Ground + std::min(under - r.Ground - 0.6f, 2.3f), z);

    const Vec2 head{under - 0.24f, r.FrontZ - 0.05f};
    // The bays take the same step of 3.2 m, so braces fall in the gaps: from the start, the first
    // bay covers 0.8 to 2.8 m with its piers, and braces stand at 0.4 and 3.6 m.
    for (float x = start + 0.4f; x < end; x += 3.2f)
        r.Brace(x, z, under, 1.1f, head, BazaarShade);
    r.Brace(end - 0.4f, z, under, 1.1f, head, BazaarShade);
    r.Box(along, {under - 0.23f, under}, {r.FrontZ - 0.25f, r.FrontZ + 0.15f}, BazaarStone);
    r.Box(along, {under - 0.27f, under - 0.23f}, {r.FrontZ - 0.2f, r.FrontZ + 0.15f}, BazaarShade);
    for (float x = start - 0.2f; x < end + 0.2f; x += 0.5f)
        r.Box({x, x + 0.2f}, {under - 0.4f, under - 0.27f}, {r.FrontZ - 0.2f, r.FrontZ + 0.1f}, BazaarStone);
    // The drum's radius is 1.21 m, so its front lies 0.69 m behind Back, just clear of the roof's
    // edge at 0.6 m.
    for (float x = start + 1.6f; x < end - 1; x += 3.2f)
        AddDome(r.Mesh, {x, r.Top, r.Back + 1.9f}, 1.15f);
}

// ---- Pitched roofs

struct Pitch
{
    Color32 Front;
    Color32 Back;
    Color32 Eave;
    Color32 Soffit;
    // Palace and house end their walls this far below the roof too, so that wall and soffit meet.
    float Board;    // how far the eaves' board reaches below the roof
    float Ridge;    // half its width
    float RidgeTop; // over the roof
};

// A slope towards the camera that one runs on, and one behind the ridge.
void AddPitch(Roof& r, const Pitch& pitch, float wallZ)
{
    const Extent x{r.Deck.Start - 0.3f, r.Deck.End + 0.3f};
    const float eave = r.FrontZ - 0.3f, ridge = 0.5f * r.Back, top = r.Top, back = r.Back + 0.6f;
    const float bottom = top - pitch.Board;
    // The slope rises just 0.18 m, from 0.06 below Top to 0.12 above it, so it stays near the
    // level of the deck.
    TrackMesh::Face(r.Mesh, {x.From, top - 0.06f, eave}, {x.From, top + 0.12f, ridge}, {x.To, top + 0.12f, ridge},
                    {x.To, top - 0.06f, eave}, r.Site.Worn(pitch.Front));
    TrackMesh::Face(r.Mesh, {x.From, top + 0.12f, ridge}, {x.From, top - 0.1f, back}, {x.To, top - 0.1f, back},
                    {x.To, top + 0.12f, ridge}, pitch.Back);
    r.Box(x, {top + 0.1f, top + pitch.RidgeTop}, Around(ridge, pitch.Ridge), pitch.Back);
    r.Box(x, {bottom, top - 0.06f}, {eave - 0.03f, eave + 0.06f}, pitch.Eave);
    // The corners run the other way round than on the slopes, so that this face looks down.
    TrackMesh::Face(r.Mesh, {x.From, bottom, eave}, {x.To, bottom, eave}, {x.To, bottom, wallZ},
                    {x.From, bottom, wallZ}, pitch.Soffit);
}

// Strips up the slope: battens between tiles, or rolls of lead.
void AddBattens(Roof& r, float first, float spacing, float width, Color32 color)
{
    // The same line from eave to ridge as in AddPitch, raised by 1 cm so that strips do not sink
    // into the roof. Change both together.
    const float eave = r.FrontZ - 0.3f, ridge = 0.5f * r.Back, low = r.Top - 0.05f, high = r.Top + 0.13f;
    for (float x = first; x < r.Deck.End + 0.3f; x += spacing)
        TrackMesh::Face(r.Mesh, {x, low, eave}, {x, high, ridge}, {x + width, high, ridge}, {x + width, low, eave},
                        color);
}

// ---- Palaces

void AddArch(Roof& r, float x, float y, float z)
{
    constexpr int Segments = 6;
    // Inner is half the width of the window's glass and Outer that of its frame, so the arch
    // carries on the sides of the boxes in AddPalaceWindows.
    constexpr float Inner = 0.5f, Outer = 0.62f;
    const auto at = [&](int i, float radius, float depth)
    {
        const float angle = Pi * static_cast<float>(i) / Segments;
        return Vec3{x + radius * std::cos(angle), y + radius * std::sin(angle), depth};
    };
    for (int i = 0; i < Segments; ++i)
    {
        AddTriangle(r.Mesh, {x, y, z - 0.07f}, at(i + 1, Inner, z - 0.07f), at(i, Inner, z - 0.07f), PalaceGlass);
        TrackMesh::Face(r.Mesh, at(i, Inner, z - 0.06f), at(i + 1, Inner, z - 0.06f), at(i + 1, Outer, z - 0.06f),
                        at(i, Outer, z - 0.06f), Cornice);
    }
}

void AddPalaceWindows(Roof& r, float z)
{
    const float start = r.Deck.Start, end = r.Deck.End, length = end - start;
    // For a deck of 10 m, 9.2 / 2.8 rounds to 3 bays of 3.07 m. Bays are at least 2.4 m wide;
    // where that limit applies, the loop's end decides how many windows fit.
    const int count = std::max(1, RoundHalfEvenToInt(static_cast<double>((length - 0.8f) / 2.8f)));
    const float bay = std::max((length - 0.8f) / static_cast<float>(count), 2.4f);
    constexpr float Lowest = 0.8f; // window
    // The 1.3 m below the roof are for the arch: its keystone reaches 0.7 m up, to where the
    // cornice begins.
    const float arch = std::min(r.Top - 1.3f, r.Ground + 2.6f);
    const float sill = std::min(r.Ground + 0.9f, arch - Lowest); // under a low roof it reaches to the ground
    // A roof 2.5 m above the ground has its arch at 1.2 m and sill at 0.4 m. Below 2.1 m the sill
    // would sink into the ground, so there are no windows.
    if (sill < r.Ground)
        return;
    for (float x = start + 0.4f + bay / 2; x < end - 0.4f; x += bay)
    {
        r.Box(Around(x, 0.62f), {sill - 0.08f, arch + 0.12f}, {z - 0.05f, z}, Cornice);
        r.Box(Around(x, 0.5f), {sill, arch}, {z - 0.07f, z - 0.05f}, PalaceGlass);
        AddArch(r, x, arch, z);
        r.Box(Around(x, 0.09f), {arch + 0.48f, arch + 0.7f}, {z - 0.1f, z - 0.04f}, PalaceStone);
        r.Box(Around(x, 0.7f), {sill - 0.16f, sill - 0.06f}, {z - 0.16f, z}, Cornice);
        // The loop's own test, one bay ahead: a pilaster stands only where another window follows.
        if (x + bay < end - 0.4f)
            r.Box(Around(x + bay / 2, 0.16f), {r.Ground - 0.3f, r.Top - 0.62f}, {z - 0.1f, z}, Cornice);
    }
}

void AddPalace(Roof& r)
{
    const float start = r.Deck.Start, end = r.Deck.End, top = r.Top, g = r.Ground;
    const float z = Lanes::DeepLaneBackZ, back = r.Back + 0.5f;
    const Extent wall{start + 0.2f, end - 0.2f};
    AddPitch(r, {RoofLead, RoofLeadDark, PalaceStone, PalaceShade, 0.24f, 0.08f, 0.18f}, z);
    AddBattens(r, start + 0.15f, 0.9f, 0.04f, RoofLeadDark);

    r.Box(wall, {g - 0.5f, top - 0.24f}, {z, back}, PalaceStone);
    r.Box({start + 0.05f, end - 0.05f}, {top - 0.62f, top - 0.4f}, {z - 0.3f, z}, Cornice);
    for (const float x : {start + 0.05f, end - 0.35f})
        r.Box({x, x + 0.3f}, {top - 0.62f, top - 0.4f}, {z - 0.3f, back}, Cornice);
    for (float y = g + 0.5f; y < g + 3.2f && y < top - 1.4f; y += 0.5f)
    {
        r.Box(wall, {y, y + 0.04f}, {z - 0.03f, z}, PalaceShade);
        for (const float x : {start + 0.19f, end - 0.19f})
            r.Box(Around(x, 0.015f), {y, y + 0.04f}, {z, back}, PalaceShade);
    }
    for (const float x : {wall.From, wall.To})
    {
        r.Box(Around(x, 0.22f), {g - 0.5f, top - 0.62f}, {z - 0.14f, z + 0.3f}, Cornice);
        r.Box(Around(x, 0.28f), {top - 0.8f, top - 0.62f}, {z - 0.2f, z + 0.36f}, PalaceShade, Cornice);
    }
    AddPalaceWindows(r, z);

    // The balusters start 0.1 m below Top because the rear slope falls away towards that height.
    for (float x = start + 0.3f; x < end - 0.2f; x += 0.32f)
        r.Box(Around(x, 0.05f), {top - 0.1f, top + 0.55f}, {r.Back + 0.35f, r.Back + 0.45f}, PalaceStone);
    r.Box(wall, {top + 0.55f, top + 0.66f}, {r.Back + 0.3f, r.Back + 0.5f}, Cornice);
    for (float x = start + 1; x < end - 0.6f; x += 3)
    {
        const float urn = r.Back + 0.4f;
        r.Box(Around(x, 0.16f), {top + 0.66f, top + 0.76f}, Around(urn, 0.16f), Cornice);
        r.Box(Around(x, 0.13f), {top + 0.76f, top + 1.06f}, Around(urn, 0.13f), PalaceStone);
        r.Box(Around(x, 0.05f), {top + 1.06f, top + 1.18f}, Around(urn, 0.05f), PalaceShade);
    }
}

// ---- Houses

void AddShopFront(Roof& r, Extent x, float height, float z, float chance)
{
    const float g = r.Ground, middle = x.Middle();
    // Thirds of the chance: 0.2 is shut, 0.5 is lit and 0.9 has dark glass.
    const int kind = TruncateToInt(chance * 3);
    if (kind == 0) // shut
    {
        r.Box(x, {g, height}, {z - 0.06f, z}, ShutterC);
        for (float y = g + 0.14f; y < height; y += 0.14f)
            r.Box(x, {y, y + 0.03f}, {z - 0.08f, z - 0.06f}, Lighten(ShutterC, 0.35f), ShutterC);
        return;
    }
    const Extent window = x.Wider(-0.1f);
    r.Box(x, {g, height}, {z - 0.07f, z}, ShopFrame);
    r.Box(window, {g + 0.45f, height - 0.12f}, {z - 0.09f, z - 0.07f}, kind == 1 ? ShopGlow : GlassDark, GlassDark);
    r.Box(window, {height - 0.55f, height - 0.5f}, {z - 0.11f, z - 0.09f}, ShopFrame);
    r.Box(Around(middle, 0.03f), {g + 0.45f, height - 0.12f}, {z - 0.11f, z - 0.09f}, ShopFrame);
}

void AddShops(Roof& r, int index, float z)
{
    const float start = r.Deck.Start, end = r.Deck.End, top = r.Top, g = r.Ground;
    // A level like g: 2.2 m over the ground, or 1.3 m below a low roof, which leaves room for the
    // sign and cornice.
    const float height = g + std::min(top - g - 1.3f, 2.2f);
    const Vec2 head{top - 0.28f, std::max(r.FrontZ + 0.2f, 0.6f)};
    float x = start + 0.35f;
    for (int shop = 0; x < end - 1.6f; ++shop)
    {
        // The hashes below take this seed with different second arguments for width, kind and
        // awning, so a house comes out the same each time it is built.
        const float seed = start + static_cast<float>(shop);
        // The last shop takes only what is left, up to 0.35 m before the end.
        const float width = std::min(Hash(seed, 3) + 2.4f, end - 0.35f - x);
        // The loop goes on while more than 1.6 m remain, which can leave as little as 1.25 m to
        // use; a shop that narrow is not built.
        if (width < 1.4f)
            return;
        const Extent front{x + 0.3f, x + width - 0.16f};
        r.Box(Around(x, 0.14f), {g, top - 0.58f}, {z - 0.1f, z}, Cornice);
        AddShopFront(r, front, height, z, Hash(seed, 5));
        r.Box(front.Wider(0.05f), {height + 0.06f, height + 0.4f}, {z - 0.1f, z},
              SignTones[static_cast<std::size_t>(index + shop) % 4]);
        // The awning's tone moves on by 3 and the sign's by 1, so their pairing changes from shop
        // to shop.
        if (Hash(seed, 7) < 0.55f)
            StreetLights::AddAwning(r.Mesh, front, height + 0.04f, z,
                                    AwnTones[static_cast<std::size_t>(index + 3 * shop) % 4]);
        r.Brace(x, z, top, 1.05f, head, EaveWood);
        x += width;
    }
}

void AddHouse(Roof& r, int index)
{
    const float start = r.Deck.Start, end = r.Deck.End, length = end - start, top = r.Top, g = r.Ground;
    const float z = Lanes::DeepLaneBackZ;
    // Index 2, 5, 8 and so on get lead, the others tiles.
    const bool isLead = index % 3 == 2;
    const Color32 tile = isLead ? RoofLead : RoofTile, ridge = isLead ? RoofLeadDark : RoofRidge;
    AddPitch(r, {tile, ridge, EaveWood, MixExactly(EaveWood, Shop, 0.3f), 0.26f, 0.1f, 0.2f}, z);
    const Color32 seam = Mix(r.Site.Worn(tile), ridge, 0.7f);
    AddBattens(r, start - 0.14f, 0.32f, 0.05f, seam);
    const float eave = r.FrontZ - 0.3f, run = 0.5f * r.Back - eave;
    for (int i = 1; i < 5; ++i)
    {
        // Lines across the slope, 12 mm above it. Height and depth repeat the slope of AddPitch
        // and must change with it: at part 0.4 the line lies 0.024 m above Top.
        const float part = static_cast<float>(i) / 5, y = top - 0.06f + 0.18f * part + 0.012f, at = eave + run * part;
        TrackMesh::Face(r.Mesh, {start - 0.3f, y, at}, {start - 0.3f, y + 0.01f, at + 0.06f},
                        {end + 0.3f, y + 0.01f, at + 0.06f}, {end + 0.3f, y, at}, seam);
    }

    // From the street one sees the ends of the tiles.
    int row = 0;
    for (float x = start - 0.3f; x < end + 0.2f; x += 0.4f, ++row)
        r.Box({x, std::min(x + 0.34f, end + 0.3f)}, {top - 0.19f, top}, {eave - 0.09f, eave + 0.05f},
              row % 2 == 0 ? tile : Mix(tile, ridge, 0.5f), r.Site.Worn(tile));

    r.Box({start + 0.2f, end - 0.2f}, {g - 0.5f, top - 0.26f}, {z, r.Back + 0.5f},
          FacadeTones[static_cast<std::size_t>(Hash(start) * 4) % 4]);
    r.Box({start + 0.1f, end - 0.1f}, {top - 0.58f, top - 0.4f}, {z - 0.28f, z}, Cornice);
    for (float x = start + 0.3f; x < end - 0.3f; x += 0.3f)
        r.Box({x, x + 0.12f}, {top - 0.68f, top - 0.58f}, {z - 0.16f, z}, CorniceShade);
    AddShops(r, index, z);
    for (const float x : {start + 0.2f, end - 0.5f})
        for (float y = g; y < top - 0.8f; y += 0.6f)
            r.Box({x, x + 0.3f}, {y, y + 0.42f}, {z - 0.05f, r.Back + 0.5f}, Cornice);
    for (const float part : {0.3f, 0.72f})
    {
        const float x = start + part * length, back = r.Back;
        // Stacks start at the lowest height of the rear slope, so that no gap opens under them.
        r.Box({x, x + 0.6f}, {top - 0.1f, top + 1.2f}, {back - 0.1f, back + 0.45f}, Chimney);
        r.Box({x - 0.1f, x + 0.7f}, {top + 1.2f, top + 1.32f}, {back - 0.2f, back + 0.55f}, Cornice);
        r.Box({x + 0.2f, x + 0.4f}, {top + 1.32f, top + 1.55f}, {back + 0.08f, back + 0.28f}, RoofRidge);
    }
}

bool IsPalace(const RouteSite& site, float x)
{
    // The spans are shares of the course: 100 m along a course of 400 m is looked up as 0.25.
    return site.Look.BogazRules && InSpans(site.Look.Routes->PalaceRoofSpans, x / site.Profile.Length());
}
}

bool Build(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    Roof roof{site, deck, {}};
    // This comes first, so a look with BazaarRoof has no palaces, whatever its spans say.
    if (site.Look.Routes->BazaarRoof)
        AddBazaar(roof);
    else if (IsPalace(site, (deck.Start + deck.End) / 2))
        AddPalace(roof);
    else
        AddHouse(roof, index);
    site.Spawn("Route_Roof_" + std::to_string(index), roof.Mesh, site.Paintwork());
    return true;
}
}
