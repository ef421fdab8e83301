/*
 * Checks built courses by reading back their vertices, colours and object names instead of
 * comparing pictures. A typical test applies a biome, builds a short list of segments and compares
 * the meshes with the heights and spans that the course profile itself reports. Vertices are
 * picked out by exact colour, height or depth, so several tests also count what they picked, lest
 * an empty selection pass. A frame is run where objects of an earlier build have to go before a
 * lookup by name.
 */
#include <set>

#include "Base/Log.h"
#include "CourseViewTest.h"
#include "Engine/Render/Particles.h"
#include "Engine/Render/Shapes.h"
#include "Engine/Render/StaticBatch.h"
#include "HeapUse.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/AirLook.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Props/PropLook.h"
#include "Track/Scenery/BackdropView.h"

namespace Tornik::Track
{
// Takes the vertices along one edge of the road's top and sorts them by x, so that neighbours in
// the list are neighbours on the road. The odd length leaves a remainder of 0.3 m after forty
// steps of half a metre, which must be paved too. Pairs that reach into the pads before 0 or after
// 20.3 may lie further apart than 0.5 m.
TEST_F(CourseViewTest, PavesTheWholeWay)
{
    Build({SegmentSpec::Flat(20.3f)});
    std::vector<float> edges; // of the top
    for (const Vec3 p : Track().Positions)
        if (p.Y == 0 && p.Z == View.HalfWidth())
            edges.push_back(p.X);
    std::ranges::sort(edges);
    EXPECT_EQ(edges.front(), -View.PadLength);
    EXPECT_FLOAT_EQ(edges.back(), 20.3f + View.PadLength);
    for (std::size_t i = 1; i < edges.size(); ++i)
        EXPECT_TRUE(edges[i - 1] < 0 || edges[i] > 20.3f || edges[i] - edges[i - 1] <= 0.5f) << edges[i];
}

// What is merged while a race loads isn't merged once more in its first frame, which then takes as long as three.
TEST_F(CourseViewTest, SceneryStaysMergedAsTheRaceBegins)
{
    const auto* const level = StoryCatalog::OfTheGame().Get({4, 10}); // flags wave there
    View.ApplyBiome(level->Biome());
    Build(level->Track()->BuildProfile());
    ASSERT_TRUE(View.Scenery->Owner().Find("Cloth"));
    // Held as a reference, so the second count reads the same batch after the frames instead of
    // looking up another one by name.
    const auto& merged = *View.Scenery->Owner().Find("BiomeStatic")->Get<StaticBatch>();
    const int count = merged.Count();
    // Without a fair number of merged parts, an unchanged count would prove nothing.
    EXPECT_GT(count, 100);
    Frames(2);
    EXPECT_EQ(merged.Count(), count);
}

// Takes away one source of models after another. With all of them there, or with only the biome's
// gate, the main mesh must have no boxes at these places; with none left, boxes stand in for the
// gate and the hurdle. The finish is at 20 + 12 + 20 = 52, and the obstacle is in the middle of
// its segment, at 20 + 12 / 2 = 26.
TEST_F(CourseViewTest, ShowsOneFinishGateAndOneOfEachObstacle)
{
    const std::vector segments = {SegmentSpec::Flat(20), SegmentSpec::LowObstacle(12, 1), SegmentSpec::Flat(20)};
    auto look = std::make_shared<BiomeProfile>(*BiomeProfile::Find("Biome_Alpler"));
    const auto hasBoxes = [&](float x) { return TopAt(x) > 0.5f; };
    View.ApplyBiome(look);
    Build(segments);
    EXPECT_TRUE(Find("FinishGate") && Find("Hurdle_0"));
    EXPECT_FALSE(hasBoxes(52) || hasBoxes(26));

    // The world's gate alone is enough.
    Props.Templates.FinishGate = nullptr;
    Build(segments);
    EXPECT_TRUE(Find("FinishGate"));
    EXPECT_FALSE(hasBoxes(52));

    look->Props->FinishGate = nullptr;
    Props.Templates.Hurdle = nullptr;
    Build(segments);
    // No frame has run since the last build, so the old gate and hurdle must be out of reach of a
    // lookup as soon as Build returns.
    EXPECT_FALSE(Find("FinishGate") || Find("Hurdle_0"));
    EXPECT_FLOAT_EQ(TopAt(52), 4.5f);
    EXPECT_FLOAT_EQ(TopAt(26), 1);

    Props.Templates = TrackPropsView::TemplateSet::OfTheGame();
    // FinishX is held within the course, which is 52 m long: -3 gives 0, 30 stays as it is, and 99
    // gives 52.
    for (const auto& [x, gate] : {std::pair{-3.0f, 0.0f}, {30.0f, 30.0f}, {99.0f, 52.0f}})
    {
        Props.FinishX = x;
        Props.Build(*Course);
        EXPECT_EQ(Find("FinishGate")->LocalPosition().X, gate);
    }
}

// Builds the same level three times per world and compares each object count with that of the
// round before. The first round has nothing to compare with, since another world may have been
// there. Ticks 0, 100 and 200 differ on purpose, so the number of objects mustn't depend on the
// race time either.
TEST_F(CourseViewTest, BuildsAnewWithoutLeftovers)
{
    const int errors = Log::ErrorCount();
    // The last level of each world has nearly all that there is in it.
    for (int world = 0; world < 5; ++world)
    {
        int count = 0;
        for (int round = 0; round < 3; ++round)
        {
            BuildLevel({world, 10});
            Tick(round * 100);
            EXPECT_TRUE(round == 0 || CountObjects() == count) << world;
            count = CountObjects();
        }
        // Every hazard has its object, and a moving part.
        for (const auto& hazard : Course->Hazards())
        {
            // The position in the list is also the number in the object's name: the hazard at
            // index 3 may be "Icicle_3" or "Crab_3". Signal waves are left out of this check.
            if (Course->IsSignalWave(static_cast<int>(&hazard - Course->Hazards().data())))
                continue;
            const auto number = "_" + std::to_string(&hazard - Course->Hazards().data());
            EXPECT_TRUE(std::ranges::any_of(std::array{"Icicle", "IceDrip", "Crab", "Boulder", "Avalanche", "Coconut",
                                                       "Geyser", "LavaBomb", "SulfurVent", "LavaFall"},
                                            [&](const char* kind)
                                            {
                                                Object* found = Find(kind + number);
                                                return found && found->FindChild("Blade");
                                            }))
                << world << number;
        }
        // A running race takes nothing from the heap.
        Tick(500);
        // Both this list and the first tick may allocate, so they come before the heap is
        // measured. The loop then calls the views and particle systems directly, which keeps the
        // application's main loop out of the measurement.
        const auto particles = Props.Owner().GetAllBelow<ParticleSystem>(Object::Which::All);
        const int used = Tests::HeapUse();
        for (int tick = 501; tick < 1000; ++tick)
        {
            Tick(tick);
            View.Frame();
            Props.Frame();
            for (ParticleSystem* system : particles)
                system->Frame();
        }
        EXPECT_EQ(Tests::HeapUse(), used) << world;
    }
    EXPECT_EQ(Log::ErrorCount(), errors);
}

// Next to nothing of a course, and pits where it begins and ends.
TEST_F(CourseViewTest, BuildsEveryWorldOnTheOddestCourses)
{
    const std::vector<SegmentSpec> courses[] = {
        {SegmentSpec::Flat(0.2f)},
        {SegmentSpec::Gap(4), SegmentSpec::Flat(12)},
        {SegmentSpec::Flat(12), SegmentSpec::Gap(4)},
        {SegmentSpec::Gap(3)},
        {{Core::TrackSegmentKind::Wind, 2}}, // no room for a gust
    };
    for (int world = 0; world < 5; ++world)
        for (const auto& course : courses)
        {
            View.ApplyBiome(WorldLook(world));
            Build(course);
            Tick(90);
            Frames(1);
            for (int i = 0; i < Scenes::Current().RootCount(); ++i)
                for (const auto* shown : Scenes::Current().Root(i).GetAllBelow<MeshRenderer>(Object::Which::All))
                {
                    if (!shown->Mesh)
                        continue;
                    const auto& positions = shown->Mesh->Data().Positions;
                    // One sum covers all three coordinates, because a NaN or an infinity in any of
                    // them makes it non-finite; even opposite infinities add up to NaN.
                    EXPECT_TRUE(std::ranges::all_of(positions, [](Vec3 p) { return std::isfinite(p.X + p.Y + p.Z); }))
                        << shown->Owner().Name << " of world " << world << ", course " << &course - courses;
                }
        }
}

TEST_F(CourseViewTest, CutsStairsIntoStepsWhereOneRuns)
{
    // The pairs fit steps of about 0.3 m with no fewer than two: a rise of 1.2 gives 4 and 3.0
    // gives 10, while 0.2 still gives 2.
    for (const auto& [rise, steps] : {std::pair{0.2f, 2u}, {0.75f, 2u}, {1.2f, 4u}, {3.0f, 10u}})
    {
        Build({SegmentSpec::Flat(20), {Core::TrackSegmentKind::StairsUp, 10, rise}, SegmentSpec::Flat(20)});
        const Core::StairSpan& stairs = Course->Stairs()[0];
        std::set<float> treads; // heights of level ground within the flight
        const MeshData& track = Track();
        for (std::size_t i = 0; i + 2 < track.Positions.size(); ++i)
        {
            // Vertices two apart are taken as the two ends of a tread, so this relies on the order
            // in which the mesh lists them. Risers drop out because their ends differ in height or
            // don't advance in x.
            const Vec3 a = track.Positions[i], b = track.Positions[i + 2];
            if (a.Z == View.HalfWidth() && b.Z == a.Z && a.Y == b.Y && a.X < b.X && a.X >= stairs.Start &&
                b.X <= stairs.End + 0.01f)
            {
                treads.insert(a.Y);
                EXPECT_NEAR(a.Y, Course->HeightAt((a.X + b.X) / 2), 0.01f) << rise;
            }
        }
        // The set compares heights exactly, so all pieces of one tread must share the very same
        // value to count once.
        EXPECT_EQ(treads.size(), steps) << rise;
    }
}

// The road of a steel bridge is as smooth as what one runs on.
TEST_F(CourseViewTest, SlopesTheRoadOfABridge)
{
    BuildLevel({4, 9});
    const Core::IceSpan& bridge = Course->Viaducts().front();
    const MeshData& mesh = Find("Viaduct")->Get<MeshRenderer>()->Mesh->Data();
    int slopes = 0;
    for (std::size_t i = 0; i + 2 < mesh.Submeshes[0].size(); i += 3)
    {
        // Walks the index list triangle by triangle. The first corner's colour decides whether the
        // whole triangle is road.
        const auto corner = [&](std::size_t k) { return mesh.Submeshes[0][i + k]; };
        if (mesh.Colors[corner(0)] != CoursePalette::Asphalt9)
            continue;
        for (const std::size_t k : {0u, 1u, 2u})
            if (const Vec3 at = mesh.Positions[corner(k)]; at.Z > 0 && bridge.Contains(at.X))
            {
                EXPECT_NEAR(at.Y, Course->HeightAt(at.X), 0.03f) << at.X;
                // Counts the corners on a real incline, as a level bridge would meet the height
                // check without showing anything about slopes.
                slopes += std::abs(Course->SlopeAt(at.X)) > 0.05f;
            }
    }
    EXPECT_GT(slopes, 10);
}

// Runners jump from there.
TEST_F(CourseViewTest, KeepsRubbleOffTheEdgesOfPits)
{
    auto look = std::make_shared<BiomeProfile>(*BiomeProfile::Find("Biome_Izlanda"));
    std::size_t corners[2];
    for (const bool hasRubble : {false, true})
    {
        look->Course->PitMouthRubble = hasRubble;
        View.ApplyBiome(look);
        Build({SegmentSpec::Flat(40), SegmentSpec::Gap(4), SegmentSpec::Flat(40), SegmentSpec::LavaBridge(14, 4),
               SegmentSpec::Flat(40)});
        Frames(1);
        const auto& rock = Find("IzlandaPitRock")->Get<MeshRenderer>()->Mesh->Data().Positions;
        // The course is level at 20, halfway along its first stretch, so this is the height of the
        // ground. The maximum needs at least one vertex, so the rock must exist even without
        // rubble.
        EXPECT_LT(std::ranges::max(rock, {}, &Vec3::Y).Y, Course->HeightAt(20));
        corners[hasRubble] = rock.size();
    }
    // Shows that the flag did add stones, and that the height check above had rubble to look at.
    EXPECT_GT(corners[true], corners[false]);
}

// The stones of a harbour basin are made while the ground is, before the decks of the last race go.
TEST_F(CourseViewTest, KeepsTheStonesOfEveryBasin)
{
    const std::vector course = {SegmentSpec::Flat(20),
                                {Core::TrackSegmentKind::Gap, 4, 0},
                                SegmentSpec::Flat(20),
                                {Core::TrackSegmentKind::Gap, 4, 0},
                                SegmentSpec::Flat(20)};
    int built = 0;
    for (const char* look : {"Biome_Akdeniz", "Biome_Istanbul"})
    {
        View.ApplyBiome(BiomeProfile::Find(look));
        Build(course);
        // Built twice with no frame between, so the second set of basins is made while the first
        // is still waiting to go.
        Build(course);
        Frames(1);
        built += 4;
        // Basin numbers run on over builds and looks. Each build adds two, so after the first look
        // 0 to 3 have been used and only 2 and 3 remain; after the second, only 6 and 7 of 0 to 7
        // do.
        for (int basin = 0; basin < built; ++basin)
            EXPECT_EQ(Find("Route_QuayPit_" + std::to_string(basin)) != nullptr, basin >= built - 2) << basin;
    }
}

// The course falls over the whole length of a ferry's basin, but water doesn't.
TEST_F(CourseViewTest, LevelsTheWaterBelowAFerry)
{
    const auto look = BiomeProfile::Find("Biome_Istanbul");
    View.ApplyBiome(look);
    Build({SegmentSpec::Flat(20), {Core::TrackSegmentKind::FerryLine, 80, 2.4f}, SegmentSpec::Flat(20)});
    const Color32 water = ToColor32(TrackColors::Of(*look).Water);
    const Core::FerrySpan& ferry = Course->Ferries()[0];
    std::set<float> levels;
    for (std::size_t i = 0; i < Track().Positions.size(); ++i)
        if (const Vec3 p = Track().Positions[i]; Track().Colors[i] == water && ferry.Start < p.X && p.X < ferry.End)
            levels.insert(p.Y);
    // Has to stop the test on failure, since the next line reads the first element, which an empty
    // set doesn't have.
    ASSERT_EQ(levels.size(), 1u);
    EXPECT_NEAR(*levels.begin(), ferry.TopY - 1.6f, 0.01f); // it reaches up to the hull
}

TEST_F(CourseViewTest, LaysTheFoamOfAHarbourOnItsWater)
{
    for (const char* name : {"Biome_Akdeniz", "Biome_Istanbul"}) // shallow, and deep
    {
        const auto look = BiomeProfile::Find(name);
        View.ApplyBiome(look);
        Build({SegmentSpec::Flat(20), {Core::TrackSegmentKind::BoatCard, 88, 3.2f}, SegmentSpec::Flat(20)});
        Frames(1);
        const Object &water = *Find("Harbor_0"), &wall = *Find("Route_HarborFace_0");
        // The water's vertices are relative to its object, so one is brought into world space to
        // get the height of the surface.
        const float top = water.LocalToWorld().Point(water.Get<MeshRenderer>()->Mesh->Data().Positions[0]).Y;
        const Color32 foam = ToColor32(TrackColors::Of(*look).WaterFoam);
        const MeshData& mesh = wall.Get<MeshRenderer>()->Mesh->Data();
        int count = 0;
        for (std::size_t i = 0; i < mesh.Positions.size(); ++i)
            if (mesh.Colors[i] == foam)
            {
                ++count;
                EXPECT_NEAR(mesh.Positions[i].Y, top, 0.35f) << name;
                // Together with the line above, this allows foam from 0.35 m below the surface to
                // 0.05 m above it, so it may hang down but hardly stick out.
                EXPECT_LT(mesh.Positions[i].Y, top + 0.05f) << name;
            }
        EXPECT_GT(count, 100) << name;
    }
}

// The walls of a cove begin where the grass on their edge ends, not in the air before it.
TEST_F(CourseViewTest, JoinsTheWallsOfACoveToItsEdge)
{
    constexpr float GrassEnds = -0.16f, Reach = 0.05f;
    auto look = std::make_shared<BiomeProfile>(*BiomeProfile::Find("Biome_Akdeniz"));
    look->Course->QuayPits = false;
    look->Course->RockPits = look->Course->PitStrata = true;
    View.ApplyBiome(look);
    Build({SegmentSpec::Flat(20), {Core::TrackSegmentKind::Gap, 4, 0}, SegmentSpec::Flat(20)});
    // Steps along the course until the ground begins or ends. It has no limit of its own, so the
    // course needs a pit after 0 and ground again behind it.
    const auto next = [this](float x, bool hasGround)
    {
        while (Course->HasGround(x) != hasGround)
            x += Core::TrackProfile::SampleStep;
        return x;
    };
    const float from = next(0, false), until = next(from, true);
    int count = 0;
    for (const Vec3 p : Track().Positions)
        if (p.Z < 0 && std::abs(p.Y - GrassEnds) < 1e-4f && from <= p.X && p.X <= until)
        {
            ++count;
            // Measures to the nearer edge. In a pit from 20 to 24, a vertex at 20.04 passes, while
            // one at 22 would be 2 m out in the air.
            EXPECT_LE(std::min(p.X - from, until - p.X), Reach + 1e-4f);
        }
    EXPECT_GE(count, 2);
}

// The quarter turn lays the porch's 8 m along z, so it reaches from 3 - 4 = -1 to 7. The house has
// to move back by 3.1 to 6.1, which puts the front of the porch at 2.1. The child's mesh must
// count, not just the house's own position, and a second call mustn't push it any further.
TEST_F(CourseViewTest, KeepsSceneryBehindTheLanes)
{
    Object& house = Scenes::Current().Add("House");
    house.SetLocal({5, 0, 3}, Quaternion::Euler(0, 90, 0));
    Object& porch = house.AddChild("Porch");
    porch.Add<MeshRenderer>(std::make_shared<Mesh>("Porch", Shapes::Box({8, 1, 2})), nullptr); // 4 m towards the camera
    TrackView::KeepBehindDeepLane(house);
    EXPECT_NEAR(house.LocalPosition().Z, 6.1f, 1e-4f);
    TrackView::KeepBehindDeepLane(house);
    EXPECT_NEAR(house.LocalPosition().Z, 6.1f, 1e-4f);
    EXPECT_EQ(house.LocalPosition().X, 5);
}

TEST_F(CourseViewTest, BuildsABackdropWithoutACourse)
{
    auto& backdrop = Scenes::Current().Add("Backdrop").Add<BackdropView>();
    int built = 0;
    const auto counts = backdrop.Built.Subscribe([&] { ++built; });
    Frames(1);
    // A frame alone mustn't build anything; the backdrop waits until it has been told what to
    // show.
    EXPECT_EQ(built, 0);
    backdrop.Biome = View.Biome();
    backdrop.Use(BiomeProfile::Find("Biome_Kuzey"), {0, 0, 0, 0});
    backdrop.BuildNow();
    // Checked without running a frame, so BuildNow has to finish and report before it returns.
    EXPECT_EQ(built, 1);
    EXPECT_GT(Find("BiomeStatic")->ChildCount(), 10);
    EXPECT_EQ(Scenes::Current().Environment.FogColor, BiomeProfile::Find("Biome_Kuzey")->Air->FogColor);
    backdrop.SetBackdropVisible(false);
    EXPECT_FALSE(Find("BiomeStatic")->IsActiveInScene());
}

// A position closer than 6 m to a box moves to 6 m from it, on the side it is already on. If that
// lies beyond the limits, the other side is taken: from box + 1 with a limit of box + 5, box + 6
// is out of reach and box - 6 is the answer. Positions far enough away, such as box + 7, stay
// unchanged, and if neither side fits, the result is the lower limit.
TEST(TrackPropsView, KeepsFiguresAwayFromBoxes)
{
    const auto course = Core::TrackProfile::Build(
        std::array{SegmentSpec::Flat(40), SegmentSpec::ItemBox(20, 0, Core::BoxTags::Mixed), SegmentSpec::Flat(40)});
    const float box = course.ItemBoxes()[0];
    EXPECT_EQ(TrackPropsView::ClearOfBoxes(course, box + 1, 0, 100), box + 6);
    EXPECT_EQ(TrackPropsView::ClearOfBoxes(course, box - 1, 0, 100), box - 6);
    EXPECT_EQ(TrackPropsView::ClearOfBoxes(course, box + 1, 0, box + 5), box - 6);
    EXPECT_EQ(TrackPropsView::ClearOfBoxes(course, box + 7, 0, 100), box + 7);
    EXPECT_EQ(TrackPropsView::ClearOfBoxes(course, box, box - 2, box + 2), box - 2); // no room
}
}
