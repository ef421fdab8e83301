/*
 * Land is laid out from a look and a course, and then the heights of ground, road and water are
 * compared metre by metre. Some tests ask the height functions directly; others first have the
 * scenery built and read the vertices of the named meshes, so the build call has to come before
 * the search. Several take their levels from the story, and so guard its data as much as the code.
 * Counters at the end make sure that such a loop has met enough cases to mean something.
 */
#include <map>

#include "Engine/Render/Renderer.h"
#include "Track/LandTest.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Scenery/Backdrop.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/Water/FrontWater.h"
#include "Track/Scenery/Water/Sea.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Story/StoryCatalog.h"

namespace Tornik::Track
{
using WaterSceneryTest = LandTest;

TEST_F(WaterSceneryTest, LandSinksBelowWaterThatReachesIntoIt)
{
    BiomeProfile look;
    // The first two are shares of the 400 m course, so the harbour runs from 80 to 120. The others
    // are its depth, from 4 to 16. That's why 100 lies in it and 50 doesn't, and why the land at
    // depth 25 stays up.
    look.Waters->Harbors = {{0.2f, 0.3f, 4, 16}};
    look.Routes->BridgeHumpFrom = 0.5f;
    look.Routes->BridgeHumpTo = 0.9f;
    const auto land = Land(look, {SegmentSpec::Flat(250), SegmentSpec::HillLarge(60, 6), SegmentSpec::Flat(90)});
    ASSERT_EQ(land->Water.Straits.size(), 1u);
    ASSERT_EQ(land->Water.HarborLevels.size(), 1u);
    const float harbor = land->Water.HarborLevels[0];
    EXPECT_NEAR(harbor, -0.45f, 1e-3f);
    // The ground goes down at least a metre below the water, so that it can't show through.
    EXPECT_LT(land->ApronHeight(100, 10), harbor - 1);
    EXPECT_GT(land->ApronHeight(100, 25), harbor);
    EXPECT_GT(land->ApronHeight(50, 10), harbor);
    EXPECT_TRUE(WaterScenery::InHarbor(*land, 100));
    EXPECT_FALSE(WaterScenery::InHarbor(*land, 50));

    const WaterPlan::Strait strait = land->Water.Straits[0];
    const float below = (strait.From + strait.To) / 2;
    // The strait lies under the hill's middle: 250 m of flat and half of 60.
    EXPECT_NEAR(below, 280, 3);
    EXPECT_LT(land->ApronHeight(below, 10), WaterScenery::FjordLevel(*land, below));
    // The land sinks by 40 in the strait at this depth, but neither far behind it nor 15 m before
    // its start.
    EXPECT_EQ(WaterScenery::StraitSink(*land, below, 34), 40);
    EXPECT_EQ(WaterScenery::StraitSink(*land, below, 82), 0); // far hills stay
    EXPECT_EQ(WaterScenery::StraitSink(*land, strait.From - 15, 34), 0);
}

// Also where the road falls before it climbs to a bridge.
TEST_F(WaterSceneryTest, StraitsOfTheStoryLeaveTheRoadDry)
{
    constexpr int North = 1;
    int straits = 0;
    for (const auto& level : StoryCatalog::OfTheGame().Worlds()[North]->Levels())
    {
        const auto land = Land(level->Biome(), level->Track()->BuildProfile());
        for (const WaterPlan::Strait& strait : land->Water.Straits)
        {
            ++straits;
            // A strait may reach past either end of the course, where there's no road to compare
            // it with.
            for (float x = std::max(strait.From, 0.0f); x < std::min(strait.To, land->LevelLength); x += 1)
            {
                EXPECT_LT(strait.Level, land->CourseHeight(x) - 0.5f) << x;
                EXPECT_FLOAT_EQ(WaterScenery::FjordLevel(*land, x), strait.Level) << x; // one water
            }
        }
    }
    EXPECT_GT(straits, 3);
}

// One would look at it from below.
TEST_F(WaterSceneryTest, LandHidesALakeThatLiesHigherThanTheCourse)
{
    const auto& level = StoryCatalog::OfTheGame().Worlds()[0]->Levels()[2];
    const auto land = Land(level->Biome(), level->Track()->BuildProfile());
    WaterScenery::BuildFarFjord(*land);
    const auto shores = Named(*land, "FarFjordShore");
    ASSERT_EQ(shores.size(), 1u);
    std::map<float, float> crests;
    // Keeps the highest vertex of each column. try_emplace starts a column with its first height;
    // a plain look-up would start it at 0 and hide crests that lie below that.
    for (const Vec3 p : shores[0]->Get<MeshRenderer>()->Mesh->Data().Positions)
        crests[p.X] = std::max(crests.try_emplace(p.X, p.Y).first->second, p.Y);
    int dips = 0;
    for (const auto& [x, crest] : crests)
        if (const float water = WaterScenery::FjordLevel(*land, x);
            x > 0 && x < land->LevelLength && land->CourseHeight(x) < water - 1)
        {
            ++dips;
            EXPECT_GT(crest, water + 0.5f) << x;
        }
    EXPECT_GT(dips, 5);
}

// Beside a climb one end would hover, and the other lie in a pit.
TEST_F(WaterSceneryTest, StoryHarborsLieBesideLevelGround)
{
    const StoryCatalog& story = StoryCatalog::OfTheGame();
    int harbors = 0;
    for (const auto& world : story.Worlds())
        for (const auto& level : world->Levels())
        {
            const Core::TrackProfile track = level->Track()->BuildProfile();
            for (const Vec4 harbor : level->Biome()->Waters->Harbors)
            {
                ++harbors;
                std::vector<float> heights;
                // A harbour's start and end are shares of the course. It needs some length, for
                // without a sample there's no middle height to take below.
                for (float x = harbor.X * track.Length(); x < harbor.Y * track.Length(); x += 2)
                    heights.push_back(track.HeightAt(x));
                std::ranges::sort(heights);
                // The median, not the mean: a climb at one end would drag the mean along, while
                // the median stays with the larger level part.
                const float middle = heights[heights.size() / 2];
                const auto near = std::ranges::count_if(heights, [=](float y) { return std::abs(y - middle) < 1; });
                // More than half must lie within a metre of it: of 20 samples, at least 11.
                EXPECT_GT(2 * near, std::ssize(heights)) << level->Biome()->DisplayName << " at " << harbor.X;
            }
        }
    EXPECT_GT(harbors, 3);
}

// On any ground, in each of its ways to lie, it stays below the runners.
TEST_F(WaterSceneryTest, FrontWaterNeverCoversTheCourse)
{
    const std::vector<SegmentSpec> hills = {
        SegmentSpec::Flat(90), SegmentSpec::HillLarge(60, 9), SegmentSpec::Flat(35),       SegmentSpec::Descent(40, 8),
        SegmentSpec::Flat(60), SegmentSpec::HillSmall(30, 3), SegmentSpec::Descent(30, 5), SegmentSpec::Flat(80)};
    // Way 0 is the plain lake, 1 has spits, 2 lies at sea level, 3 does so with SeaDryLow, and 4
    // is frozen.
    for (int way = 0; way < 5; ++way)
    {
        SCOPED_TRACE(way);
        BiomeProfile look;
        look.Waters->FrontLake = true;
        look.Waters->FjordSpits = way == 1;
        look.Waters->FrontSeaLevel = way == 2 || way == 3;
        look.Waters->SeaDryLow = way == 3;
        look.Waters->FrontIce = way == 4;
        const auto land = Land(look, hills);
        const FrontWater water(*land, FrontWater::OfLook(*land));
        int wet = 0;
        for (float x = 0; x < land->LevelLength; x += 1.5f)
            if (water.Covers(x))
            {
                ++wet;
                EXPECT_LT(water.LevelAt(x), land->CourseHeight(x) - 1) << x;
                // Ice is measured at the near edge and may come closer to the road than open
                // water, but not up to it.
                EXPECT_LT(water.IceAt(x, FrontWater::NearZ, water.LevelAt(x)).Y, land->CourseHeight(x)) << x;
            }
        // At 1.5 m a step that's over 30 m of water, so a lake that is nowhere can't pass.
        EXPECT_GT(wet, 20);
    }
}

// Ships lie on it on both sides of a bridge and beside it.
TEST_F(WaterSceneryTest, SeaKeepsItsLevelBelowABridgeWithWaterBeforeIt)
{
    BiomeProfile look;
    look.Backdrop = BackdropKind::Sea;
    look.Waters->SeaDrop = 1.3f;
    look.Waters->FrontLakeDrop = 1.7f;
    const std::vector<SegmentSpec> bridge = {
        SegmentSpec::Flat(60), {Core::TrackSegmentKind::Viaduct, 120, 0}, SegmentSpec::Flat(60)};
    for (const bool hasFront : {false, true})
    {
        look.Waters->FrontLake = hasFront;
        const auto land = Land(look, bridge);
        ASSERT_TRUE(land->OnBridge(120));
        // Without water in front the sea lies more than 10 below 0 under the bridge; with it, it
        // doesn't.
        EXPECT_EQ(WaterScenery::SeaLevel(*land, 120) < -10, !hasFront);
        // Beside the bridge SeaDrop holds in both cases. The tolerance is small enough to tell its
        // 1.3 from the 1.7 of the front lake.
        EXPECT_NEAR(WaterScenery::SeaLevel(*land, 10), -look.Waters->SeaDrop, 0.1f);
    }
}

// No sky shines through between them, however the land rises.
TEST_F(WaterSceneryTest, BeachBeginsWhereTheLandEnds)
{
    BiomeProfile look;
    look.Backdrop = BackdropKind::Sea;
    look.Waters->BeachSlope = 1.2f;
    for (const bool isFine : {false, true})
    {
        look.Ground->ApronHug = isFine;
        const auto land = Land(look, {SegmentSpec::Flat(60), SegmentSpec::HillLarge(60, 9), SegmentSpec::Flat(60)});
        Backdrop::BuildApron(*land);
        Sea::BuildBeach(*land);
        const auto edge = [&](const char* name) // where each column of it meets the other
        {
            std::map<float, float> heights;
            // Far-edge vertices are picked by exact equality, so both meshes have to take their
            // depth from ApronFar itself and not from a sum that comes close to it.
            for (const Vec3 p : land->Static.FindChild(name)->Get<MeshRenderer>()->Mesh->Data().Positions)
                if (p.Z == land->ApronFar() && p.X > land->From && p.X < land->To - 5)
                    heights[p.X] = p.Y;
            return heights;
        };
        // Without this two empty edges would count as equal.
        EXPECT_GT(edge("Apron").size(), 40u);
        // Same columns and same heights, to the last bit: any difference would be a slit.
        EXPECT_EQ(edge("Apron"), edge("ApronBerm"));
    }
}

// The sea comes up to every quay of a city and never over one. It steps only near stairs, so far from them that nobody
// on them sees the wall that holds the higher water.
TEST_F(WaterSceneryTest, SeaFollowsTheQuaysOfACity)
{
    constexpr int City = 4;
    // A little farther than a quay's level runs on, so that stairs are noticed from wherever they
    // can affect the water.
    constexpr float Beside = QuayLevels::RunsOn + 3;
    int quays = 0, steps = 0, low = 0;
    for (const int number : {3, 8, 9, 10})
    {
        const auto* const level = StoryCatalog::OfTheGame().Get({City, number});
        const auto land = Land(level->Biome(), level->Track()->BuildProfile());
        const FrontWater water(*land, FrontWater::OfLook(*land));
        const float drop = level->Biome()->Waters->FrontLakeDrop;
        for (float x = 5; x < land->LevelLength - 5; x += 1)
        {
            const float ground = land->CourseHeight(x);
            // Adds one for each metre at which the level differs from that of the metre before.
            steps += water.LevelAt(x) != water.LevelAt(x - 1);
            EXPECT_LT(water.LevelAt(x), ground - 0.1f) << level->Title() << " at " << x;
            // Stairs and slopes are left out: 4 m before, 4 m after and here the ground must agree
            // within 0.1.
            const bool isLevel = std::abs(land->CourseHeight(x - 4) - land->CourseHeight(x + 4)) < 0.1f &&
                                 std::abs(land->CourseHeight(x - 4) - ground) < 0.1f;
            if (!isLevel || !land->Track->HasGround(x))
                continue;
            ++quays;
            // Looks at the ground on both sides, kept within the course. More than a metre lower
            // there means stairs are near.
            const float lower = std::min(land->CourseHeight(std::max(x - Beside, 0.0f)),
                                         land->CourseHeight(std::min(x + Beside, land->LevelLength)));
            const bool isNearStairs = ground - lower > 1;
            // Near stairs the water may lie deeper than usual, as it follows the lower quay. These
            // places are only counted; elsewhere the usual drop must hold within half a metre.
            low += isNearStairs && ground - water.LevelAt(x) > drop + 1;
            if (!isNearStairs)
            {
                EXPECT_NEAR(ground - water.LevelAt(x), drop, 0.5f) << level->Title() << " at " << x;
            }
        }
    }
    // Together the limits say that quays were really met, that some have low water beside stairs,
    // and that the level seldom changes.
    EXPECT_GT(quays, 4000);
    EXPECT_GT(low, 100);
    EXPECT_LT(steps, 50);
}

// Rock along the sea is dressed, the open mouth of a pit isn't.
TEST_F(WaterSceneryTest, NothingHangsAcrossAPit)
{
    BiomeProfile look;
    look.Waters->FrontLake = look.Waters->ShoreBreak = true;
    look.Waters->FrontLakeDrop = 1.1f;
    std::vector<SegmentSpec> segments;
    // Twelve pits of 5 m, with flats from 13 to 24 m between them, so they don't come at even
    // distances.
    for (int i = 0; i < 12; ++i)
        segments.insert(segments.end(), {SegmentSpec::Flat(13 + static_cast<float>(i)), SegmentSpec::Gap(5)});
    segments.push_back(SegmentSpec::Flat(40));
    const auto land = Land(look, segments);
    WaterScenery::BuildFrontLakes(*land);
    const auto dressed = Named(*land, "FrontLakeCliff");
    // Some rock must have been dressed, or the loop below would check nothing.
    EXPECT_GT(dressed.size(), 3u);
    for (Object* const rock : dressed)
        for (const Vec3 at : rock->Get<MeshRenderer>()->Mesh->Data().Positions)
            EXPECT_TRUE(land->Track->HasGround(at.X)) << at.X;
}
}
