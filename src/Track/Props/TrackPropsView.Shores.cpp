/*
 * Sets rocks on and below rock shelves, and hangs a see-through fall before each cave ledge. A
 * fall's sheets, roll and churn are gathered into one mesh, to which BuildCurtain adds a brow,
 * steam if the look has a material for it, and loose drops. The drops are listed in _curtainDrops,
 * and PoseCurtainDrops moves them by the clock, so they have no height of their own until it runs.
 * Variety comes from positions and indices put through Fraction or a remainder, never from a
 * random source, so a profile gives the same shore each time.
 */
#include "Track/Props/TrackPropsView.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Render/Renderer.h"
#include "Track/Course/TrackView.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Look/PropsPalette.h"
#include "Track/Props/PropLook.h"
#include "Track/Props/SteamFx.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Shapes/CaveCurtain.h"
#include "Track/Shapes/PropMesh.h"

// Boulders along rocky shores, and falls that one runs behind.
namespace Tornik::Track
{
using PropsPalette::FallLight;
using PropsPalette::FallWater;
using PropsPalette::IzlFoam;

// ---- Boulders on rock shelves: a row on top, larger ones on the ground below

bool TrackPropsView::ShelfNearBox(const Core::TrackProfile& profile, float x) const
{
    constexpr float Clear = 2.5f;
    // Only looks with a ShelfTint keep rocks away from item boxes; for others this is false
    // everywhere.
    return _look->Routes->ShelfTint &&
           std::ranges::any_of(profile.ItemBoxes(), [x](float box) { return std::abs(box - x) < Clear; });
}

void TrackPropsView::PlaceShelfRocks(const Core::TrackProfile& profile)
{
    // The remainder by the list's size below must not meet a zero.
    if (_look->Props->ShelfRocks.empty())
        return;
    const auto place = [&](const char* name, std::size_t shelf, int number, int variant, Vec3 at, Vec3 scale) -> Object*
    {
        // The variant wraps around the list, so callers may pass any count that is not negative.
        const TemplatePtr& rock =
            _look->Props->ShelfRocks[static_cast<std::size_t>(variant) % _look->Props->ShelfRocks.size()];
        if (!rock)
            return nullptr;
        Object& placed = Place(*rock, name + std::to_string(shelf) + "_" + std::to_string(number), at.X, at.Y);
        // Sets the depth Place was not given, and resets the rotation too; callers must turn the
        // rock afterwards.
        placed.SetLocal(at, {}, scale);
        return &placed;
    };
    for (std::size_t j = 0; j < profile.Ledges().size(); ++j)
    {
        const Core::LedgeSpan& shelf = profile.Ledges()[j];
        if (shelf.Kind != Core::DeckKind::RockShelf)
            continue;
        int k = 0;
        float phase = 0;
        if (_look->Routes->ShelfVary) // each shelf begins elsewhere in the pattern
        {
            // A shelf starting at 10 begins with k = 7 and a phase of about 0.4. The abs keeps k
            // usable as an index where a shelf starts below zero.
            k = std::abs(RoundHalfEvenToInt(static_cast<double>(0.71f * shelf.Start))) % 9;
            phase = 2.2f * Fraction(0.618f * shelf.Start);
        }
        // Steps are 3.6, 4.7 or 5.8, chosen by k before it advances. k also advances past skipped
        // spots, so a gap or an item box does not shift the rocks after it.
        for (float x = shelf.Start + 1.5f + phase; x < shelf.End - 1.5f;
             x += 3.6f + 1.1f * static_cast<float>(k % 3), ++k)
        {
            if (!shelf.HasFloor(x) || ShelfNearBox(profile, x))
                continue;
            const float size = 0.55f + 0.13f * static_cast<float>(k % 4);
            // The negative width mirrors every second rock. For k = 5 the size is 0.68 and the
            // height 0.9 of it, 0.612.
            const Vec3 varied{k % 2 == 0 ? -size : size, size * (0.8f + 0.1f * static_cast<float>(k % 4)), size};
            // Sunk by 0.05 so that no gap shows beneath, and staggered between two depths.
            if (Object* rock =
                    place("ShelfRock_", j, k, k, {x, shelf.TopY - 0.05f, 2.35f + 0.45f * static_cast<float>(k % 2)},
                          _look->Routes->ShelfVary ? varied : Vec3::One() * size))
                rock->SetLocalRotation(Quaternion::Euler(0, static_cast<float>(47 * k % 360), 0));
        }
        // k runs on from the row above, and the variant is one further. No floor is asked for, as
        // these stand on the ground at its own height and not on the shelf.
        for (float x = shelf.Start + 3; x < shelf.End; x += 6 + 2.5f * static_cast<float>(k % 2), ++k)
        {
            if (ShelfNearBox(profile, x))
                continue;
            if (Object* rock = place("ShelfBase_", j, k, k + 1, {x, profile.HeightAt(x) - 0.1f, 3},
                                     Vec3::One() * (0.7f + 0.15f * static_cast<float>(k % 3))))
            {
                rock->SetLocalRotation(Quaternion::Euler(0, static_cast<float>(71 * k % 360), 0));
                // Comes last, when place, size and turn are settled.
                TrackView::KeepBehindDeepLane(*rock);
            }
        }
    }
}

// ---- Falls between the camera and a cave's path. One sees through them.

namespace
{
// A short-lived builder: it holds the profile by reference, so it must not outlive it. The lists
// it returns stand on their own.
struct Curtain
{
    const Core::TrackProfile& Profile;
    Extent Along;
    float Lip;
    float Seed;

    [[nodiscard]] MeshLists Build() const
    {
        MeshLists curtain;
        // Two sheets with different seeds, 0.14 apart, so their streaks do not coincide; their
        // weights share out the opacity, 0.3 and 0.7.
        AddSheet(curtain, Along, CaveCurtain::Z - 0.14f, Seed + 1, 0.3f);
        AddSheet(curtain, Along.Wider(-0.05f), CaveCurtain::Z, Seed, 0.7f);
        AddRoll(curtain, Along.Wider(0.12f));
        AddChurn(curtain);
        return curtain;
    }

private:
    static Color32 WithAlpha(Color32 color, float alpha)
    {
        // Clamped first, because a value outside 0 to 255 would not survive the cast to a byte.
        color.A = static_cast<std::uint8_t>(255 * Clamp01(alpha));
        return color;
    }
    // Expects vertices column by column, each with its rows in order, and no others between them.
    // With first 0 and 7 rows, i = 1 and j = 2 give b = 9 and the triangles 9, 16, 17 and 9, 17,
    // 10.
    static void AddGrid(MeshLists& to, std::uint32_t first, std::uint32_t columns, std::uint32_t rows)
    {
        for (std::uint32_t i = 0; i + 1 < columns; ++i)
            for (std::uint32_t j = 0; j + 1 < rows; ++j)
            {
                const std::uint32_t b = first + i * rows + j;
                to.AddTriangle(b, b + rows, b + rows + 1);
                to.AddTriangle(b, b + rows + 1, b + 1);
            }
    }

    // It bows towards the camera, and frays and fades on its way down.
    void AddSheet(MeshLists& to, Extent along, float z, float seed, float weight) const
    {
        constexpr int Columns = 17, Rows = 7;
        const float middle = along.Middle(), half = (along.To - along.From) / 2;
        // Taken before the first vertex goes in, since the lists already hold other parts.
        const std::uint32_t first = to.Next();
        for (int i = 0; i < Columns; ++i)
        {
            const auto column = static_cast<float>(i);
            // d runs from -1 at one side to 1 at the other; the bow, the drooping top and the
            // fading sides all follow from it.
            const float d = 2 * column / (Columns - 1) - 1, edge = std::abs(d);
            const float x = middle + half * d;
            const float top = Lip + 0.55f - 0.3f * d * d;
            // One value for the whole column, so colour, strength and sway together read as a
            // streak from top to bottom.
            const float light = Fraction(0.618f * column + seed);
            // Negative: the way from the top down to just above the ground, cut short by up to
            // 0.55 for a ragged foot. A top at 4 over ground at 0 with a fraction of 0.5 gives
            // -3.625, ending at 0.375.
            const float fall = 0.55f * Fraction(1.7f * seed + 0.371f * column) + Profile.HeightAt(x) + 0.1f - top;
            for (int j = 0; j < Rows; ++j)
            {
                const auto row = static_cast<float>(j);
                const float u = row / (Rows - 1);
                // Scaled by the distance from the middle, so only the sides fray.
                const float fray = edge * 0.12f * (Fraction(0.29f * column + 0.47f * row + seed) - 0.5f);
                Color32 color = Mix(FallWater, FallLight, 0.8f * light + (j == 1 ? 0.2f : 0));
                float strength = 0.2f + 0.6f * light; // clear between its streaks: runners come through it
                if (j == 0)
                {
                    color = IzlFoam;
                    strength = 0.92f;
                }
                else if (j > 4)
                {
                    color = Mix(color, IzlFoam, 0.6f);
                    // The last two rows thin out to almost nothing, so the sheet has no hard lower
                    // edge.
                    strength = j == 5 ? 0.4f : 0.05f;
                }
                // Rows spread further apart on the way down, as falling water does: halfway
                // through them only 0.41 of the drop is done. At the very sides a quarter of the
                // opacity is left.
                to.Add({x + half * d * 0.16f * u + fray + 0.03f * std::sin(6 * light + 3 * u),
                        top + fall * Clamp01(0.65f * u + 0.35f * u * u), z - 0.32f * (1 - d * d) - 0.22f * u},
                       WithAlpha(color, (1 - 0.75f * edge * edge * edge) * strength * weight));
            }
        }
        AddGrid(to, first, Columns, Rows);
    }

    // Foam where the water comes over the edge.
    void AddRoll(MeshLists& to, Extent along) const
    {
        constexpr int Rows = 6;
        // About four columns to a unit, and at least two. The loop below runs to columns
        // inclusive, so the grid gets one more: a width of 2.6 makes 11 steps and 12 columns of
        // vertices.
        const int columns = std::max(2, CeilToInt(4 * (along.To - along.From)));
        const std::uint32_t first = to.Next();
        for (int i = 0; i <= columns; ++i)
        {
            const auto column = static_cast<float>(i);
            const float x = Lerp(along.From, along.To, column / static_cast<float>(columns));
            const float radius = 0.16f + 0.08f * Fraction(0.43f * column + Seed);
            for (int j = 0; j < Rows; ++j)
            {
                const auto row = static_cast<float>(j);
                // From -0.35 to 0.9 of a half turn: the arc starts low on the camera's side,
                // passes over the top and ends at the back.
                const float angle = (0.25f * row - 0.35f) * Pi;
                Color32 color = Mix(IzlFoam, FallLight, 0.1f * row);
                color.A = static_cast<std::uint8_t>(235 - 18 * j);
                to.Add({x, Lip + 0.5f + 0.04f * std::sin(1.7f * column + Seed) + radius * std::sin(angle),
                        CaveCurtain::Z + 0.2f - 1.2f * radius * std::cos(angle)},
                       color);
            }
        }
        AddGrid(to, first, static_cast<std::uint32_t>(columns + 1), Rows);
    }

    // Foam where it lands, ragged at its rim.
    void AddChurn(MeshLists& to) const
    {
        constexpr std::uint32_t Sides = 18;
        const float middle = Along.Middle(), half = (Along.To - Along.From) / 2;
        const float z = CaveCurtain::Z - 0.3f;
        const std::uint32_t first = to.Next();
        // Vertices go in as pairs, inner then outer, which the indices below rely on. Each asks
        // for the ground at its own x, so the foam follows a slope. The outer one is fully clear,
        // which fades the ragged rim into the ground.
        for (std::uint32_t i = 0; i < Sides; ++i)
        {
            const auto number = static_cast<float>(i);
            const float angle = 2 * Pi * number / Sides, rim = 1 + 0.25f * Fraction(0.618f * number + middle);
            const float inner = middle + (half + 0.15f) * std::cos(angle);
            const float outer = middle + (half + 0.9f) * rim * std::cos(angle);
            to.Add({inner, Profile.HeightAt(inner) + 0.07f, z + 0.35f * std::sin(angle)}, WithAlpha(IzlFoam, 0.82f));
            to.Add({outer, Profile.HeightAt(outer) + 0.06f, z + rim * std::sin(angle)}, WithAlpha(FallLight, 0));
        }
        const std::uint32_t center = to.Next();
        to.Add({middle, Profile.HeightAt(middle) + 0.08f, z}, WithAlpha(IzlFoam, 0.88f));
        for (std::uint32_t i = 0; i < Sides; ++i)
        {
            // The remainder closes the ring: for side 17, b is the first pair again.
            const std::uint32_t a = first + 2 * i, b = first + 2 * ((i + 1) % Sides);
            to.AddTriangle(a, a + 1, b + 1);
            to.AddTriangle(a, b + 1, b);
            // The inner ring is filled as a fan around the centre, which was added after all the
            // pairs.
            to.AddTriangle(center, a, b);
        }
    }
};
}

void TrackPropsView::BuildCurtains(const Core::TrackProfile& profile)
{
    // Passes the index, as CaveCurtain::OrdinalOf and the names need it.
    for (std::size_t i = 0; i < profile.Ledges().size(); ++i)
        if (profile.Ledges()[i].Kind == Core::DeckKind::CaveLedge)
            BuildCurtain(static_cast<int>(i), profile);
}

void TrackPropsView::BuildCurtain(int ledge, const Core::TrackProfile& profile)
{
    constexpr int Drops = 16;
    const Core::LedgeSpan& cave = profile.Ledges()[static_cast<std::size_t>(ledge)];
    const int ordinal = CaveCurtain::OrdinalOf(profile, ledge);
    const Extent along = CaveCurtain::Along(profile, cave, ordinal);
    const float lip = cave.TopY + CaveCurtain::Lip;
    const MaterialPtr water =
        _look->Materials->FallMaterial ? _look->Materials->FallMaterial : Material::Find("course/Gust");
    const std::string number = std::to_string(ledge);
    Object& curtain = AddOwned("Curtain_" + number, {});
    // Seeded by the ordinal, so neighbouring falls differ: the ordinal 2 gives 14.3.
    const MeshLists sheet = Curtain{profile, along, lip, 5.3f * static_cast<float>(ordinal) + 3.7f}.Build();
    AddMesh(curtain, "Sheet", sheet.ToMesh("CurtainSheet"), water, false);
    AddMesh(curtain, "Brow", CaveCurtain::BrowMesh(along, lip, ordinal), Material::Find("course/Rock"), false);

    // Low and thin: runners come through behind it.
    if (_look->Materials->SteamMaterial)
        for (int i = 0; i < 3; ++i)
        {
            // At 0.2, 0.5 and 0.8 of the width, the middle one at another depth.
            const float x = Lerp(along.From, along.To, 0.2f + 0.3f * static_cast<float>(i));
            SteamFx::Add(curtain, {x, profile.HeightAt(x) + 0.05f, i % 2 == 0 ? -3.3f : -2.8f},
                         _look->Materials->SteamMaterial,
                         {.Height = 0.5f,
                          .FootRadius = 0.5f,
                          .PuffRadius = 0.5f,
                          .Drift = 0.35f,
                          .Density = 0.85f,
                          .Seed = i + 7 * ledge + 90,
                          .From = {1, 1, 1, 0.3f},
                          .To = {1, 1, 1, 0.6f}});
        }

    MeshLists drop;
    TrackMesh::AddBox(drop, {-0.02f, 0.02f}, {-0.2f, 0.2f}, {-0.015f, 0.015f}, IzlFoam);
    // One mesh serves all the drops of this curtain; they differ only in place and phase.
    const MeshPtr shape = drop.ToMesh("CurtainDrop");
    for (int i = 0; i < Drops; ++i)
    {
        const auto k = static_cast<float>(i);
        // Steps of 0.618 spread the drops without clumps: on ledge 0 they start at 0, 0.618,
        // 0.236. The ledge shifts the pattern, and 0.1 at each side keeps them off the rim.
        const float x =
            Lerp(along.From + 0.1f, along.To - 0.1f, Fraction(0.618f * k + 0.21f * static_cast<float>(ledge)));
        Object& shown = AddMesh(curtain, "Drop_" + std::to_string(i), shape, water, false);
        // Keeps a bare pointer to the drop, so the curtain's objects must live as long as this
        // list is posed.
        _curtainDrops.push_back({&shown, x, lip, profile.HeightAt(x) + 0.35f, Fraction(0.381f * k)});
    }
}

void TrackPropsView::PoseCurtainDrops()
{
    constexpr float Speed = 7.5f; // metres a second
    const float time = SwayTime();
    for (const CurtainDrop& drop : _curtainDrops)
        if (drop.Shown)
        {
            // The lower bound keeps fmod from dividing by zero where lip and ground nearly meet.
            const float way = std::max(drop.Top - drop.Bottom, 0.1f);
            // The phase sets both a fixed sideways shift of up to 0.2 and a head start. With a way
            // of 3, a phase of 0.5 and a time of 0.5, the drop is at 3.75 + 1.5 = 5.25, wrapped to
            // 2.25 below the top. It then starts over at the lip.
            drop.Shown->SetLocalPosition({drop.X + 0.2f * std::sin(20 * drop.Phase),
                                          drop.Top - std::fmod(Speed * time + drop.Phase * way, way),
                                          CaveCurtain::Z - 0.15f});
        }
}
}
