/*
 * Tries wishes of a look one at a time, each on a short course made for it. A test sets fields of
 * the look, makes the land from it, runs the placing step in question, and then measures the
 * bounds of what now stands there. Where a step needs something that an earlier one would have
 * left, such as a landmark or a house front, the test puts it there by hand. Most places are given
 * as parts of the course's length, so 0.5 on a course of 800 means 400.
 */
#include "Engine/Render/Material.h"
#include "Engine/Render/Renderer.h"
#include "Track/LandTest.h"
#include "Track/Look/AirLook.h"
#include "Track/RaceEye.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Scenery/BackWalls.h"
#include "Track/Scenery/Bank/BankLook.h"
#include "Track/Scenery/BoxClearance.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/City/CityScenery.h"
#include "Track/Scenery/City/Skyline.h"
#include "Track/Scenery/City/StreetDressing.h"
#include "Track/Scenery/Decor.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Scenery/Dressing.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/Landmarks.h"
#include "Track/Scenery/MarkLook.h"
#include "Track/Scenery/Sky.h"
#include "Track/Scenery/Villages.h"
#include "Track/Scenery/Water/FrontWater.h"
#include "Track/Scenery/Water/WaterLook.h"

// What a look may ask for, though none of the game's levels does yet: the tests of whole levels don't come by here.
namespace Tornik::Track
{
namespace
{
// Keeps the order of the names, which matters to steps that treat the first one differently.
std::vector<TemplatePtr> Find(std::initializer_list<const char*> names)
{
    std::vector<TemplatePtr> found;
    for (const char* const name : names)
        found.push_back(Template::Find(name));
    return found;
}

class LookWishesTest : public LandTest
{
protected:
    // Whether they stand side by side, with no more than that between them.
    static void ExpectRow(const std::vector<Object*>& row, float gap)
    {
        // Expects the row sorted from left to right, as Named returns it. Overlapping is allowed,
        // and a row of fewer than two things passes without a check.
        for (std::size_t i = 1; i < row.size(); ++i)
        {
            const float end = Scenery::WorldBounds(*row[i - 1]).Max.X;
            EXPECT_LT(Scenery::WorldBounds(*row[i]).Min.X, end + gap) << end;
        }
    }

    // To be filled before the call of Land, which makes a profile of its own from it. Each test
    // starts with a new one, because the framework makes a new fixture for each.
    BiomeProfile Look;
};
}

// Of a look that can't be read there is nothing at all.
TEST_F(LookWishesTest, LandWithoutALookIsGreen)
{
    const auto land = Land(PlainLook(), Core::TrackProfile::Build(std::vector{SegmentSpec::Flat(60)}));
    const Color32 ground = land->ApronTone(30, 10);
    // Green has to be strong in itself and stronger than red, which rules out grey and brown
    // ground.
    EXPECT_GT(ground.G, 120);
    EXPECT_GT(ground.G, ground.R);
}

TEST_F(LookWishesTest, TreesBeforeTheCourseStayBelowItsEdge)
{
    Look.Decor->FrontTrees = Find({"north/RovLadin_B"});
    // The viaduct gives the trees a stretch to leave out, and the hill gives them an edge that
    // rises and falls.
    const auto land = Land(Look, {SegmentSpec::Flat(60),
                                  {Core::TrackSegmentKind::Viaduct, 40, 0},
                                  SegmentSpec::HillLarge(60, 9),
                                  SegmentSpec::Flat(60)});
    Decor::PlaceFrontGrove(*land);
    const auto trees = Named(*land, "RovLadin");
    EXPECT_GT(trees.size(), 30u);
    for (Object* const tree : trees)
    {
        const Vec3 at = tree->LocalPosition();
        EXPECT_FALSE(land->OnBridge(at.X)) << at.X;
        // The limit follows the height of the course at each tree, and it is higher the nearer the
        // tree is to the eye. The 0.6 leaves room for a tip that reaches a little over the line of
        // sight.
        EXPECT_LE(Scenery::WorldBounds(*tree).Max.Y, RaceEye::HighestBefore(land->CourseHeight(at.X), at.Z) + 0.6f);
    }
}

TEST_F(LookWishesTest, RoofsBehindTheStreetCloseTheirRowAndHideNoBox)
{
    Look.City->RoofRow = Find({"istanbul/Pera_A", "istanbul/Pera_B"});
    Look.City->RoofRowSpans = {{0.1f, 0.9f}};
    Look.Decor->ClearBoxWindows = true;
    // The box in the middle gives the roofs something to hide; without it the last check would
    // have nothing to find.
    const auto land = Land(Look, {SegmentSpec::Flat(90), SegmentSpec::ItemBox(8, 0), SegmentSpec::Flat(150)});
    Villages::PlaceRoofRow(*land);
    const auto roofs = Named(*land, "RoofRow_");
    ASSERT_GT(roofs.size(), 8u);
    ExpectRow(roofs, 0.1f);
    EXPECT_LT(Scenery::WorldBounds(*roofs.front()).Min.X, 0.1f * land->LevelLength + 1);
    // A result below 0 means that no box is blocked.
    for (Object* const roof : roofs)
        EXPECT_LT(BoxWindow::Blocking(land->Track.get(), Scenery::WorldBounds(*roof), {}), 0);
}

// The houses of a village without districts, edge to edge when the look wants them so.
TEST_F(LookWishesTest, VillageStreetIsClosed)
{
    Look.City->StreetFronts = Find({"alps/AlpenHaus_A", "alps/HayBarn", "alps/Hutte_A"});
    Look.City->StreetAlignBounds = true;
    const auto land = Land(Look, {SegmentSpec::Flat(200)});
    ASSERT_TRUE(CityScenery::PlaceStreet(*land));
    // An empty start takes all that stands on the land, so the street has to consist of houses
    // alone.
    const auto houses = Named(*land, "");
    ASSERT_GT(houses.size(), 12u);
    ExpectRow(houses, 4.6f); // now and then there's a lane
    std::size_t closed = 0;
    for (std::size_t i = 1; i < houses.size(); ++i)
    {
        const float gap = Scenery::WorldBounds(*houses[i]).Min.X - Scenery::WorldBounds(*houses[i - 1]).Max.X;
        // Neighbours may overlap by less than 0.1, and a gap below 0.1 counts as closed.
        EXPECT_GT(gap, -0.1f);
        closed += gap < 0.1f;
        EXPECT_NE(houses[i]->Name, houses[i - 1]->Name);
    }
    // More than half as many closed gaps as houses: 13 houses have 12 gaps, and at least 7 of them
    // must be closed.
    EXPECT_GT(2 * closed, houses.size());
}

// A landmark gets its company to both sides, clear of it, and claims that room.
TEST_F(LookWishesTest, CompanyOfALandmarkLeavesItFree)
{
    Look.Marks->HeroFlanks = Find({"alps/Hutte_A", "alps/HayBarn"});
    Look.Marks->HeroFlankNative = true;
    Look.Marks->HeroGround = Color{0.5f, 0.4f, 0.3f, 1};
    const auto land = Land(Look, {SegmentSpec::Flat(300)});
    const Bounds hero{{140, 0, 12}, {160, 14, 24}};
    // Entered by hand, since no step has placed a landmark here; the setting is built around this
    // box.
    land->Heroes.push_back(hero);
    Dressing::PlaceHeroSettings(*land);
    EXPECT_EQ(Named(*land, "HeroGround").size(), 1u);
    int sides[2] = {};
    for (const char* const name : {"Hutte_A", "HayBarn"})
        for (Object* const house : Named(*land, name))
        {
            const Bounds of = Scenery::WorldBounds(*house);
            // Half a metre of free ground on both sides: a house ends before 139.5 or begins after
            // 160.5.
            EXPECT_TRUE(of.Max.X < hero.Min.X - 0.5f || of.Min.X > hero.Max.X + 0.5f) << of.Min.X;
            EXPECT_TRUE(land->InHeroClear(of.Min.X, of.Max.X));
            // The comparison serves as index: 0 for a house to the left of the landmark, 1 for one
            // to the right.
            ++sides[of.Min.X > hero.Max.X];
        }
    EXPECT_EQ(sides[0], 2);
    EXPECT_EQ(sides[1], 2);
}

TEST_F(LookWishesTest, WayOutBeginsWithItsOwnHouseOnce)
{
    Look.Decor->ZoneDressing = Find({"alps/HayBarn"});
    // The first of the list opens the way out and comes once; the rest then repeats. On this
    // course of 800 the change lies at 400, so the barns end before it, and the single house
    // stands between it and the first haystack.
    Look.Decor->ZoneDressingExit = Find({"alps/Hutte_A", "alps/Q_Haystack"});
    Look.Decor->ZoneExitFrom = 0.5f;
    const auto land = Land(Look, {SegmentSpec::Flat(800)});
    Dressing::PlaceZoneDressing(*land);
    const auto house = Named(*land, "Hutte_A"), stacks = Named(*land, "Q_Haystack"), barns = Named(*land, "HayBarn");
    ASSERT_EQ(house.size(), 1u);
    ASSERT_GT(stacks.size(), 4u);
    ASSERT_GT(barns.size(), 4u);
    EXPECT_GT(house[0]->LocalPosition().X, 0.5f * land->LevelLength);
    EXPECT_LT(house[0]->LocalPosition().X, stacks.front()->LocalPosition().X);
    EXPECT_LT(barns.back()->LocalPosition().X, 0.5f * land->LevelLength);
}

TEST_F(LookWishesTest, NothingStandsTwiceInARowBesideACourse)
{
    Look.Decor->ZoneDressing = Find({"alps/HayBarn", "alps/Q_Haystack", "alps/Hutte_A"});
    const auto land = Land(Look, {SegmentSpec::Flat(1200)});
    Dressing::PlaceZoneDressing(*land);
    const auto placed = Named(*land, "");
    ASSERT_GT(placed.size(), 15u);
    // Only direct neighbours are compared. The same thing may come back after another.
    for (std::size_t i = 1; i < placed.size(); ++i)
        EXPECT_NE(placed[i]->Name, placed[i - 1]->Name) << placed[i]->LocalPosition().X;
}

// Strewn landmarks take turns; trees before one go, and those beside it stay.
TEST_F(LookWishesTest, LandmarksWithoutPlacesTakeTurnsAndAreSeen)
{
    Look.Landmarks = Find({"alps/Landmark_Hallstatt", "alps/Landmark_Seceda"});
    Look.Marks->LandmarksInOrder = true;
    Look.Marks->LandmarkSpacing = 120;
    Look.Marks->LandmarkZ = 40;
    Look.Marks->LandmarkScale = 0.5f;
    Look.Marks->MarkClearNear = true;
    const auto land = Land(Look, {SegmentSpec::Flat(700)});
    Landmarks::PlaceLandmarks(*land);
    ASSERT_GT(land->FarMarks.size(), 3u);
    // With two landmarks the even places get the first and the odd ones the second.
    for (std::size_t i = 0; i < land->FarMarks.size(); ++i)
        EXPECT_EQ(land->FarMarks[i]->Name, Look.Landmarks[i % 2]->Name);

    const Bounds mark = Scenery::WorldBounds(*land->FarMarks[1]);
    const TemplatePtr tree = Template::Find("north/RovLadin_B");
    // References and not plain pointers, because the clearing may destroy the trees, and the test
    // still asks about them afterwards. Either an empty reference or a destroyed object counts as
    // gone.
    const Ref<Object> before(&land->Place(*tree, {mark.Center().X, 0, 8}));
    // One metre behind the front of the landmark, so it hides nothing, though it stands at the
    // same place along the course as the other tree.
    const Ref<Object> behind(&land->Place(*tree, {mark.Center().X, 0, mark.Min.Z + 1}));
    Dressing::ClearNearTreesBeforeMarks(*land);
    EXPECT_TRUE(!before || before->IsDestroyed());
    EXPECT_TRUE(behind && !behind->IsDestroyed());
}

TEST_F(LookWishesTest, LampsLightTheGroundBelowThem)
{
    Look.Air->LightPoolMaterial = Material::Find("World");
    const auto land = Land(Look, {SegmentSpec::Flat(60), SegmentSpec::HillLarge(60, 9)});
    // The lamp stands on the hill, which runs from 60 to 120, so its pool has to bend with the
    // ground. The house at 40 is there to show that other things get no pool.
    land->Place(*Template::Find("istanbul/SokakLambasi"), land->P(80, 6));
    land->Place(*Template::Find("alps/Hutte_A"), land->P(40, 12));
    Sky::PlaceLightPools(*land);
    const auto pools = Named(*land, "LightPool");
    ASSERT_EQ(pools.size(), 1u);
    EXPECT_NEAR(pools[0]->LocalPosition().X, 80, 0.01f);
    const Vec3 middle = pools[0]->LocalPosition();
    for (const Vec3 point : pools[0]->Get<MeshRenderer>()->Mesh->Data().Positions) // it lies on the slope
    {
        // The points of the mesh count from the middle of the pool. Those in front of the apron
        // are compared with the height at its near edge.
        const Vec3 at = middle + point;
        EXPECT_NEAR(at.Y, land->ApronHeight(at.X, std::max(at.Z, Scenery::ApronNear)), 0.15f);
    }
}

// Real houses in the place of painted ones: low enough for the picture, and lower before a landmark.
TEST_F(LookWishesTest, ModelsOfTheSkylineLeaveLandmarksInSight)
{
    Look.IstanbulCity = Look.City->ModelSkyline = true;
    Look.Backdrop = BackdropKind::City;
    Look.City->StreetFronts = Find({"istanbul/Pera_A", "istanbul/Pera_B"});
    const auto land = Land(Look, {SegmentSpec::Flat(300)});
    // A landmark behind the skyline, 30 high, that the houses around 150 have to leave in sight.
    land->Heroes.push_back({{140, 0, 60}, {160, 30, 80}});
    Skyline::Build(*land);
    const auto houses = Named(*land, "Pera");
    ASSERT_GT(houses.size(), 15u);
    for (Object* const house : houses)
    {
        const Bounds of = Scenery::WorldBounds(*house);
        EXPECT_GT(of.Min.Z, 30);
        // Two limits, of which the lower one counts: 11.1 anywhere, and the cap at the middle of
        // the house plus 1, which depends on the landmarks.
        EXPECT_LT(of.Size().Y, std::min(11.1f, Skyline::Cap(*land, of.Center().X, 31) + 1)) << of.Center().X;
    }
}

// From there on the sea comes up to the street: no house stands in it, and the quay reaches to the end.
TEST_F(LookWishesTest, QuayMayStayOpenToTheEnd)
{
    Look.IstanbulCity = true;
    Look.City->QuayOpenFrom = 0.5f;
    Look.City->Districts.resize(1);
    Look.City->Districts[0].Fronts = Find({"istanbul/Pera_A", "istanbul/Pera_B"});
    // With a length of 330 the quay opens at 165, in the middle of the descent from 150 to 180. So
    // the water has to stay below the course while that is still going down.
    const auto land = Land(Look, {SegmentSpec::Flat(150), SegmentSpec::Descent(30, 6), SegmentSpec::Flat(150)});
    ASSERT_TRUE(CityScenery::BuildTerraceApron(*land));
    ASSERT_TRUE(CityScenery::PlaceStreet(*land));
    const float open = 0.5f * land->LevelLength;
    EXPECT_EQ(Named(*land, "SeaQuay").size(), 1u);
    // Looks every 5 metres from just behind the opening to the end; the water must lie more than
    // half a metre below the course.
    for (float x = open + 1; x < land->LevelLength; x += 5)
        EXPECT_LT(land->City.QuayWaterAt(x), land->CourseHeight(x) - 0.5f) << x;
    const auto houses = Named(*land, "Pera");
    ASSERT_GT(houses.size(), 5u);
    // The houses are sorted by their left edge, so the last one is the one that could reach into
    // the open part.
    EXPECT_LT(Scenery::WorldBounds(*houses.back()).Max.X, open);
}

TEST_F(LookWishesTest, TreesOnABankOfSnowStayOutOfSight)
{
    Look.Waters->FrontLake = Look.Waters->FrontIce = Look.Waters->FrontIceStepped = true;
    Look.Waters->FrontLakeDrop = 5;
    Look.Waters->FrontBankHeight = 4.5f;
    Look.Decor->GroveTrees = Find({"north/RovLadin_B"});
    const auto land = Land(Look, {SegmentSpec::Flat(200)});
    WaterScenery::BuildFrontLakes(*land);
    const auto trees = Named(*land, "RovLadin");
    EXPECT_GT(trees.size(), 20u);
    // The course is flat at height 0, so one line of sight holds for its whole length, and the
    // limit depends on the depth of the tree alone.
    for (Object* const tree : trees)
        EXPECT_LT(Scenery::WorldBounds(*tree).Max.Y, RaceEye::HighestBefore(0, tree->LocalPosition().Z));
}

// The far wall of a valley may change on the way out, and end in a piece of its own.
TEST_F(LookWishesTest, ValleyWallHasItsOwnWayOutAndEnd)
{
    Look.Ground->ValleyWall = Find({"alps/FarPeak_A"});
    Look.Ground->ValleyWallTo = 1;
    Look.Ground->ValleyWallExit = Template::Find("alps/FarHill_A");
    Look.Ground->ValleyWallExitFrom = 0.6f;
    Look.Ground->ValleyWallEnd = Template::Find("north/RovLadin_B"); // so narrow that it takes several
    // On this course of 900 the wall changes at 540. The last piece of the first kind has to begin
    // before that, and the first of the next kind may begin at most 1 earlier.
    const auto land = Land(Look, {SegmentSpec::Flat(900)});
    BackWalls::BuildBackWalls(*land);
    const auto first = Named(*land, "FarPeak_A"), out = Named(*land, "FarHill_A"), end = Named(*land, "RovLadin_B");
    ASSERT_FALSE(first.empty() || out.empty() || end.empty());
    EXPECT_LT(Scenery::WorldBounds(*first.back()).Min.X, 0.6f * land->LevelLength);
    EXPECT_GE(Scenery::WorldBounds(*out.front()).Min.X, 0.6f * land->LevelLength - 1);
    // No gap at all is allowed here, as sky would show between the narrow pieces; together they
    // must reach beyond the end of the course.
    ExpectRow(end, 0);
    EXPECT_GT(Scenery::WorldBounds(*end[0]).Min.X, Scenery::WorldBounds(*out.back()).Min.X);
    EXPECT_GT(Scenery::WorldBounds(*end.back()).Max.X, land->LevelLength);
}

// Ice before the course looks like ice, and a lake with banks has its second stretch and leaves a gallery dry.
TEST_F(LookWishesTest, FrontWaterIsWhatAndWhereTheLookSays)
{
    Look.Waters->FrontLake = Look.Waters->FrontIce = true;
    Look.Waters->FrontIce2Material = Material::Find("course/Scenery");
    const auto frozen = Land(Look, {SegmentSpec::Flat(200)});
    WaterScenery::BuildFrontLakes(*frozen);
    // Both the material and the ice itself have to be asked for; the ice is switched off again for
    // the second land below.
    EXPECT_EQ(Named(*frozen, "FrontLake")[0]->Get<MeshRenderer>()->Materials[0], Look.Waters->FrontIce2Material);

    Look.Waters->FrontIce = false;
    Look.AlpsRoutes = Look.Bank->AlpsFront = Look.Routes->GalataGallery = true;
    Look.Waters->FrontLakeTo = 0.5f;
    Look.Routes->GalataFrom = 0.2f;
    Look.Routes->GalataTo = 0.3f;
    Look.Waters->FrontLake2 = {0.7f, 0.9f};
    const auto land = Land(Look, {SegmentSpec::Flat(1000)});
    const auto lakes = FrontWater::LakesOf(*land);
    ASSERT_EQ(lakes.size(), 3u);
    // The gallery from 200 to 300 cuts the first stretch, which would run from 0 to 500, in two,
    // with about 2.6 kept free on each side. The second stretch, from 700 to 900, is untouched and
    // comes last.
    for (const auto& [i, from, to] : {std::tuple{0u, 0.0f, 197.4f}, {1u, 302.6f, 500.0f}, {2u, 700.0f, 900.0f}})
    {
        EXPECT_NEAR(lakes[i].Along.From, from, 1.5f);
        EXPECT_NEAR(lakes[i].Along.To, to, 1.5f);
    }
}

// A train stands on level ground, or not at all.
TEST_F(LookWishesTest, TrainsStandOnLevelGround)
{
    Look.Decor->ZoneDressing = Find({"alps/RackTrain"});
    // The hill between the flat parts rises by 30 and offers places where a train would stand
    // askew.
    const auto land = Land(Look, {SegmentSpec::Flat(200), SegmentSpec::HillLarge(200, 30), SegmentSpec::Flat(200)});
    Dressing::PlaceZoneDressing(*land);
    const auto trains = Named(*land, "RackTrain");
    EXPECT_GT(trains.size(), 3u);
    for (Object* const train : trains)
    {
        const Bounds of = Scenery::WorldBounds(*train);
        // Both ends are measured: on a slope one of them would hang in the air or sink into the
        // ground, even if the middle fitted.
        for (const float x : {of.Min.X, of.Max.X})
            EXPECT_NEAR(land->GroundHeight(x, of.Center().Z), of.Min.Y, 0.3f) << x;
    }
}

// The sides of a house that stands free are dressed, whether its rules measure them or take its bounds.
TEST_F(LookWishesTest, FreeSidesOfHousesAreDressed)
{
    Look.City->SideDress = true;
    for (const bool isMeasured : {false, true})
    {
        Look.BogazRules = isMeasured;
        const auto land = Land(Look, {SegmentSpec::Flat(100)});
        Object& house = land->Place(*Template::Find("istanbul/IstanbulEv_A"), {50, 0, 10});
        const Bounds of = Scenery::WorldBounds(house);
        // The sides are dressed from this list and not from the scene, so a house placed by hand
        // has to be entered together with its bounds.
        land->City.FrontBoxes.push_back({Ref<Object>(&house), of, true});
        StreetDressing::DressSides(*land);
        const auto sides = Named(*land, "TerracesSides");
        ASSERT_EQ(sides.size(), 1u) << isMeasured;
        const Bounds dress = Scenery::WorldBounds(*sides[0]);
        // The dress has to cover the width of the house to within half a metre at either side, and
        // may not rise above its top by 0.1 or more.
        EXPECT_NEAR(dress.Min.X, of.Min.X, 0.5f) << isMeasured;
        EXPECT_NEAR(dress.Max.X, of.Max.X, 0.5f) << isMeasured;
        EXPECT_LT(dress.Max.Y, of.Max.Y + 0.1f) << isMeasured;
    }
}
}
