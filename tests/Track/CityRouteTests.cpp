/*
 * Builds walls, decks and tram lines for city courses and checks the resulting geometry against
 * the course it belongs to. The wall tests fill plain mesh lists through a CityWall and then ask
 * which points triangles cover, or which vertices and colours came out. The deck and tram tests go
 * through Stage, where a TrackView builds a course with a biome and a frame is run before meshes
 * are read from the scene. Expected positions come from the course profile, so most checks are
 * comparisons in course coordinates, not with stored results.
 */
#include <gtest/gtest.h>

#include <set>

#include "Core/Track/TrackProfile.h"
#include "Engine/Application.h"
#include "Engine/Scene/Scene.h"
#include "Track/Course/CityWall.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Course/CourseLook.h"
#include "Track/Course/TrackView.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/TrackColors.h"
#include "Track/Look/TrackSurface.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Scenery/Water/QuayLevels.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Story/StoryCatalog.h"

namespace Tornik::Track
{
namespace
{
constexpr float HalfWidth = 3, Length = 60;

// Runs a CityWall over the whole length and keeps what it wrote. The builder is local to the
// constructor; the lists given to it are members, so the tests can read them afterwards.
struct Wall
{
    MeshLists Mesh;
    std::vector<std::uint32_t> Painted;

    Wall(const BiomeProfile& look, float columnWidth) : Wall(look, columnWidth, Flat(), nullptr) {}
    Wall(const BiomeProfile& look, float columnWidth, const Core::TrackProfile& course, const QuayLevels* quays)
    {
        const TrackSurface surface;
        const TrackColors colors = TrackColors::Of(look);
        std::vector<std::uint32_t> water;
        CityWall wall({Mesh, water, surface, colors, look, HalfWidth, 45, Length}, Painted, course, quays);
        // A width of 0.5 gives 120 columns, one of 60 a single column. The widths in use divide 60
        // evenly and are exact as floats, so the last column ends right at Length.
        for (float x = 0; x < Length; x += columnWidth)
            wall.Add({x, 0, x + columnWidth, 0, -45, -45, CourseLayout::TunnelFrontZ(HalfWidth)});
    }

    // Both objects are static: the course is built once, and the returned reference stays good for
    // whichever wall uses it.
    static const Core::TrackProfile& Flat()
    {
        static const std::vector flat = {Core::SegmentSpec::Flat(Length)};
        static const Core::TrackProfile course = Core::TrackProfile::Build(flat);
        return course;
    }

    // Whether the camera sees something there, of all that lies between two depths.
    [[nodiscard]] bool Covers(Vec2 point, Extent depth) const
    {
        for (std::size_t i = 0; i < Mesh.Triangles.size(); i += 3)
        {
            const auto corner = [&](std::size_t k) { return Mesh.Positions[Mesh.Triangles[i + k]]; };
            // A triangle counts if all its corners lie in the range, bounds included. One that
            // slants out of it is ignored, which lets a thin range pick out a single plane of the
            // wall.
            const auto isWithin = [depth](Vec3 p) { return depth.From <= p.Z && p.Z <= depth.To; };
            const auto flat = [](Vec3 p) { return Vec2{p.X, p.Y}; };
            if (isWithin(corner(0)) && isWithin(corner(1)) && isWithin(corner(2)) &&
                TrackMesh::PointInTri(point, flat(corner(0)), flat(corner(1)), flat(corner(2))))
                return true;
        }
        return false;
    }
};

// Shows courses without the land around.
struct Stage
{
    // Declared before View, because members are initialised in this order and the view is added to
    // the current scene. The picture is tiny since meshes are read here, not pixels.
    Application TheApplication{{.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30}};
    TrackView& View = TrackView::AddTo(Scenes::Current());

    Stage() { View.Scenery = nullptr; }
    // The biome is applied before the course is built. Tests that change a look call this again,
    // as meshes already built don't show the change.
    void Show(const Core::TrackProfile& course, const BiomeProfilePtr& look)
    {
        View.ApplyBiome(look);
        View.Build(course);
        TheApplication.RunFrame();
    }
    // The reference leads into a mesh of the shown course, so it is fetched anew after each Show.
    // The course must have made an object named TramRails.
    [[nodiscard]] static const std::vector<Vec3>& TramLines()
    {
        return Scenes::Current().Find("TramRails")->Get<MeshRenderer>()->Mesh->Data().Positions;
    }
};
}

TEST(CityWall, IsWholeInEveryStyleAndOpensItsBandOnlyForWindowsAndNiches)
{
    for (int style = 0; style < 4; ++style)
        for (const bool isRich : {false, true})
        {
            // The trace reads as the style, plus 10 when rich: 12 is the rich form of style 2.
            SCOPED_TRACE(style + (isRich ? 10 : 0));
            BiomeProfile look;
            look.Course->CityWallStyle = style;
            look.PeraRich = isRich;
            look.Waters->FrontLake = style == 1;
            const Wall wall(look, 0.5f);
            // The odd steps of 0.71 and 0.33 don't keep time with columns 0.5 wide, so the points
            // fall on seams and middles alike.
            for (float x = 0.13f; x < Length; x += 0.71f)
                for (float down = 0.05f; down < 6; down += 0.33f)
                    ASSERT_TRUE(wall.Covers({x, -down}, {-10, 0})) << x << ", " << down;
            // The plane of the band's face. Below it is asked for within 0.001, so that the back
            // of a recess can't pass for the face.
            const float front = CourseLayout::TunnelFrontZ(HalfWidth) - (isRich ? 0.07f : 0.04f);
            const float band = isRich ? -1.21f : -1.31f, opening = isRich ? 0.78f : 0.52f;
            for (float x = 0.06f; x < Length; x += 0.1f)
            {
                // Windows stand every 15 m, niches in turn with other things.
                const float toOpening = isRich ? std::min(std::abs(x - 3.75f), std::abs(x - 41.25f))
                                               : std::abs(x - 15 * std::floor(x / 15) - 3.75f);
                // Styles other than 2 must be covered at each sampled x. On a plain wall of style
                // 2, x = 18.76 is 18.76 - 15 - 3.75 = 0.01 from an opening's middle, within 0.52,
                // so a hole is due; x = 20.06 is 1.31 away and must be covered.
                EXPECT_EQ(wall.Covers({x, band}, {front - 0.001f, front + 0.001f}), style != 2 || toOpening > opening)
                    << x;
            }
        }
}

// Wherever the columns of a course begin, each ornament belongs to one.
TEST(CityWall, DrawsEachOrnamentOnce)
{
    BiomeProfile look;
    look.Course->CityWallStyle = 2;
    look.PeraRich = true;
    // Counts vertices in the niches' dark colour, which stands in for the number of niches: one
    // drawn twice or left out at a seam changes the sum.
    const auto niches = [&](float columnWidth)
    { return std::ranges::count(Wall(look, columnWidth).Mesh.Colors, CoursePalette::NicheDark); };
    // One column spans the whole course here and serves as the measure. Without this check, a wall
    // with no niches would pass the rest.
    EXPECT_GT(niches(60), 0);
    EXPECT_EQ(niches(0.5f), niches(60));
    // Now seams fall exactly on the openings' middles at 3.75 and 41.25, where two neighbours
    // could both claim one.
    EXPECT_EQ(niches(3.75f), niches(60));
}

// What stands in the water does so where it comes up to the quay, not near stairs to a lower one.
TEST(CityWall, HangsNothingOverLowWater)
{
    constexpr float Drop = 1.3f, Out = CourseLayout::TunnelFrontZ(HalfWidth) - 0.3f;
    const std::vector down = {Core::SegmentSpec::Flat(Length), Core::SegmentSpec::Descent(12, 5),
                              Core::SegmentSpec::Flat(Length)};
    const Core::TrackProfile course = Core::TrackProfile::Build(down);
    const QuayLevels quays(course, Drop);
    BiomeProfile look;
    look.Course->CityWallStyle = 1;
    look.Waters->FrontLake = true;
    // The same drop as given to the quay levels; wall and check would otherwise speak of different
    // water.
    look.Waters->FrontLakeDrop = Drop;
    const Wall wall(look, 0.5f, course, &quays);
    int standing = 0;
    for (const Vec3 point : wall.Mesh.Positions)
        if (point.Z < Out && point.Y < -1)
        {
            ++standing;
            // With a drop of 1.3 this asks for ground above -1.3. Ground at 0 gives -1.3 and
            // passes; ground 5 lower gives -6.3 and fails.
            EXPECT_LT(-2.6f, quays.GroundAt(point.X) - Drop) << point.X;
        }
    EXPECT_GT(standing, 0);
}

// What a race runs on is there to be seen, from end to end, except for the deck's own holes.
TEST(CityDecks, CarryRunnersFromEndToEnd)
{
    Stage stage;
    const Object& track = stage.View.Owner();
    std::set<Core::DeckKind> seen;
    const StoryCatalog& story = StoryCatalog::OfTheGame();
    // Together these levels must show the ten kinds of deck asked for at the end, so a change to
    // this list or to the levels can fail that count.
    for (const Core::LevelRef ref : {Core::LevelRef{4, 2}, {4, 5}, {4, 10}, {4, 9}, {2, 10}})
    {
        const auto* const level = story.Get(ref);
        const Core::TrackProfile course = level->Track()->BuildProfile();
        stage.Show(course, level->Biome());
        std::vector<std::array<Vec3, 3>> floors;
        for (int i = 0; i < track.ChildCount(); ++i)
        {
            // Vertices are compared with the course as they stand in the mesh, which holds only
            // for children that aren't moved.
            const auto* shown = track.Child(i).Get<MeshRenderer>();
            if (!shown || track.Child(i).LocalPosition() != Vec3{})
                continue;
            const MeshData& mesh = shown->Mesh->Data();
            for (const auto& triangles : mesh.Submeshes)
                for (std::size_t k = 0; k < triangles.size(); k += 3)
                {
                    const Vec3 a = mesh.Positions[triangles[k]], b = mesh.Positions[triangles[k + 1]],
                               c = mesh.Positions[triangles[k + 2]];
                    // Keeps triangles that face up to within about 37 degrees, as 0.8 is the
                    // cosine of that. Scaling by the normal's length saves normalising, and a
                    // triangle without area drops out since 0 > 0 is false. The name is qualified
                    // because the constant Length hides the function.
                    if (const Vec3 normal = Cross(b - a, c - a); normal.Y > 0.8f * Tornik::Length(normal))
                        floors.push_back({a, b, c});
                }
        }
        for (const Core::LedgeSpan& deck : course.Ledges())
        {
            seen.insert(deck.Kind);
            int asked = 0, found = 0;
            for (float x = deck.Start + 0.3f; x < deck.End - 0.2f; x += 0.83f)
            {
                // Points within 0.1 of a hole are left out, so its rim is not held against the
                // deck.
                if (!deck.HasFloor(x - 0.1f) || !deck.HasFloor(x + 0.1f))
                    continue;
                ++asked;
                found += std::ranges::any_of(floors,
                                             [&](const std::array<Vec3, 3>& floor)
                                             {
                                                 const auto flat = [](Vec3 p) { return Vec2{p.X, p.Z}; };
                                                 return std::abs(floor[0].Y - deck.TopY) < 0.2f &&
                                                        TrackMesh::PointInTri({x, 0.1f}, flat(floor[0]), flat(floor[1]),
                                                                              flat(floor[2]));
                                             });
            }
            // Leaves room for small gaps. A deck 10 long without holes is asked at 12 points, and
            // 0.85 * 12 = 10.2, so 11 must be found.
            EXPECT_GE(found, 0.85f * static_cast<float>(asked))
                << level->Title() << ", kind " << static_cast<int>(deck.Kind) << " at " << deck.Start;
        }
    }
    EXPECT_GE(seen.size(), 10u);
}

// Poles stand along a tram's way, but never on a bridge that it crosses.
TEST(TramLines, HangNothingOverABridge)
{
    Stage stage;
    const auto* const level = StoryCatalog::OfTheGame().Get({4, 10});
    const Core::TrackProfile course = level->Track()->BuildProfile();
    // The first ride that is a tram. The level has to have one, as the result is used without a
    // check.
    const auto tram = std::ranges::find(course.Ferries(), true, &Core::FerrySpan::Tram);
    auto look = std::make_shared<BiomeProfile>(*level->Biome());
    // Shows the course with the look as it is now, then counts line vertices more than 1 above the
    // tram's deck, which leaves out the rails.
    const auto overhead = [&]
    {
        stage.Show(course, look);
        return std::ranges::count_if(Stage::TramLines(), [&](Vec3 p)
                                     { return tram->Start < p.X && p.X < tram->End && p.Y > tram->TopY + 1; });
    };
    for (const bool isSagging : {true, false})
    {
        look->BogazRules = isSagging;
        // An empty span means no bridge, so something must hang overhead. This also undoes the
        // bridge set in the pass before.
        look->Routes->GalataFrom = look->Routes->GalataTo = 0;
        EXPECT_GT(overhead(), 0);
        // The span is given in fractions of the course: a tram from 300 to 360 on a course of 1000
        // gives 0.3 to 0.36.
        look->Routes->GalataFrom = tram->Start / course.Length();
        look->Routes->GalataTo = tram->End / course.Length();
        EXPECT_EQ(overhead(), 0);
    }
    // The bridge from the loop's last pass is still set, so the line must win over it.
    look->Routes->TramLineSpans = {{0, 1}}; // the street's own line has its wire everywhere
    EXPECT_GT(overhead(), 0);
}

// A street's line stops below decks, so the trams on them need one of their own.
TEST(TramLines, HangAWireOverEveryRide)
{
    Stage stage;
    const auto* const level = StoryCatalog::OfTheGame().Get({4, 6});
    const Core::TrackProfile course = level->Track()->BuildProfile();
    ASSERT_FALSE(level->Biome()->Routes->TramLineSpans.empty());
    stage.Show(course, level->Biome());
    int onDecks = 0;
    for (const Core::FerrySpan& tram : course.Ferries())
        if (tram.Tram)
        {
            const float rails = tram.TopY - CourseLayout::TramDeckTop;
            // Counts rides whose rails lie more than 1 above the course at their middle. If none
            // did, the street's own line could satisfy the check for a wire.
            onDecks += rails > course.HeightAt((tram.Start + tram.End) / 2) + 1;
            const auto isWire = [&](Vec3 p)
            { return tram.Start < p.X && p.X < tram.End && rails + 5 < p.Y && p.Y < rails + 6; };
            EXPECT_TRUE(std::ranges::any_of(Stage::TramLines(), isWire)) << tram.Start;
        }
    EXPECT_GT(onDecks, 0);
}
}
