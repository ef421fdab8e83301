/*
 * Checks what the city scenery places beside a course by running its building steps and reading
 * back the results. The fixture makes a Scenery over one short course with an item box and a drop;
 * a test fills in a look first, calls the steps it is about, and then goes through the children of
 * Static by name or the lists in City. Terraces, where a test needs them, are there before the
 * street is filled, because the street stands on them. Many tests also demand a least number of
 * objects, so that their loops can't pass by finding nothing.
 */
#include <gtest/gtest.h>

#include "Core/Track/TrackProfile.h"
#include "Engine/Application.h"
#include "Engine/Scene/Scene.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Scenery/BoxWindow.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/City/CityScenery.h"
#include "Track/Scenery/City/FarShore.h"
#include "Track/Scenery/City/FrontChoice.h"
#include "Track/Scenery/City/Skyline.h"
#include "Track/Scenery/City/StreetDressing.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Scenery/Dressing.h"
#include "Track/Scenery/MarkLook.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Scenery/Water/WaterScenery.h"

namespace Tornik::Track
{
namespace
{
using Core::SegmentSpec;

// Keeps the order given and any repeats, so naming a template twice yields two entries. The flag
// test uses this to get two landmarks of one kind.
std::vector<TemplatePtr> Find(std::initializer_list<const char*> names)
{
    std::vector<TemplatePtr> found;
    for (const char* const name : names)
        found.push_back(Template::Find(std::string("istanbul/") + name));
    return found;
}

// The application is a member, so it is there before a test's body runs and outlives the scenery,
// which the body holds in a local pointer.
class CitySceneryTest : public testing::Test
{
protected:
    // A city on a course that goes up by a few steps.
    std::unique_ptr<Scenery> Build(BiomeProfile look)
    {
        // Level ground on both sides of a descent of 6, with a box in the first part: one course
        // offers a step, something to keep in sight and a long flat street.
        const std::vector<SegmentSpec> segments = {SegmentSpec::Flat(90), SegmentSpec::ItemBox(8, 0),
                                                   SegmentSpec::Flat(60), SegmentSpec::Descent(30, 6),
                                                   SegmentSpec::Flat(150)};
        const auto track = std::make_shared<const Core::TrackProfile>(Core::TrackProfile::Build(segments));
        look.IstanbulCity = true;
        Scenery::Order order;
        // The look goes in by value and is moved into shared, constant ownership, so a test has to
        // finish its settings before it calls Build.
        order.Look = std::make_shared<const BiomeProfile>(std::move(look));
        order.Track = track;
        order.Length = track->Length();
        return std::make_unique<Scenery>(Scenes::Current().Add("City"), std::move(order));
    }

private:
    Application _application{{.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30}};
};
}

TEST_F(CitySceneryTest, SquaresStepWithTheCourseAndQuaysLeaveRoomForTheirWater)
{
    BiomeProfile look;
    // Fractions of the course's length. The second span covers just a thousandth of it, well under
    // one unit here, and is expected to be dropped.
    look.City->QuayOpenSpans = {{0.1f, 0.2f}, {0.5f, 0.501f}};
    look.City->QuaySpanEdgeZ = {6};
    const auto s = Build(look);
    ASSERT_TRUE(CityScenery::BuildTerraceApron(*s));
    ASSERT_GT(s->City.Terraces.size(), 3u);
    for (std::size_t i = 0; i < s->City.Terraces.size(); ++i)
    {
        const CityPlan::Level& level = s->City.Terraces[i];
        // Exact equality on purpose: neighbouring levels share their border, with neither a gap
        // nor an overlap. The first has no neighbour before it.
        EXPECT_TRUE(i == 0 || level.From == s->City.Terraces[i - 1].To);
        // Samples at steps of 1 within the course and skips the last unit of a level, close to
        // where the next begins. A terrace may lie up to 0.5 below the road, not more.
        for (float x = std::max(level.From, 0.0f); x < std::min(level.To, s->LevelLength) - 1; ++x)
            EXPECT_GT(level.Y + 0.5f, s->CourseHeight(x)) << x;
    }
    ASSERT_EQ(s->City.QuaySpans.size(), 1u); // the other one is too short to be seen
    // The middle of the open span from 0.1 to 0.2.
    const float middle = 0.15f * s->LevelLength;
    EXPECT_LT(s->City.QuayWaterAt(middle), s->City.TerraceLevel(middle) - 1);
    EXPECT_EQ(s->City.QuayEdgeAt(middle), 6);
}

TEST_F(CitySceneryTest, HousesStandSideBySideAndLeaveLandmarksAndBoxesInSight)
{
    BiomeProfile look;
    look.Decor->ClearBoxWindows = true;
    look.City->FrontNoRepeat = 3;
    look.City->Districts.resize(1);
    look.City->Districts[0].Fronts = Find({"Pera_A", "Pera_B", "Pera_C", "Pera_D", "Banka_B"});
    const auto s = Build(look);
    // Added between Build and PlaceStreet, so the street already finds the gap it has to keep.
    s->HeroClear.push_back({200, 230, true});
    ASSERT_TRUE(CityScenery::BuildTerraceApron(*s));
    ASSERT_TRUE(CityScenery::PlaceStreet(*s));
    ASSERT_GT(s->City.FrontBoxes.size(), 30u);
    const Bounds* last = nullptr;
    for (const CityPlan::Front& front : s->City.FrontBoxes)
    {
        constexpr float Eaves = 1.2f;
        // Neighbours may overlap by their eaves: after a house that ends at 50, the next may begin
        // just past 48.8. This relies on the list running along the street.
        EXPECT_TRUE(!last || front.Box.Min.X > last->Max.X - Eaves) << front.Box.Min.X;
        // The cleared stretch is 200 to 230, and 1 on either side is tolerated.
        EXPECT_TRUE(front.Box.Max.X < 201 || front.Box.Min.X > 229) << front.Box.Min.X;
        // A negative result means that the house hides no box.
        EXPECT_LT(BoxWindow::Blocking(s->Track.get(), front.Box, {}), 0) << front.Box.Min.X;
        EXPECT_GT(front.Box.Min.Z, 4);
        last = &front.Box;
    }
}

TEST_F(CitySceneryTest, NoStallStandsOverAStep)
{
    BiomeProfile look;
    look.City->Districts.resize(1);
    look.City->Districts[0].Props = Find({"HaliTezgahi"});
    const auto s = Build(look);
    ASSERT_TRUE(CityScenery::BuildTerraceApron(*s));
    // The district has props but no fronts, and it is the stalls that count here, so the result is
    // not asked for.
    CityScenery::PlaceStreet(*s);
    int stalls = 0;
    for (int i = 0; i < s->Static.ChildCount(); ++i)
    {
        Object& stall = s->Static.Child(i);
        if (!stall.Name.starts_with("HaliTezgahi"))
            continue;
        ++stalls;
        const Bounds box = Scenery::WorldBounds(stall);
        // Compares the ground under the two front corners. On one level they agree; across a step
        // they would differ by its height.
        EXPECT_NEAR(s->ApronHeight(box.Min.X, box.Min.Z), s->ApronHeight(box.Max.X, box.Min.Z), 0.5f) << box.Min.X;
    }
    EXPECT_GT(stalls, 5);
}

TEST_F(CitySceneryTest, ParksLieBesideALandmarkThatStandsBack)
{
    BiomeProfile look;
    look.City->Districts.resize(1);
    look.City->Districts[0].Park = true;
    look.Decor->Flowers = Find({"Flower_Lale"});
    const auto s = Build(look);
    ASSERT_TRUE(CityScenery::BuildTerraceApron(*s));
    Object& tower = s->Place(*Template::Find("istanbul/SaatKulesi"), {40, 0, 30});
    // The tower must be listed before the parks are built, since they are laid out around the
    // marks known by then.
    s->FarMarks.emplace_back(&tower);
    StreetDressing::BuildParks(*s);
    const Bounds mark = Scenery::WorldBounds(tower);
    Object* const beds = s->Static.FindChild("TerracesBeds");
    ASSERT_TRUE(beds);
    const Bounds turf = Scenery::WorldBounds(*beds);
    int left = 0, right = 0;
    for (int i = 0; i < s->Static.ChildCount(); ++i)
    {
        Object& flower = s->Static.Child(i);
        if (!flower.Name.starts_with("Flower"))
            continue;
        const Bounds box = Scenery::WorldBounds(flower);
        // Whatever doesn't end before the tower counts as right of it. The next check makes sure
        // that such a flower really begins beyond the tower.
        ++(box.Max.X < mark.Min.X ? left : right);
        EXPECT_TRUE(box.Max.X < mark.Min.X || box.Min.X > mark.Max.X) << box.Min.X;
        EXPECT_TRUE(box.Min.X > turf.Min.X && box.Max.X < turf.Max.X) << box.Min.X;
        EXPECT_GT(box.Min.Z, turf.Min.Z); // not over the kerb
    }
    EXPECT_GT(left, 1);
    EXPECT_GT(right, 1);
}

// A sign comes before the drop; whatever else stands along the road keeps off boxes and off each other.
TEST_F(CitySceneryTest, RoadsideWarnsOfADropAndLeavesRoom)
{
    BiomeProfile look;
    look.Decor->RoadSigns = Find({"SokakLambasi"});
    look.Decor->RoadPoles = Find({"Baba"});
    look.Decor->ZoneDressing = Find({"Pera_D", "Banka_A"});
    look.Decor->ZoneSlice = 20;
    const auto s = Build(look);
    Dressing::PlaceRoadside(*s);
    Dressing::PlaceZoneDressing(*s);
    // Returns positions along the course in the order in which things were placed. The distances
    // checked at the end need that order to run forward.
    const auto all = [&s](std::string_view name)
    {
        std::vector<float> found;
        for (int i = 0; i < s->Static.ChildCount(); ++i)
            if (s->Static.Child(i).Name.starts_with(name))
                found.push_back(s->Static.Child(i).LocalPosition().X);
        return found;
    };
    const std::vector<float> signs = all("SokakLambasi"), poles = all("Baba"), big = all("Pera_D");
    // Exactly one drop, so exactly one sign. This stops the test before signs[0] is read from an
    // empty list.
    ASSERT_EQ(signs.size(), 1u);
    // The course 20 further on is more than 1 lower, so the sign stands ahead of the descent.
    EXPECT_GT(s->CourseHeight(signs[0]), s->CourseHeight(signs[0] + 20) + 1);
    EXPECT_GE(poles.size(), 3u);
    for (const float x : poles)
        EXPECT_TRUE(!s->NearItemBox(x, 5) && std::abs(x - signs[0]) >= 8) << x;
    ASSERT_GE(big.size(), 2u);
    // Wider than one slice of 20, so two buildings of this kind can't stand in neighbouring slices
    // at the same place in each.
    for (std::size_t i = 1; i < big.size(); ++i)
        EXPECT_GE(big[i] - big[i - 1], 25);
}

// A flag needs no room of its own, and on a terrace its top stays where it would be.
TEST_F(CitySceneryTest, HousesGoOnBehindAFlag)
{
    BiomeProfile look;
    look.City->Districts.resize(1);
    look.City->Districts[0].Heroes = Find({"Bayrak", "Bayrak"});
    look.City->Districts[0].Fronts = Find({"Pera_A", "Pera_B"});
    look.City->StreetHeroSpacing = 60;
    look.Marks->LandmarkRiseFit = true;
    const auto s = Build(look);
    // Terraces are set by hand instead of being built: the first lies level with the ground, the
    // second 1.5 above it, so the two flags get different footing.
    s->City.Terraces = {{-100, 20, s->WideHeight(0)}, {20, 400, s->WideHeight(40) + 1.5f}};
    ASSERT_TRUE(CityScenery::PlaceStreet(*s));
    std::vector<Object*> flags;
    std::vector<Bounds> houses;
    for (int i = 0; i < s->Static.ChildCount(); ++i)
        if (Object& placed = s->Static.Child(i); placed.Name == "Bayrak")
            flags.push_back(&placed);
        else if (placed.Name.starts_with("Pera"))
            houses.push_back(Scenery::WorldBounds(placed));
    ASSERT_EQ(flags.size(), 2u);
    EXPECT_EQ(flags[0]->LocalScale().Y, 1);
    // Raised by 1.5, a flag 10 tall would need a scale of (10 - 1.5) / 10 = 0.85 to keep its top
    // where it was.
    EXPECT_LT(flags[1]->LocalScale().Y, 0.9f);
    // A house must reach within 2 of the flag's middle, which fails if the street had left a gap
    // there as for other landmarks.
    for (const Object* const flag : flags)
        EXPECT_TRUE(std::ranges::any_of(houses, [x = flag->LocalPosition().X](const Bounds& house)
                                        { return house.Min.X < x + 2 && house.Max.X > x - 2; }))
            << flag->LocalPosition().X;
    EXPECT_TRUE(s->City.LostHeroes.empty());
}

// A building to remember that nowhere has room is told by its name, and anglers stand on the bridge's upper deck.
TEST_F(CitySceneryTest, NamesWhatFoundNoPlace)
{
    BiomeProfile look;
    look.City->Districts.resize(1);
    look.City->Districts[0].Heroes = Find({"Dikilitas", "Cemberlitas"});
    // Longer than the whole course, so after the first landmark there is no room for the second,
    // which then has to turn up among the lost ones.
    look.City->StreetHeroSpacing = 1000;
    look.City->BridgeFisher = Template::Find("istanbul/Oltaci");
    look.Routes->GalataFrom = 0.1f;
    look.Routes->GalataTo = 0.2f;
    const auto s = Build(look);
    ASSERT_TRUE(CityScenery::PlaceStreet(*s));
    // The name is told without the folder that Find puts before it.
    EXPECT_EQ(s->City.LostHeroes, std::vector<std::string>{"Cemberlitas"});
    CityScenery::PlaceGalataLife(*s);
    // Takes the last child, which works as long as the anglers are what PlaceGalataLife places
    // last.
    const Object& angler = s->Static.Child(s->Static.ChildCount() - 1);
    ASSERT_EQ(angler.Name, "Oltaci");
    EXPECT_NEAR(angler.LocalPosition().Y, s->CourseHeight(angler.LocalPosition().X) + 3.6f, 0.01f);
}

// Ferries lie on the water and before no item box, and the other shore opens where the look wants the sea.
TEST_F(CitySceneryTest, StraitHasFerriesAndAShoreBeyond)
{
    BiomeProfile look;
    look.Backdrop = BackdropKind::Sea;
    look.Waters->SeaDrop = 2;
    look.Decor->ClearBoxWindows = true;
    look.City->MooredFerry = Template::Find("istanbul/Vapur");
    // Three places are offered and two ferries suffice, as one may have to give way to the item
    // box.
    look.City->StraitFerryAt = {0.2f, 0.3f, 0.7f};
    look.City->FarShoreZ = 90;
    look.City->FarShoreGalata = true;
    look.Routes->GalataFrom = 0.4f;
    look.Routes->GalataTo = 0.6f;
    const auto s = Build(look);
    CityScenery::PlaceGalataLife(*s);
    int ferries = 0;
    // A ferry taken away again can still be among the children, so destroyed ones are passed over.
    for (int i = 0; i < s->Static.ChildCount(); ++i)
        if (Object& thing = s->Static.Child(i); thing.Name == "Vapur" && !thing.IsDestroyed())
        {
            const Bounds of = Scenery::WorldBounds(thing);
            EXPECT_LT(BoxWindow::Blocking(s->Track.get(), of, {}), 0) << of.Min.X;
            EXPECT_LT(of.Min.Y, s->WideHeight(of.Center().X) - 1);
            ++ferries;
        }
    EXPECT_GE(ferries, 2);
    EXPECT_EQ(FarShore::LineZ(*s, 0), 90);
    // Half way lies within the bridge's span of 0.4 to 0.6. There the shore recedes from 90 to
    // beyond 250.
    EXPECT_GT(FarShore::LineZ(*s, s->LevelLength / 2), 250);
}

// A jetty leads from the quay to the ferry that floats there.
TEST_F(CitySceneryTest, OneWalksToAMooredFerry)
{
    BiomeProfile look;
    look.Backdrop = BackdropKind::Sea;
    look.Waters->SeaDrop = 2;
    look.BogazRules = true;
    look.City->QuayOpenSpans = {{0.05f, 0.25f}};
    look.City->QuaySpanEdgeZ = {6};
    look.City->MooredFerry = Template::Find("istanbul/Vapur");
    // The middle of the open quay from 0.05 to 0.25, so that there is water where the ferry is to
    // lie.
    look.City->MooredFerryAt = 0.15f;
    const auto s = Build(look);
    ASSERT_TRUE(CityScenery::BuildTerraceApron(*s));
    CityScenery::PlaceGalataLife(*s);
    // Left empty if the object isn't found, so the assertion below stops the test before a box is
    // read.
    std::optional<Bounds> ferry, jetty;
    for (int i = 0; i < s->Static.ChildCount(); ++i)
        if (Object& thing = s->Static.Child(i); thing.Name == "Vapur" || thing.Name == "SeaGangway")
            (thing.Name == "Vapur" ? ferry : jetty) = Scenery::WorldBounds(thing);
    ASSERT_TRUE(ferry && jetty);
    EXPECT_LT(ferry->Min.Y, WaterScenery::SeaLevel(*s, ferry->Center().X) - 0.5f);
    EXPECT_NEAR(jetty->Min.Z, 6, 0.2f);
    // The jetty starts at the quay's edge at 6 and reaches about 0.3 past the ferry's near side,
    // so no gap of water is left between them.
    EXPECT_NEAR(jetty->Max.Z, ferry->Min.Z + 0.3f, 0.2f);
    EXPECT_GT(jetty->Min.X, ferry->Min.X);
    EXPECT_LT(jetty->Max.X, ferry->Max.X);
    EXPECT_LT(jetty->Min.Y, s->City.QuayWaterAt(jetty->Center().X)); // on piles
}

TEST(FrontChoice, TakesAnotherHouseEachTime)
{
    BiomeProfile look;
    look.City->FrontNoRepeat = 3;
    FrontChoice choice(look);
    // Templates that build nothing: the choice goes by names.
    const auto house = [](const char* name) { return Template::Make(name, [](Object&) {}); };
    const std::vector<TemplatePtr> street = {house("Blue"), house("Blue2"), house("Red"), house("Green"),
                                             house("Grey")};
    std::string_view last;
    for (int i = 0; i < 40; ++i)
    {
        // Compares stems, not whole names, so variants of one house that share a stem count as a
        // repeat too. The views stay valid because street keeps the templates alive.
        const std::string_view next = FrontChoice::Stem(street[choice.Fresh(street, 0)]->Name);
        EXPECT_NE(next, last);
        last = next;
    }
    const std::vector<TemplatePtr> single = {house("Only")};
    // With one house there is nothing to switch to, and the rule against repeats must give way
    // instead of failing or searching on.
    EXPECT_EQ(choice.Fresh(single, 0), 0u);
    EXPECT_EQ(choice.Fresh(single, 0), 0u);
}

TEST_F(CitySceneryTest, SkylineIsLowBeforeALandmark)
{
    const auto s = Build({});
    // Spans 90 to 110 along the course and begins at a depth of 40, just behind the depth of 36
    // asked about below.
    s->Heroes.push_back({{90, 0, 40}, {110, 30, 60}});
    s->Heroes.push_back({{290, 0, 40}, {310, 4, 60}}); // too low itself to need room
    EXPECT_LT(Skyline::Cap(*s, 100, 36), 10);
    // So high a cap amounts to none.
    EXPECT_GT(Skyline::Cap(*s, 300, 36), 1000);
    // The limit eases with distance: 15 past the landmark's end allows more than 5 past it.
    EXPECT_GT(Skyline::Cap(*s, 125, 36), Skyline::Cap(*s, 115, 36));
}
}
