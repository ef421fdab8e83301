#include <set>

#include "Engine/Render/Renderer.h"
#include "Track/Course/CourseLook.h"
#include "Track/LandTest.h"
#include "Track/RaceEye.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Scenery/Alps/AlpsScenery.h"
#include "Track/Scenery/Bank/BankLook.h"
#include "Track/Scenery/Bank/FrontBank.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/Villages.h"
#include "Track/Scenery/Water/WaterLook.h"

namespace Tornik::Track
{
using AlpsSceneryTest = LandTest;

// On hills and beside a gap and a lake, neither its ground nor what stands on it hides the course.
TEST_F(AlpsSceneryTest, BankBeforeTheCourseStaysOutOfSight)
{
    BiomeProfile look;
    look.AlpsRoutes = look.Bank->AlpsFront = look.Waters->FrontLake = true;
    look.Waters->FrontLakeFrom = 0.7f;
    look.Bank->AlpsFrontKit = {Template::Find("alps/Fence_Rail"), Template::Find("alps/AlpOnTas_A")};
    const auto land = Land(look, {SegmentSpec::Flat(60), SegmentSpec::HillLarge(60, 9), SegmentSpec::Gap(6),
                                  SegmentSpec::Descent(40, 8), SegmentSpec::Flat(160)});
    const FrontBank bank(*land);
    int gaps = 0;
    for (float x = 0; x < land->LevelLength; ++x)
    {
        gaps += bank.IsOpen(x);
        EXPECT_LT(bank.PointAt(x, -3.2f).Y, land->CourseHeight(x));
        for (const float z : {-5.0f, -10.0f})
            EXPECT_LT(bank.PointAt(x, z).Y, RaceEye::HighestBefore(land->LipHeight(x), z) + 0.12f) << x << " " << z;
    }
    EXPECT_GT(gaps, 6);
    const float lake = 0.7f * land->LevelLength;
    EXPECT_FALSE(bank.IsOpen(lake + 5)); // it runs on into the water, and down
    EXPECT_TRUE(bank.IsOpen(lake + 9));
    const FrontWater water(*land, FrontWater::OfLook(*land));
    EXPECT_LT(bank.PointAt(lake + 6, -10).Y, water.LevelAt(lake + 6) - 0.5f);

    AlpsScenery::PlaceAlpsFront(*land);
    const auto ground = Named(*land, "ApronFront"); // and what stands on it
    ASSERT_EQ(ground.size(), 2u);
    for (const Object* const mesh : ground)
        for (const Vec3 p : mesh->Get<MeshRenderer>()->Mesh->Data().Positions)
        {
            const float x = std::clamp(p.X, 0.0f, land->LevelLength - 1);
            const float ahead = std::min(land->CourseHeight(x), land->CourseHeight(x + 1));
            ASSERT_TRUE(p.Z > -3.9f || p.Y < RaceEye::HighestBefore(ahead, p.Z) + 0.12f) << p.X << " " << p.Z;
        }
    const auto things = Named(*land, "AlpOnTas_A");
    EXPECT_GT(things.size(), 10u);
    for (const Object* thing : things)
    {
        const Bounds of = Scenery::WorldBounds(const_cast<Object&>(*thing));
        const float x = thing->Position().X, ahead = std::min(land->CourseHeight(x), land->CourseHeight(x + 1));
        EXPECT_LT(of.Max.Y, RaceEye::HighestBefore(ahead, thing->Position().Z) + 0.01f);
    }
}

// Lava, pools, scrub and pines before the course: none of them hides it, and between two groups there is room.
TEST_F(AlpsSceneryTest, GroupsOnTheBankStayOutOfSightAndApart)
{
    for (const bool isIceland : {true, false})
    {
        SCOPED_TRACE(isIceland);
        BiomeProfile look;
        look.Bank->AlpsFront = true;
        look.IzlandaR2Views = isIceland;
        look.Waters->FrontLake = look.Waters->ShoreBreak = !isIceland;
        look.Waters->FrontLakeFrom = 0.9f;
        const auto land =
            Land(look, {SegmentSpec::Flat(100), SegmentSpec::HillLarge(60, 9), SegmentSpec::Gap(6),
                        SegmentSpec::Descent(40, 8), SegmentSpec::HillLarge(60, 12), SegmentSpec::Flat(100)});
        AlpsScenery::PlaceAlpsFront(*land);
        std::set<int> taken; // metres of the course
        for (const Object* const group : Named(*land, "ApronFrontGroup"))
            for (const Vec3 p : group->Get<MeshRenderer>()->Mesh->Data().Positions)
            {
                const float x = std::clamp(p.X, 0.0f, land->LevelLength - 1);
                const float ahead = std::min(land->CourseHeight(x), land->CourseHeight(x + 1));
                ASSERT_LT(p.Y, RaceEye::HighestBefore(ahead, p.Z) + 0.12f) << p.X << " " << p.Z;
                if (p.Y > land->CourseHeight(x) - 0.5f) // not what only lies on the ground
                    taken.insert(FloorToInt(p.X));
            }
        EXPECT_GT(taken.size(), 20u);
        EXPECT_LT(static_cast<float>(taken.size()), 0.6f * land->LevelLength);
    }
}

// No water climbs a hill, and no hill stands in water.
TEST_F(AlpsSceneryTest, LakesLieBesideLevelGround)
{
    BiomeProfile look;
    look.AlpsRoutes = look.Bank->AlpsFront = look.Waters->FrontLake = true;
    look.Waters->FrontLakeDrop = 0.9f;
    const auto land = Land(look, {SegmentSpec::Flat(60), SegmentSpec::HillLarge(60, 9), SegmentSpec::Flat(20),
                                  SegmentSpec::Descent(40, 8), SegmentSpec::Flat(80)});
    const FrontBank bank(*land);
    const std::vector<FrontWater::Sheet> lakes = FrontWater::LakesOf(*land);
    EXPECT_EQ(lakes.size(), 2u);
    for (const FrontWater::Sheet& lake : lakes)
        for (float x = std::max(0.0f, lake.Along.From); x < std::min(lake.Along.To, land->LevelLength); ++x)
            EXPECT_NEAR(land->CourseHeight(x) - *lake.Level, 0.9f, 0.4f) << x;
    for (float x = lakes.front().Along.To; x < lakes.back().Along.From; ++x)
        EXPECT_FALSE(bank.IsOpen(x)) << x;
}

// Whoever runs through a tunnel is seen over the bank, and dunes cover no rock.
TEST_F(AlpsSceneryTest, BankLeavesTunnelsAndRockInSight)
{
    BiomeProfile look;
    look.Bank->AlpsFront = true;
    const std::vector segments = {
        SegmentSpec::Flat(30), {Core::TrackSegmentKind::SnowTunnel, 76, 2.6f}, SegmentSpec::Flat(30)};
    const auto land = Land(look, segments);
    const FrontBank bank(*land);
    const auto tunnel = std::ranges::find_if(land->Track->Ledges(), &Core::LedgeSpan::Enclosed);
    ASSERT_NE(tunnel, land->Track->Ledges().end());
    for (float x = tunnel->Start; x < tunnel->End; x += 1)
        EXPECT_LT(bank.PointAt(x, -3.2f).Y, tunnel->TopY) << x;

    look.Course->SandFaceSpans = {{0, 0.05f}};
    const auto coast = Land(look, segments);
    const FrontBank dunes(*coast);
    EXPECT_FALSE(dunes.IsOpen(2));
    EXPECT_TRUE(dunes.IsOpen(15));
}

// Piers in the fjord and the cliff at the end of the land are there to be seen.
TEST_F(AlpsSceneryTest, BankEndsAtAFjordAndAtACape)
{
    BiomeProfile look;
    look.Bank->AlpsFront = true;
    look.Routes->BridgeHumpFrom = 0.1f;
    look.Routes->BridgeHumpTo = 0.5f;
    look.Waters->CapeFrom = 0.8f;
    const auto land = Land(look, {SegmentSpec::Flat(60), SegmentSpec::HillLarge(60, 9), SegmentSpec::Flat(180)});
    const FrontBank bank(*land);
    EXPECT_FALSE(bank.IsOpen(50));
    EXPECT_TRUE(bank.IsOpen(90));
    EXPECT_FALSE(bank.IsOpen(150));
    EXPECT_TRUE(bank.IsOpen(270));
}

// Where the course is level, it has a quay by the sea; where it climbs, land covers its wall.
TEST_F(AlpsSceneryTest, CoastsHaveNoLargeBareWall)
{
    BiomeProfile look;
    look.Bank->AlpsFront = look.Waters->FrontLake = look.Waters->ShoreBreak = true;
    look.Course->AshlarSpans = {{0, 1}};
    const auto land = Land(look, {SegmentSpec::Flat(90),
                                  SegmentSpec::HillLarge(60, 9),
                                  SegmentSpec::Flat(90),
                                  {Core::TrackSegmentKind::BoatCard, 88, 3.2f},
                                  SegmentSpec::Flat(30)});
    const FrontBank bank(*land);
    std::vector<FrontWater> bays;
    for (FrontWater::Sheet& bay : FrontWater::LakesOf(*land))
        bays.emplace_back(*land, std::move(bay));
    EXPECT_EQ(bays.size(), 4u);
    int quay = 0;
    for (float x = 10; x < land->LevelLength - 10; ++x)
    {
        const float lip = land->LipHeight(x);
        const auto bay = std::ranges::find_if(bays, [x](const FrontWater& water) { return water.Covers(x); });
        const float toWater = bay == bays.end() ? 100 : lip - bay->LevelAt(x), toLand = lip - bank.PointAt(x, -3.2f).Y;
        quay += bank.IsOpen(x);
        EXPECT_GT(toWater, 0.3f) << x;
        EXPECT_LT(std::min(toWater, toLand), 2) << x;
    }
    EXPECT_GT(quay, 150);

    bays.front().Build();
    const auto fittings = Named(*land, "FrontLakePiers");
    ASSERT_EQ(fittings.size(), 1u);
    for (const Vec3 point : fittings[0]->Get<MeshRenderer>()->Mesh->Data().Positions)
        EXPECT_LT(point.Y, land->CourseHeight(point.X)) << point.X;
}

// Kits take turns, keep off landmarks and claim their room.
TEST_F(AlpsSceneryTest, AccentsTakeTurnsAndMakeRoomForLandmarks)
{
    BiomeProfile look;
    look.City->AlpsAccents = {{.From = 0,
                               .To = 1,
                               .Z = 16,
                               .Spacing = 20,
                               .Kit = {Template::Find("alps/Barn_Red"), Template::Find("alps/Q_Haystack")}},
                              {.From = 0, .To = 1, .Z = 12, .Spacing = 3, .Kit = {Template::Find("alps/Hutte_A")}}};
    const auto land = Land(look, {SegmentSpec::Flat(400)});
    land->Heroes.push_back({{195, 0, 10}, {205, 12, 20}});
    Villages::PlaceAlpsAccents(*land);
    const auto placed = Named(*land, "");
    ASSERT_GT(placed.size(), 8u);
    EXPECT_EQ(land->HeroClear.size(), placed.size());
    for (const Object* thing : placed)
    {
        const bool isBarn = thing->Name == "Barn_Red";
        EXPECT_TRUE(isBarn || thing->Name == "Q_Haystack") << thing->Name; // runs that are too dense are none
        EXPECT_GE(std::abs(thing->Position().X - 200), isBarn ? 28 : 12);
    }
}

TEST_F(AlpsSceneryTest, SlopesGetWallsWhereTheyRiseEnough)
{
    BiomeProfile look;
    look.Ground->SlopeStones = true;
    look.Ground->SlopeSteps = 3;
    look.Ground->SlopeSpan = {0, 1};
    const auto walls = [&](float rise)
    {
        look.Ground->SlopeRise = rise;
        const auto land = Land(look, {SegmentSpec::Flat(100)});
        AlpsScenery::BuildSlopeStones(*land);
        return Named(*land, "SlopeStones").size();
    };
    EXPECT_EQ(walls(2.2f), 1u);
    EXPECT_EQ(walls(0.1f), 0u);
}

// A house that hides an item box is taken away after it got its plinth.
TEST_F(AlpsSceneryTest, PlinthsGoWithTheirHouses)
{
    for (const bool isTaken : {false, true})
    {
        const auto land = Land({}, {SegmentSpec::Flat(60), SegmentSpec::HillLarge(60, 9), SegmentSpec::Flat(60)});
        Object& house = land->Place(*Template::Find("alps/Hutte_A"), {75, land->GroundHeight(75, 12), 12}, 0);
        EXPECT_GT(land->Seat(house), 0.5f);
        if (isTaken)
            house.Destroy();
        land->FlushTerraces();
        EXPECT_EQ(Named(*land, "Terraces").size(), isTaken ? 0u : 1u);
    }
}
}
