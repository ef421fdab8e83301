/*
 * Builds the walkable top and overhanging lip of a deck as a strip of short segments. For each
 * boundary an edge is worked out from the height above the ground and from noise; segments join
 * two such edges, and caps close both ends. Where the ground comes close to the deck, the lip
 * draws back to the body and thins out. Ice also gets icicles and veins, chosen by a piece number
 * that the caller carries from one floor to the next.
 */
#include "Track/Routes/SnowShelf.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Routes/LedgeShelf.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track
{
using namespace CoursePalette;

Color32 SnowShelf::Walk() const
{
    return Style == SnowStyle::Ice ? IceLit : SnowLit;
}
Color32 SnowShelf::Lip() const
{
    return Style == SnowStyle::Ice ? IceMid : Style == SnowStyle::Snow ? SnowMid : Mix(SnowLit, SnowCool, 0.45f);
}
Color32 SnowShelf::Deep() const
{
    return Style == SnowStyle::Ice ? IceDeep : SnowDeep;
}

// Raises piece once for each segment. An extent of 1 m gives three of them, and an empty one still
// gives one.
void SnowShelf::Add(MeshLists& to, Extent along, int& piece) const
{
    constexpr float LongestSegment = 0.35f;
    const int count = std::max(1, CeilToInt((along.To - along.From) / LongestSegment));
    Edge a = EdgeAt(along.From);
    AddCap(to, a);
    for (int i = 1; i <= count; ++i, ++piece)
    {
        const Edge b = EdgeAt(Lerp(along.From, along.To, static_cast<float>(i) / static_cast<float>(count)));
        AddSegment(to, a, b);
        if (Style == SnowStyle::Ice)
            AddIce(to, a, b, piece);
        a = b;
    }
    // The loop has left the last edge in a, so this closes the far end.
    AddCap(to, a);
}

// How far the lip hangs down: the thickness wanted by the style, cut to the room below, then
// scaled by how open the edge is. With 0.6 wanted, room for 0.4 and an opening of 0.5 it is 0.27.
float SnowShelf::HangAt(float x, float open) const
{
    const float hang = Style == SnowStyle::Drift ? std::min(0.9f * Slab, 0.45f * Noise(0.12f * x + Seed, 5.3f) + 0.25f)
                       : Style == SnowStyle::Ice
                           ? Slab * (0.6f + 0.8f * Clamp01(1.2f * Noise(0.12f * x + Seed, 9.1f) - 0.1f))
                           : Slab * std::min(1.0f, 0.35f * Noise(0.45f * x + Seed, 9.1f) + 0.5f);
    constexpr float Least = 0.14f;
    // The floor of 0.14 holds even where there is less room, so the lip keeps some thickness.
    const float room = std::max(RoomToHang(Top, Below.HeightAt(x), FrontZ), Least);
    return Lerp(Least, std::min(hang, room), open);
}

SnowShelf::Edge SnowShelf::EdgeAt(float x) const
{
    const bool isDrift = Style == SnowStyle::Drift;
    // It draws back only where both ways meet.
    const float above = Top - Below.HeightAt(x), open = SmoothStep(0.05f, 0.4f, above);
    // Bulges start where the ground is more than 2.2 m below, so they stay out of low places.
    const float lump = SmoothStep(2.2f, 2.8f, above) *
                       (isDrift                   ? 0.18f
                        : Style == SnowStyle::Ice ? 0.16f
                                                  : 0.12f) *
                       SmoothStep(0.58f, 0.72f, Noise(0.14f * x + 0.7f * Seed, 1.9f));
    const float dip =
        (isDrift ? 0.3f : 0.2f) * SmoothStep(0.45f, 0.75f, Noise(Seed + (isDrift ? 0.12f : 0.2f) * x, 4.4f));
    // A closed edge ends just in front of the body, an open one near the front of the deck; a
    // bulge moves either further forward.
    const float z = Lerp(BodyZ - 0.05f, FrontZ - 0.18f * Noise(0.35f * x + Seed, 3), open) - lump;
    const bool isIce = Style == SnowStyle::Ice && Noise(0.3f * x + Seed, 6.6f) > 0.48f; // elsewhere snow lies on it
    return {x, open, z, z - 0.12f * open - 0.6f * lump, lump + HangAt(x, open), open * dip, isIce ? IceCool : SnowCool};
}

// Goes round the lip from bevel to front and underside, then over the walk. The dip of the rim is
// levelled out within 0.4 m, and behind that the walk is flat at Top.
void SnowShelf::AddSegment(MeshLists& to, const Edge& a, const Edge& b) const
{
    const Color32 walk = Walk(), lip = Lip(), deep = Deep();
    const float under = Under(), inner = InnerZ(), back = BackZ();
    const auto rim = [&](const Edge& e) { return Vec3{e.X, Top - e.Dip, e.Z}; };
    const auto bevel = [&](const Edge& e) { return Vec3{e.X, Top - 0.45f * e.Drop, e.Outer}; };
    const auto low = [&](const Edge& e) { return Vec3{e.X, Top - e.Drop, e.Z + 0.04f}; };
    const auto walkFrom = [&](const Edge& e) { return Vec3{e.X, Top, e.Z + 0.4f}; };
    AddQuad(to, {bevel(a), rim(a), rim(b), bevel(b)}, {lip, walk, walk, lip});
    AddQuad(to, {low(a), bevel(a), bevel(b), low(b)}, {a.Side, lip, lip, b.Side});
    AddQuad(to, {low(a), low(b), {b.X, under, inner}, {a.X, under, inner}}, {a.Side, b.Side, deep, deep});
    TrackMesh::Face(to, rim(a), walkFrom(a), walkFrom(b), rim(b), walk);
    TrackMesh::Face(to, walkFrom(a), {a.X, Top, back}, {b.X, Top, back}, walkFrom(b), walk);
}

// Icicles, and veins in what one runs on.
void SnowShelf::AddIce(MeshLists& to, const Edge& a, const Edge& b, int piece) const
{
    // Where the lip is drawing back there is no free edge to hang from.
    if (a.Open < 0.99f || b.Open < 0.99f)
        return;
    // Returns after an icicle, so a segment has that or a vein, never both. A noise of 0.78 makes
    // the first factor of the length 1. The root starts 0.03 above the lower edge to sit inside
    // the ice.
    if (const float many = Noise(0.42f * a.X + 1.7f * Seed, 5.5f); many > 0.56f && Hash(piece, 41) < 0.8f)
        return TrackMesh::AddIcicle(to, {Lerp(a.X, b.X, 0.7f * Hash(piece, 42)), Top - a.Drop + 0.03f, a.Z + 0.06f},
                                    0.05f * Hash(piece, 44) + 0.05f,
                                    ((many - 0.56f) * 0.6f / 0.44f + 0.7f) * (0.45f * Hash(piece, 43) + 0.2f), IceMid,
                                    IceLit);
    if (Hash(piece, 45) < 0.3f)
        if (const float z = 2.6f * Hash(piece, 46); z - 1.2f > a.Z)
            TrackMesh::AddBox(to, {a.X, b.X + 0.25f}, {Top, Top + 0.01f}, {z - 1.2f, z - 0.95f}, IceVein);
}

void SnowShelf::AddCap(MeshLists& to, const Edge& at) const
{
    const Color32 walk = Walk(), deep = Deep();
    const Vec3 lip{at.X, Top, at.Z}, low{at.X, Top - at.Drop, at.Z + 0.04f}, inner{at.X, Under(), InnerZ()},
        back{at.X, Top, BackZ()};
    AddQuad(to, {lip, low, inner, back}, {walk, deep, deep, walk});
}
}
