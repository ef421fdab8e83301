/*
 * Builds a ledge as a closed skin of short segments between a lip in front and the rock behind.
 * The outline at any x comes from noise of x and the seed, so neighbouring segments meet exactly
 * and a stretch can be built on its own. Each segment then gets details of its style, chosen by
 * hashes of a running piece number, and a cap closes either end of the stretch. Details lie a few
 * centimetres before or above the skin, as they would flicker in its plane.
 */
#include "Track/Routes/LedgeShelf.h"

#include "Engine/Math/Noise.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track
{
namespace
{
constexpr float InnerZ = 2.6f;         // where the underside meets the rock behind,
constexpr float BackZ = 3.7f;          // and the top
constexpr float UndersideDrop = 0.95f; // of the slab
}

// Other looks get back the tones they came with. The list is filled in by position and must follow
// the fields of LedgeTones.
LedgeTones CrustTones(const BiomeProfile& look, const LedgeTones& otherwise)
{
    if (!look.Course->LavaCrustFace)
        return otherwise;
    const Color32 soil = ToColor32(look.Course->Soil), deep = ToColor32(look.Course->SoilDeep);
    return {Lighten(soil, 0.06f),
            soil,
            Mix(soil, deep, 0.5f),
            ToColor32(look.Course->StoneDark),
            ToColor32(look.Course->TrackTop),
            Mix(soil, LavaTones.Accent, 0.3f),
            deep,
            LavaTones.Stain,
            Mix(deep, LavaTones.StainAlt, 0.35f)};
}

void LedgeShelf::Add(MeshLists& to, Extent along, int& piece) const
{
    constexpr float LongestSegment = 0.35f;
    // A stretch of 1 m becomes three segments of 0.33 m. An empty one still counts as one segment,
    // which keeps the division in `edge` sound.
    const int count = std::max(1, CeilToInt((along.To - along.From) / LongestSegment));
    const auto edge = [&](int i)
    { return EdgeAt(along.From + (along.To - along.From) * static_cast<float>(i) / static_cast<float>(count)); };
    Edge a = edge(0);
    // The far edge of one segment is handed on as the near edge of the next. `piece` belongs to
    // the caller and ends higher by `count`.
    for (int i = 0; i < count; ++i, ++piece)
    {
        const Edge b = edge(i + 1);
        AddSegment(to, a, b);
        AddDetails(to, a, b.X, piece);
        a = b;
    }
    AddCap(to, along.From);
    AddCap(to, along.To);
}

LedgeShelf::Edge LedgeShelf::EdgeAt(float x) const
{
    // How far the lip comes forward of FrontZ. The richer wet rock adds a second, finer wave to a
    // broader first one.
    const float out = Style == LedgeStyle::WetRockR2
                          ? 0.45f * Noise(0.6f * x + Seed, 3) + 0.12f * Noise(2.3f * x + Seed, 7)
                          : 0.25f * Noise(0.8f * x + Seed, 3);
    // The hang is a share of the slab. With noise at 0.5, plain wet rock and sinter hang by 0.7 of
    // it.
    const float hang =
        Style == LedgeStyle::LavaRock ? Hang(x)
        : Style == LedgeStyle::WetRockR2
            ? std::clamp(0.45f + 0.4f * Noise(0.45f * x + Seed, 9.1f) + 0.3f * Noise(1.7f * x + Seed, 3.3f), 0.45f,
                         1.0f) *
                  Slab
            : (0.55f + 0.3f * Noise(0.5f * x + Seed, 9.1f)) * Slab;
    return {x, hang, FrontZ - out, LipColor(x)};
}

float LedgeShelf::Hang(float x) const
{
    // With both noises at 1 the sum would be 1.1, so it is held to the thickness of the slab. The
    // caps use this as well, whatever the style.
    return std::min(1.0f, 0.42f + 0.38f * Noise(0.9f * x + Seed, 9.1f) + 0.3f * Noise(3.1f * x + Seed, 2.4f)) * Slab;
}

Color32 LedgeShelf::LipColor(float x) const
{
    const float n = Noise(0.7f * x + Seed, 5.5f);
    switch (Style)
    {
    case LedgeStyle::WetRock:
        // Bands of 0.45 m by turns. The test is against zero, as the remainder is -1 for odd bands
        // at negative x.
        return FloorToInt(x / 0.45f) % 2 != 0 ? Tones.Dark : Tones.Mid;
    case LedgeStyle::Sinter:
        // The stain begins at nothing above 0.72 and grows from there: 0.9 gives a share of 0.27.
        return n > 0.72f ? Mix(Tones.Light, Tones.Stain, (n - 0.72f) * 1.5f) : Mix(Tones.Light, Tones.Mid, n);
    case LedgeStyle::SinterR2:
        return Mix(Tones.Light, Tones.Mid, n);
    case LedgeStyle::WetRockR2:
        return Mix(Tones.Mid, Tones.Dark, Noise(1.3f * x + Seed, 2.7f));
    case LedgeStyle::LavaRock:
    default:
        return n < 0.35f ? Tones.Light : n < 0.68f ? Tones.Mid : Tones.Dark;
    }
}

void LedgeShelf::AddSegment(MeshLists& to, const Edge& a, const Edge& b) const
{
    const float under = Top - UndersideDrop * Slab;
    // The higher bar for lava rock makes the accent rarer there: a noise of 0.5 is enough on wet
    // rock but not on lava. Sinter has the accent all along.
    const float moss = Style == LedgeStyle::LavaRock ? 0.68f : 0.45f;
    const Color32 lip = IsSinter(Style) || Noise(0.6f * a.X + Seed, 8) > moss ? Tones.Accent : Tones.Walk;
    const Vec3 topA{a.X, Top, a.Z}, topB{b.X, Top, b.Z};
    const Vec3 lowA{a.X, Top - a.Hang, a.Z}, lowB{b.X, Top - b.Hang, b.Z};
    // Lip, underside, top and back, in this order. The back slopes from InnerZ up to BackZ, which
    // closes the skin.
    AddQuad(to, {lowA, topA, topB, lowB},
            {Mix(a.Color, Tones.Joint, 0.35f), lip, lip, Mix(b.Color, Tones.Joint, 0.35f)});
    AddQuad(to, {lowA, lowB, {b.X, under, InnerZ}, {a.X, under, InnerZ}},
            {Tones.Dark, Tones.Dark, Tones.Deep, Tones.Deep});
    TrackMesh::Face(to, topA, {a.X, Top, BackZ}, {b.X, Top, BackZ}, topB, Tones.Walk);
    AddQuad(to, {{a.X, under, InnerZ}, {b.X, under, InnerZ}, {b.X, Top, BackZ}, {a.X, Top, BackZ}},
            {Tones.Deep, Tones.Deep, Tones.Dark, Tones.Dark});
}

void LedgeShelf::AddDetails(MeshLists& to, const Edge& a, float end, int piece) const
{
    // Moss draws on another hash than chips and tips, so a piece may have both, one or none.
    const float chance = Hash(piece, 21);
    switch (Style)
    {
    case LedgeStyle::LavaRock:
        if (chance < 0.5f)
            AddStreak(to, a, end, piece);
        break;
    case LedgeStyle::WetRock:
        if (chance < 0.35f)
            AddChip(to, a, end, piece);
        if (Hash(piece, 14) < 0.35f)
            AddMoss(to, a, end, piece);
        break;
    case LedgeStyle::SinterR2:
        if (chance < 0.45f)
            AddDrip(to, a, end, piece);
        break;
    case LedgeStyle::WetRockR2:
        if (chance <= 0.4f)
            AddTip(to, a, end, piece);
        if (Hash(piece, 14) < 0.3f)
            AddMoss(to, a, end, piece);
        break;
    case LedgeStyle::Sinter:
        break;
    }
}

// Where weather has run down the lip.
void LedgeShelf::AddStreak(MeshLists& to, const Edge& a, float end, int piece) const
{
    // At most 6 cm longer than the lip: with a hang of 0.2 it ends at 0.26, however long the hash
    // would have it.
    const float length = std::min(a.Hang + 0.06f, 0.18f + 0.2f * Hash(piece, 23));
    const float x = a.X + (end - a.X) * 0.4f * Hash(piece, 22);
    const float width = 0.18f + 0.3f * Hash(piece, 25);
    const float z = a.Z - 0.035f;
    TrackMesh::Face(to, {x, Top - length + 0.04f, z}, {x - 0.03f, Top - 0.02f, z}, {x + width, Top - 0.02f, z},
                    {x + 0.8f * width, Top - length, z},
                    Hash(piece, 24) < 0.8f ? Mix(Tones.Dark, Tones.Joint, 0.4f) : Tones.StainAlt);
}

void LedgeShelf::AddChip(MeshLists& to, const Edge& a, float end, int piece) const
{
    const float x = a.X + (end - a.X) * 0.4f * Hash(piece, 22);
    // A hang of 0.3 would give 0.38, but a chip stops at 0.32 below the top.
    const float low = Top - std::min(a.Hang + 0.08f, 0.32f);
    const float width = 0.16f + 0.1f * Hash(piece, 23);
    const float z = a.Z - 0.03f;
    TrackMesh::Face(to, {x, low, z}, {x - 0.04f, low + 0.1f, z}, {x + width + 0.04f, low + 0.1f, z},
                    {x + width, low, z}, Hash(piece, 24) < 0.5f ? Tones.Mid : Tones.Light);
}

// Rock that hangs a little lower.
void LedgeShelf::AddTip(MeshLists& to, const Edge& a, float end, int piece) const
{
    const float x = a.X + (end - a.X) * Hash(piece, 22);
    const float width = 0.1f + 0.3f * Hash(piece, 23);
    // The upper edge goes 5 cm up over the lip, so that no gap shows where the tip begins.
    const float low = Top - a.Hang - 0.04f - 0.12f * Hash(piece, 26), high = Top - a.Hang + 0.05f;
    const float z = a.Z - 0.03f;
    const Color32 below = Mix(Tones.Mid, Tones.Dark, Hash(piece, 27));
    const Color32 above = Hash(piece, 24) < 0.5f ? Tones.Dark : Tones.Joint;
    AddQuad(to, {{x, low, z}, {x - 0.03f, high, z}, {x + width + 0.03f, high, z}, {x + width, low, z}},
            {below, above, above, below});
}

// Sinter that has run over the lip.
void LedgeShelf::AddDrip(MeshLists& to, const Edge& a, float end, int piece) const
{
    const float x = a.X + (end - a.X) * 0.6f * Hash(piece, 22);
    const float width = 0.05f + 0.06f * Hash(piece, 23);
    // From just below the top down to well under the lip, by 0.25 m and up to 0.45 more. The lower
    // end has 0.6 of the width.
    const float low = Top - a.Hang - (0.25f + 0.45f * Hash(piece, 25)), high = Top - 0.04f;
    const float z = a.Z - 0.02f;
    const Color32 below = Mix(Tones.Dark, Tones.Joint, Hash(piece, 24));
    AddQuad(to, {{x, low, z}, {x, high, z}, {x + width, high, z}, {x + 0.6f * width, low, z}},
            {below, Tones.Mid, Tones.Mid, below});
}

void LedgeShelf::AddMoss(MeshLists& to, const Edge& a, float end, int piece) const
{
    // Other styles have moss over the full length of the segment and in one tone.
    const bool isPatch = Style == LedgeStyle::WetRockR2; // shorter than its piece of the ledge
    const float from = isPatch ? a.X + (end - a.X) * 0.5f * Hash(piece, 15) : a.X;
    const float until = isPatch ? from + (end - from) * Clamp01(0.4f + 0.6f * Hash(piece, 18)) : end;
    const Vec2 least = isPatch ? Vec2{0.15f, 0.12f} : Vec2{0.25f, 0.2f};
    const Color32 front = isPatch ? Mix(Tones.Walk, Tones.Accent, 0.55f) : Tones.Accent;
    const Color32 back = isPatch ? Tones.Walk : Tones.Accent;
    const float y = Top + 0.006f;
    AddQuad(to,
            {{from, y, a.Z + 0.02f},
             {from, y, a.Z + least.X + 0.3f * Hash(piece, 16)},
             {until, y, a.Z + least.Y + 0.3f * Hash(piece, 17)},
             {until, y, a.Z + 0.02f}},
            {front, back, back, front});
}

// Seen from both sides.
void LedgeShelf::AddCap(MeshLists& to, float x) const
{
    const float lip = FrontZ - 0.25f * Noise(0.8f * x + Seed, 3);
    const Vec3 top{x, Top, lip}, low{x, Top - Hang(x), lip}, inner{x, Top - UndersideDrop * Slab, InnerZ},
        back{x, Top, BackZ};
    const Color32 rock = Mix(Tones.Dark, Tones.Deep, 0.35f);
    AddQuad(to, {top, low, inner, back}, {Tones.Walk, rock, rock, Tones.Walk});
    // The same corners in reverse, as one order of them shows from one side.
    AddQuad(to, {back, inner, low, top}, {Tones.Walk, rock, rock, Tones.Walk});
}
}
