/*
 * The placement rules are tested on their own first, with small courses and bare bounds. After
 * that a whole BiomeView is built in an off-screen application, and its objects are walked to see
 * that they are finite, repeatable and out of the way of item boxes and runners. A look is applied
 * before the course is built, and the same view is built again and again, so what an earlier build
 * left behind mustn't show in the next.
 */
#include <gtest/gtest.h>

#include "Core/Track/TrackProfile.h"
#include "Engine/Application.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Scene.h"
#include "Track/Look/AirLook.h"
#include "Track/Look/BiomeEnvironment.h"
#include "Track/Routes/GalataBridge.h"
#include "Track/Scenery/BiomeView.h"
#include "Track/Scenery/BoxWindow.h"
#include "Track/Scenery/Camp.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/LandmarkClearance.h"
#include "Track/Scenery/MarkLook.h"
#include "Track/Scenery/Scenery.h"
#include "Track/Scenery/Sky.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Story/StoryCatalog.h"

namespace Tornik::Track
{
namespace
{
using Core::SegmentSpec;

Core::TrackProfile Course(std::vector<SegmentSpec> segments)
{
    return Core::TrackProfile::Build(segments);
}

// The item box that a thing hides, or -1. Land, water and landmarks may.
int HiddenBy(Object& thing, const BiomeProfile& look, const Core::TrackProfile& course)
{
    // Built objects are matched to landmarks by the start of their name, so a suffix after the
    // template's name does no harm. Empty entries in the list are skipped.
    const bool isLandmark = std::ranges::any_of(look.Landmarks, [&thing](const TemplatePtr& landmark)
                                                { return landmark && thing.Name.starts_with(landmark->Name); });
    const ThingKind kind = KindOf(thing);
    // Left out besides landmarks: what is gone or inactive, what has no kind, what is low, and the
    // names that BoxWindow exempts.
    if (thing.IsDestroyed() || !thing.IsActive() || isLandmark || kind == ThingKind::None || IsLow(kind) ||
        BoxWindow::Exempt(thing.Name))
        return -1;
    // Loose things are only tested up to NearDepth, everything else up to BuildingDepth.
    const bool isLoose = IsLoose(kind);
    return BoxWindow::Blocking(&course, WorldBoundsOf(thing),
                               {.MaxDepth = isLoose ? BoxSight::NearDepth : BoxSight::BuildingDepth});
}

class SceneryTest : public testing::Test
{
private:
    // It has to stand before View: members are set up in the order of their declaration and View
    // already adds to the current scene. They go in the reverse order, so the application outlives
    // the reference.
    Application _application{{.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30}};

protected:
    BiomeView& View = Scenes::Current().Add("Biome").Add<BiomeView>();
};
}

TEST(BoxWindow, KeepsTheViewOfABoxFree)
{
    const auto course = Course({SegmentSpec::Flat(100), SegmentSpec::ItemBox(8, 0), SegmentSpec::Flat(60)});
    const float x = course.ItemBoxes().at(0);
    const auto shiftOf = [&](float at, float z)
    {
        const Bounds lamp = BoxSight::Around({x + at, 1.5f, z}, {0.25f, 1.5f, 0.25f});
        return BoxWindow::ClearShift(&course, lamp, 25, {}, {});
    };
    // The sign tells the way out: a lamp a metre before the box goes back, one 3 m past it goes
    // on, and 0 means that it may stay.
    EXPECT_LT(shiftOf(-1, 3.1f), 0);
    EXPECT_GT(shiftOf(3, 3.1f), 0);
    EXPECT_EQ(shiftOf(8, 3.1f), 0);
    EXPECT_EQ(shiftOf(0, 61), 0); // too far away to hide anything
    EXPECT_TRUE(BoxWindow::Exempt("SeaFoam") && !BoxWindow::Exempt("sea") && !BoxWindow::Exempt("Pyramid"));
}

TEST(LandmarkClearance, LooksForAPlaceBesideWhatHappens)
{
    const auto course = Course({SegmentSpec::Flat(14), SegmentSpec::LowObstacle(12, 1), SegmentSpec::Flat(200)});
    const float middle = (course.Obstacles()[0].Start + course.Obstacles()[0].End) / 2;
    // Half the obstacle's length and a metre of margin at each end.
    const float half = (course.Obstacles()[0].End - course.Obstacles()[0].Start) / 2 + 1;
    // The stretch of 10 m takes in the whole obstacle with both margins, so the result is their
    // full length, not a share.
    EXPECT_FLOAT_EQ(LandmarkClearance::Occlusion(&course, middle - 5, middle + 5), 2 * half);
    EXPECT_GT(LandmarkClearance::Occlusion(&course, middle - 5, middle + 5, 30), 0);
    const auto spot = [&](float x) { return LandmarkClearance::FindSpot(&course, x, 10, -100, 0, 0); };
    EXPECT_EQ(spot(120), 120);
    // The thing is 10 m wide. To clear the obstacle its middle must lie 5 m and the obstacle's
    // half before the obstacle's middle.
    EXPECT_LT(spot(middle - 1), middle - 5 - half);
    const auto hidden = [](float x, float side, float z) {
        return LandmarkClearance::HiddenAtStart({{x - side, 0, z}, {x + side, 20, z + 9}});
    };
    // Here the result is a share of the thing's width: 1 is wholly hidden, 0 is in full view.
    EXPECT_FLOAT_EQ(hidden(4, 5, 40), 1);
    EXPECT_EQ(hidden(30, 5, 40), 0);
    EXPECT_GT(hidden(-45, 15, 40), 0.5f); // behind the picture's edge
    EXPECT_LT(hidden(4, 90, 62), 0.25f);  // a whole massif shows to both sides of the gate
}

TEST(Camp, KeepsTreesOffWhatTheLessonShows)
{
    EXPECT_EQ(Camp::CampSignText(3, "DODGE"), "3 · DODGE");
    // Number 0 leaves the bare word, without a digit or a dot.
    EXPECT_EQ(Camp::CampSignText(0, "DODGE"), "DODGE");
    // The kit spans 50 to 54 along the course. A tree hides it only if the two overlap there and
    // the tree stands far enough in front, so the second case fails on depth and the third on x.
    const auto hides = [](Extent tree, float z) { return Camp::CampKitOverlap({50, 54}, 20, tree, z, {4, 10}); };
    EXPECT_TRUE(hides({50, 53}, 8));
    EXPECT_FALSE(hides({50, 53}, 19.6f)); // behind it
    EXPECT_FALSE(hides({100, 103}, 8));
}

TEST(Sky, ClearsAndDarkensTowardsTheEnd)
{
    BiomeProfile look;
    // A look that sets neither start has no clearing and no dusk, even at the finish.
    EXPECT_EQ(Sky::ClearAt(look, 1), 0);
    EXPECT_EQ(Sky::DuskAt(look, 1), 0);
    look.Air->FogClearFrom = 0.9f;
    look.Air->DuskFrom = 0.5f;
    // From 0.9 on, 0.03 of the course brings half the clearing and by 0.97 it's complete. Dusk, in
    // contrast, only reaches 1 at the very end.
    EXPECT_NEAR(Sky::ClearAt(look, 0.93f), 0.5f, 1e-3f);
    EXPECT_EQ(Sky::ClearAt(look, 0.97f), 1);
    EXPECT_EQ(Sky::DuskAt(look, 0.5f), 0);
    EXPECT_EQ(Sky::DuskAt(look, 1), 1);
}

TEST_F(SceneryTest, SnowStopsWhereAStormLifts)
{
    const LevelDefinition& level = *StoryCatalog::OfTheGame().Get({1, 7});
    const Core::TrackProfile course = level.Track()->BuildProfile();
    Object& camera = Scenes::Current().Add("Camera");
    camera.Add<Camera>().IsMain = true;
    // The weather gets the camera, whose place along the course decides how much snow is to be
    // seen.
    Object& weather = *BiomeEnvironment::SpawnWeather(level.Biome().get(), &camera);
    View.ApplyBiome(level.Biome());
    View.Build(course);
    const auto coverAt = [&](float x)
    {
        camera.SetPosition({x, 3, -12});
        // The cover changes while a frame runs, so the camera has to be moved first and the colour
        // read afterwards.
        Application::Current().RunFrame();
        return weather.GetAllBelow<MeshRenderer>().front()->Properties.GetColor("_BaseColor").A;
    };
    EXPECT_GT(coverAt(0), 0.2f);
    // Exactly 0: a faint rest of snow at the finish would fail.
    EXPECT_EQ(coverAt(course.Length()), 0);
    EXPECT_GT(coverAt(0), 0.2f); // after a rewind, or in the next race
}

// In every level: the land meets the course, everything stands somewhere, the same in each build, and nothing but what
// the report names hides an item box.
TEST_F(SceneryTest, IsWholeInEveryLevel)
{
    const StoryCatalog& story = StoryCatalog::OfTheGame();
    for (const int world : {0, 1, 2, 3, 4})
        for (const int level : {1, 4, 9})
        {
            SCOPED_TRACE(std::to_string(world) + "/" + std::to_string(level));
            const auto* const of = story.Get({world, level});
            const Core::TrackProfile course = of->Track()->BuildProfile();
            View.ApplyBiome(of->Biome());
            // Builds the land and sums up all active positions. The sum serves as a fingerprint:
            // two builds of one course must give the very same, so whatever is scattered has to be
            // scattered alike each time.
            const auto build = [&]
            {
                View.Build(course);
                Vec3 sum;
                int count = 0;
                View.Owner().Walk(Object::Which::Active,
                                  [&](Object& object)
                                  {
                                      sum += object.Position();
                                      ++count;
                                      return true;
                                  });
                EXPECT_GT(count, 200);
                return sum;
            };
            const Vec3 first = build();
            // One bad position is enough to spoil the sum, since infinity and NaN carry through
            // every addition.
            EXPECT_TRUE(std::isfinite(first.X) && std::isfinite(first.Y) && std::isfinite(first.Z));
            EXPECT_EQ(build(), first);
            EXPECT_EQ(View.BoxClearReport().find("cikamadi"), std::string::npos) << View.BoxClearReport();
            const Object& land = *View.Owner().FindChild("BiomeStatic");
            for (int i = 0; i < land.ChildCount(); ++i)
            {
                Object& thing = land.Child(i);
                EXPECT_EQ(HiddenBy(thing, *of->Biome(), course), -1) << thing.Name << " at " << thing.Position().X;
                const Bounds box = WorldBoundsOf(thing);
                const float x = box.Center().X;
                // Things wholly nearer than z = -3 stand between the camera and the runners. Those
                // less than 8 m wide may rise 0.7 m above the road at their middle; wider ones and
                // those off the course's ends aren't judged here.
                const bool isBefore = box.Max.Z < -3 && box.Size().X < 8 && x > 0 && x < course.Length();
                EXPECT_FALSE(isBefore && box.Max.Y > course.HeightAt(x) + 0.7f)
                    << thing.Name << " hides runners at " << x;
                // A stone that reaches into the depth from 0 to 2 is among the lanes. Unless its
                // kind is low, it may stick out of the road by half a metre at most, or runners
                // would try to dodge it.
                const bool isInLanes = IsStone(KindOf(thing)) && box.Min.Z < 2 && box.Max.Z > 0 && x > 0;
                EXPECT_FALSE(isInLanes && !IsLow(KindOf(thing)) && box.Max.Y > course.HeightAt(x) + 0.5f)
                    << thing.Name << " looks like an obstacle at " << x;
                // How far the underside is above the road. On the bridge a person's feet may be up
                // to 0.2 m over it or at least 2.5 m; anything between hangs in the air.
                const float over = box.Min.Y - course.HeightAt(x);
                const bool isOnBridge = GalataBridge::Bears(*of->Biome(), course.Length(), x);
                EXPECT_FALSE(isOnBridge && IsAlso(thing, "person") && over > 0.2f && over < 2.5f)
                    << thing.Name << " stands on neither road of the bridge at " << x;
            }
        }
}

// What no level asks for yet gets along with what they do ask for.
TEST_F(SceneryTest, IsWholeWithRareWishes)
{
    // Turns on many options at once, so that they also have to get along with each other. Spans
    // and starts are shares of the course: 0.8 is four fifths of the way.
    const auto wish = [](BiomeProfile& look)
    {
        look.Ground->ApronFine = look.Decor->ClearBoxes = look.Decor->DogaVariation = look.Marks->FinishMarkClear =
            look.City->KitVariation = true;
        look.Marks->LandmarkLowCamFit = look.Marks->MarkClearSide = look.Ground->PeakMassif = look.Decor->SinkRoadKit =
            look.City->StreetFresh2 = true;
        look.Decor->TurfSeat = look.City->VillageForest = look.Decor->BoxClearHeroFallback =
            look.Decor->BoxClearSeaMarks = true;
        look.Waters->BridgeShoreDip = look.Waters->HarborInset = look.Marks->HeroFlankBehind =
            look.Waters->FrontRockTall = true;
        look.Ground->ApronSandSpans = look.Ground->ApronBareSpans = look.Decor->FarTreeSkip = {{0.3f, 0.4f}};
        look.Ground->ApronSandFrom = look.Marks->FinishClearFrom = look.Decor->GroveLateFrom = look.Decor->TreesTo =
            0.8f;
        look.Decor->GroveLateShare = 0.6f;
        look.Decor->LateTrees = look.Decor->Bushes;
        look.Decor->FenceModule = 4;
        look.Ground->RiftWallFrom = 0.1f;
        look.Ground->RiftWallTo = 0.5f;
        look.Ground->RiftNotchFrom = 0.2f;
        look.Ground->RiftNotchTo = 0.25f;
        look.Decor->RoadPoleClear = 1;
        look.Decor->ZoneFlatRise = 1.5f;
        look.Marks->HeroFlanks = {Template::Find("alps/Hutte_A")};
        look.City->HillSkylineSpans = {{0.6f, 0.8f}};
        // The list runs parallel to Landmarks and needs one entry for each, so it's sized by them.
        look.LandmarkSink.assign(look.Landmarks.size(), true);
    };
    for (const int world : {0, 1, 2, 3, 4})
    {
        SCOPED_TRACE(world);
        const auto* const of = StoryCatalog::OfTheGame().Get({world, 4});
        const Core::TrackProfile course = of->Track()->BuildProfile();
        // The wishes go into a profile of our own, made from the level's; ApplyBiome then shares
        // it with the view.
        const auto look = std::make_shared<BiomeProfile>(*of->Biome());
        wish(*look);
        View.ApplyBiome(look);
        View.Build(course);
        Object& land = *View.Owner().FindChild("BiomeStatic");
        EXPECT_GT(land.ChildCount(), 200);
        for (int i = 0; i < land.ChildCount(); ++i)
        {
            Object& thing = land.Child(i);
            const Vec3 at = thing.Position();
            EXPECT_TRUE(std::isfinite(at.X + at.Y + at.Z)) << thing.Name;
            EXPECT_EQ(HiddenBy(thing, *look, course), -1) << thing.Name << " at " << at.X;
        }
    }
}

// Whoever wonders where the boats before a course are reads it.
TEST_F(SceneryTest, TellsWhatBecameOfBoats)
{
    // The sea has two steps, the second from half the course on, and the water before the course
    // lies 0.4 lower still.
    BiomeProfile look;
    look.Waters->FrontLake = look.Waters->FrontSeaLevel = true;
    look.Waters->FrontLakeDrop = 0.4f;
    look.Waters->SeaSteps = {{0, -1}, {0.5f, -2}};
    look.Waters->FrontBoats = {Template::Find("sea/Q_BoatRowingA")};
    View.ApplyBiome(std::make_shared<const BiomeProfile>(look));
    View.Build(Course({SegmentSpec::Flat(400)}));
    const std::string report = View.FrontBoatReport();
    // It opens with a count, and that count mustn't be 0: at least one boat found its place.
    EXPECT_TRUE(report.starts_with("konan ") && !report.starts_with("konan 0,")) << report;
    // 330 of 400 m is past the half, so the step of -2 holds there; less the drop of 0.4 this
    // gives -2.4. The flat road is at 0.0.
    EXPECT_TRUE(report.ends_with(" | deniz basamagi 2, x330 deniz -2.4 parkur 0.0")) << report;
}

// Hardly any course at all, a pit right at its start, no look: whatever a level may be, its land gets done.
TEST_F(SceneryTest, IsDoneOnTheOddestCourse)
{
    const StoryCatalog& story = StoryCatalog::OfTheGame();
    // The first is shorter than a single stride, the second begins and ends with a pit, and the
    // third leaves only a few metres around its box.
    const std::vector<Core::TrackProfile> courses = {
        Course({SegmentSpec::Flat(0.5f)}), Course({SegmentSpec::Gap(4), SegmentSpec::Flat(20), SegmentSpec::Gap(3)}),
        Course({SegmentSpec::Flat(12), SegmentSpec::ItemBox(8, 0), SegmentSpec::Flat(6)})};
    const auto build = [this, &courses]
    {
        for (const Core::TrackProfile& course : courses)
        {
            View.Build(course);
            View.Owner().Walk(Object::Which::Active,
                              [](const Object& object)
                              {
                                  const Vec3 at = object.Position();
                                  EXPECT_TRUE(std::isfinite(at.X + at.Y + at.Z)) << object.Name;
                                  return true;
                              });
        }
    };
    // No look has been applied to the view yet, and it must build all the same.
    build();
    // Fifty looks on three courses each, all in one view: 150 builds, which is why only the
    // positions are looked at.
    for (const int world : {0, 1, 2, 3, 4})
        for (int level = 1; level <= 10; ++level)
        {
            SCOPED_TRACE(std::to_string(world) + "/" + std::to_string(level));
            View.ApplyBiome(story.Get({world, level})->Biome());
            build();
        }
}
}
