#include <gtest/gtest.h>

#include <set>
#include <unordered_map>

#include "Base/Log.h"
#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackQuery.h"
#include "Engine/Application.h"
#include "Engine/Clock.h"
#include "Engine/Render/Particles.h"
#include "Engine/Render/Shapes.h"
#include "Engine/Scene/Scene.h"
#include "HeapUse.h"
#include "Track/Course/BoxSight.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Course/TrackView.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Props/DrawbridgeLift.h"
#include "Track/Props/GeyserEruption.h"
#include "Track/Props/SteamVents.h"
#include "Track/Props/TrackPropsView.h"
#include "Track/Scenery/BackdropView.h"
#include "Track/Story/StoryCatalog.h"

namespace Tornik::Track
{
namespace
{
using Core::SegmentSpec;

// A course with its props, on the real main loop; nothing is drawn.
class CourseViewTest : public testing::Test
{
protected:
    void Build(Core::TrackProfile course)
    {
        Course = std::make_shared<const Core::TrackProfile>(std::move(course));
        Query.emplace(Course);
        View.Build(*Course);
    }
    void Build(std::vector<SegmentSpec> segments) { Build(Core::TrackProfile::Build(segments)); }
    // By day.
    void BuildLevel(Core::LevelRef level)
    {
        View.ApplyBiome(WorldLook(level.WorldIndex));
        Build(StoryCatalog::OfTheGame().Get(level)->Track()->BuildProfile());
        Frames(1); // the one before goes
    }
    template <typename Check>
    void ForEveryLevel(Check&& check)
    {
        for (const auto& world : StoryCatalog::OfTheGame().Worlds())
            for (const auto& level : world->Levels())
            {
                SCOPED_TRACE(level->Title());
                View.ApplyBiome(level->Biome() ? level->Biome() : world->Biome());
                Build(level->Track()->BuildProfile());
                check();
                Frames(1);
            }
    }
    static const BiomeProfilePtr& WorldLook(int world)
    {
        return StoryCatalog::OfTheGame().Worlds()[static_cast<std::size_t>(world)]->Biome();
    }
    [[nodiscard]] std::vector<Object*> ForkSigns() const
    {
        std::vector<Object*> signs;
        for (int i = 0; i < View.Owner().ChildCount(); ++i)
            if (Object& part = View.Owner().Child(i); part.Name.starts_with("ForkSign_"))
                signs.push_back(&part);
        return signs;
    }
    void Tick(std::int32_t tick, const Core::RunnerState* player = nullptr)
    {
        View.SetRaceTick(tick);
        View.SetRouteState(*Query, player, tick);
    }
    void Frames(int count)
    {
        for (int i = 0; i < count; ++i)
            _application.RunFrame();
    }
    [[nodiscard]] Object* Find(const std::string& name) const { return Scenes::Current().Find(name); }
    [[nodiscard]] const MeshData& Track() const { return View.Owner().Get<MeshRenderer>()->Mesh->Data(); }
    // The highest point of the main mesh within half a metre of a place.
    [[nodiscard]] float TopAt(float x) const
    {
        float top = -100;
        for (const Vec3 p : Track().Positions)
            if (std::abs(p.X - x) <= 0.5f)
                top = std::max(top, p.Y);
        return top;
    }
    int CountObjects()
    {
        int count = 0;
        for (int i = 0; i < Scenes::Current().RootCount(); ++i)
            Scenes::Current().Root(i).Walk(Object::Which::All, [&](Object&) { return ++count > 0; });
        return count;
    }

private:
    Application _application{{.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30}};

protected:
    TrackView& View = TrackView::AddTo(Scenes::Current());
    TrackPropsView& Props = *View.Props;
    std::shared_ptr<const Core::TrackProfile> Course;
    std::optional<Core::TrackQuery> Query;
};

constexpr float PlayerZ = -1.8f; // the nearest lane

// What a course, as it was last built, hides from the camera.
class Sight
{
public:
    explicit Sight(const TrackView& view)
    {
        Add(view.Owner());
        for (int i = 0; i < view.Owner().ChildCount(); ++i)
            if (const Object& part = view.Owner().Child(i);
                !part.IsDestroyed() && !part.Name.starts_with("CaveInRubble"))
                Add(part);
    }

    // Feet or head, while the camera is as far ahead as it is at cruise speed.
    [[nodiscard]] bool ShowsRunner(Vec3 feet, float cameraY) const
    {
        const Vec3 eye{feet.X + 3.2f, cameraY, -11};
        return !IsHidden(feet + Vec3{0, 0.3f, 0}, eye) || !IsHidden(feet + Vec3{0, 1.25f, 0}, eye);
    }

    // Planks have joints.
    [[nodiscard]] bool Bears(Vec3 feet) const
    {
        constexpr Vec3 Near{0, 0.4f, 0};
        return IsHidden(feet - Near, feet + Near) ||
               IsHidden(feet - Near + Vec3{0.15f, 0, 0}, feet + Near + Vec3{0.15f, 0, 0});
    }

private:
    using Triangle = std::array<Vec3, 3>;

    void Add(const Object& part)
    {
        const auto* shown = part.Get<MeshRenderer>();
        if (!shown || !shown->Mesh)
            return;
        const Matrix place = part.LocalToWorld();
        const MeshData& mesh = shown->Mesh->Data();
        for (const auto& corners : mesh.Submeshes)
            for (std::size_t i = 0; i < corners.size(); i += 3)
            {
                const auto at = [&](std::size_t k) { return place.Point(mesh.Positions[corners[i + k]]); };
                const Triangle face{at(0), at(1), at(2)};
                const auto [from, to] = std::minmax({face[0].X, face[1].X, face[2].X});
                for (int metre = FloorToInt(from); metre <= FloorToInt(to); ++metre)
                    _byMetre[metre].push_back(face);
            }
    }
    [[nodiscard]] bool IsHidden(Vec3 point, Vec3 eye) const
    {
        for (int metre = FloorToInt(point.X); metre <= FloorToInt(eye.X); ++metre)
            if (const auto found = _byMetre.find(metre);
                found != _byMetre.end() &&
                std::ranges::any_of(found->second, [&](const Triangle& face) { return Hides(face, eye, point); }))
                return true;
        return false;
    }
    static bool Hides(const Triangle& face, Vec3 eye, Vec3 point)
    {
        const Vec3 normal = Cross(face[1] - face[0], face[2] - face[0]);
        const float facing = Dot(normal, point - eye);
        const float way = facing < 0 ? Dot(normal, face[0] - eye) / facing : 0;
        const Vec3 hit = eye + (point - eye) * way;
        const auto isInside = [&](std::size_t i)
        { return Dot(Cross(face[(i + 1) % 3] - face[i], hit - face[i]), normal) >= 0; };
        return 0 < way && way < 1 && isInside(0) && isInside(1) && isInside(2);
    }

    std::unordered_map<int, std::vector<Triangle>> _byMetre;
};
}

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

    look->FinishGate = nullptr;
    Props.Templates.Hurdle = nullptr;
    Build(segments);
    EXPECT_FALSE(Find("FinishGate") || Find("Hurdle_0"));
    EXPECT_FLOAT_EQ(TopAt(52), 4.5f);
    EXPECT_FLOAT_EQ(TopAt(26), 1);

    Props.Templates = TrackPropsView::TemplateSet::OfTheGame();
    for (const auto& [x, gate] : {std::pair{-3.0f, 0.0f}, {30.0f, 30.0f}, {99.0f, 52.0f}})
    {
        Props.FinishX = x;
        Props.Build(*Course);
        EXPECT_EQ(Find("FinishGate")->LocalPosition().X, gate);
    }
}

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
                    EXPECT_TRUE(std::ranges::all_of(positions, [](Vec3 p) { return std::isfinite(p.X + p.Y + p.Z); }))
                        << shown->Owner().Name << " of world " << world << ", course " << &course - courses;
                }
        }
}

TEST_F(CourseViewTest, AnnouncesWhatComesAndGoes)
{
    const auto show = [&](std::int32_t tick)
    {
        Tick(tick);
        Props.Frame();
    };
    // The first tick from there on at which the gust is that far away.
    const auto tickBefore = [&](const Core::WaveSpan& gust, std::int32_t ticks)
    {
        std::int32_t tick = 1000;
        while (gust.Until(tick) != ticks)
            ++tick;
        return tick;
    };

    BuildLevel({4, 9});
    const auto streaks = [&]
    {
        int shown = 0;
        for (int i = 0; Object* streak = Find("Wind_0_" + std::to_string(i)); ++i)
            shown += streak->IsActive();
        return shown;
    };
    const Core::WaveSpan& gust = Course->Winds()[0];
    show(tickBefore(gust, 0));
    const int all = streaks();
    EXPECT_GE(all, 10);
    show(tickBefore(gust, 60));
    EXPECT_EQ(streaks(), 0);
    show(tickBefore(gust, 30));
    EXPECT_NEAR(streaks(), all / 2.0, 1);

    BuildLevel({2, 9});
    EXPECT_FALSE(Find("Wind_0_0"));
    const Object& donkey = *Find("Esek_0_0");
    const Core::WaveSpan& crossing = Course->Winds()[0];
    show(tickBefore(crossing, 60));
    EXPECT_GT(donkey.LocalPosition().Z, View.HalfWidth());
    show(tickBefore(crossing, 0));
    EXPECT_LT(donkey.LocalPosition().Z, View.HalfWidth() / 2);
    EXPECT_TRUE(crossing.Contains(donkey.LocalPosition().X));

    BuildLevel({3, 9});
    const auto wave =
        std::ranges::find_if(Course->Hazards(), [&](const Core::HazardSpan& hazard)
                             { return Course->IsSignalWave(static_cast<int>(&hazard - Course->Hazards().data())); });
    const std::string number = std::to_string(wave - Course->Hazards().begin());
    const Object& sign = *Find("Signal_" + number + "_0");
    const Object& water = *Find("SignalWave_" + number);
    EXPECT_LT(sign.LocalPosition().X, wave->X - wave->Radius - 12);
    float highest = 0;
    for (std::int32_t tick = 0; tick < wave->PeriodTicks; ++tick)
    {
        show(tick);
        const auto lit = static_cast<std::size_t>(Core::TrackProfile::SignalLightAt(*wave, tick));
        EXPECT_TRUE(!wave->Active(tick) || water.IsActive()) << tick;
        for (const Vec3 point : water.Get<MeshRenderer>()->Mesh->Data().Positions)
        {
            highest = std::max(highest, point.Y);
            const float z = point.Z + water.LocalPosition().Z;
            EXPECT_GT(z, -View.HalfWidth() - 0.5f) << tick;
            EXPECT_TRUE(z > -1.5f || point.Y < 0.7f) << "it hides whoever runs in the nearest lane, at " << tick;
        }
        constexpr std::array Lamps = {"Green", "Yellow", "Red"};
        for (std::size_t i = 0; i < Lamps.size(); ++i)
            EXPECT_EQ(sign.FindChild(Lamps[i])->IsActive(), i == lit) << tick;
    }
    EXPECT_GT(highest, 1);
}

TEST_F(CourseViewTest, ThrowsLavaBombsInOneFlight)
{
    BuildLevel({3, 6});
    const auto bomb = std::ranges::find(Course->Hazards(), Core::HazardKind::LavaBomb, &Core::HazardSpan::Kind);
    Object& rock = *Find("LavaBomb_" + std::to_string(bomb - Course->Hazards().begin()))->FindChild("Blade");
    std::optional<Vec3> last; // none while it's out of sight
    int seenBefore = 0;       // ticks
    for (std::int32_t tick = 600; tick < 600 + 2 * bomb->PeriodTicks; ++tick)
    {
        Tick(tick);
        Props.Frame();
        const bool isSeen = rock.IsActiveInScene();
        const Vec3 at = rock.LocalPosition();
        EXPECT_LT(isSeen && last ? Length(at - *last) : 0, 0.5f) << tick;
        last = isSeen ? std::optional(at) : std::nullopt;
        if (bomb->Active(tick))
        {
            EXPECT_GE(seenBefore, 60) << tick;
            EXPECT_NEAR(at.Y, bomb->CenterOffset(tick), 0.5f) << tick;
            EXPECT_NEAR(at.Z, 0, 0.5f) << tick;
        }
        else
            seenBefore = isSeen ? seenBefore + 1 : 0;
    }
}

// From a cliff in Iceland, and as a model elsewhere.
TEST_F(CourseViewTest, ShowsLavaForAsLongAsItBurns)
{
    for (const bool isIceland : {true, false})
    {
        View.ApplyBiome(WorldLook(isIceland ? 3 : 0));
        Build({{Core::TrackSegmentKind::LavaFallCard, 88, 2.2f}});
        Frames(1);
        const Core::HazardSpan& hazard = Course->Hazards()[0];
        Object& fall = *Find("LavaFall_0");
        Object& blade = *fall.FindChild("Blade");
        Object& sheet = isIceland ? *blade.FindChild("Sheet") : blade;
        Object* flood = blade.FindChild("Flood");
        ASSERT_EQ(flood != nullptr, isIceland);
        int steady = 0; // ticks since it began or ended
        for (std::int32_t tick = 1; tick < 2 * hazard.PeriodTicks; ++tick)
        {
            steady = hazard.Active(tick) == hazard.Active(tick - 1) ? steady + 1 : 0;
            Tick(tick);
            Props.Frame();
            EXPECT_EQ(fall.FindChild("Drip")->IsActive(), hazard.Warning(tick) > 0) << tick;
            if (steady < 30)
                continue;
            EXPECT_EQ(sheet.IsActive(), hazard.Active(tick)) << tick;
            EXPECT_EQ(sheet.LocalScale().Y > 0.99f, hazard.Active(tick)) << tick;
            // One sees it from the deck beside it.
            EXPECT_TRUE(!isIceland || !hazard.Active(tick) || WorldBoundsOf(sheet).Max.Y > Course->Ledges()[0].TopY + 3)
                << tick;
            EXPECT_TRUE(!flood || flood->IsActive() == hazard.Active(tick)) << tick;
        }
    }
}

TEST_F(CourseViewTest, SteamsBeforeAJetBreaksOut)
{
    BuildLevel({3, 7});
    for (const auto& [kind, name] :
         {std::pair{Core::HazardKind::Geyser, "Geyser_"}, {Core::HazardKind::SulfurVent, "SulfurVent_"}})
    {
        const auto jet = std::ranges::find(Course->Hazards(), kind, &Core::HazardSpan::Kind);
        const Object& mouth = *Find(name + std::to_string(jet - Course->Hazards().begin()));
        Object& blade = *mouth.FindChild("Blade");
        const Object* lift = mouth.FindChild("Lift"); // on what carries runners up and hurts nobody
        EXPECT_EQ(lift != nullptr, kind == Core::HazardKind::Geyser);
        ASSERT_TRUE(blade.FindChild("SoftJet")) << name;
        int seenBefore = 0; // ticks
        float highest = 0;  // before it breaks out
        for (std::int32_t tick = 600; tick < 600 + 2 * jet->PeriodTicks; ++tick)
        {
            Tick(tick);
            Props.Frame();
            // Steam is flat: turned, one would see its edge.
            EXPECT_EQ(blade.LocalRotation().Y, 0);
            EXPECT_TRUE(!lift || lift->IsActive() == jet->Active(tick)) << tick;
            const float height = blade.IsActive() ? blade.LocalScale().Y : 0;
            const float progress = jet->ActiveProgress(tick);
            if (progress < 0)
            {
                const bool rises = jet->Active(tick + 6), sinks = jet->Active(tick - 18);
                seenBefore = height > 0 && !sinks ? seenBefore + 1 : 0;
                highest = rises || sinks ? highest : std::max(highest, height);
            }
            else if (progress == 0)
            {
                EXPECT_GE(seenBefore, 80) << name << tick;
            }
            else // it is up for as long as it does something
            {
                EXPECT_GT(height, 3 * highest) << name << tick;
            }
        }
    }

    // A vent near the foot of loose stones wells up in a creek.
    const float foot = Course->Screes()[0].End;
    const BiomeProfile& look = *WorldLook(3);
    for (const auto& [x, deck, mouth] : {std::tuple{foot + 5.9f, Core::HazardSpan::OnGround, look.CreekPrefab},
                                         {foot + 6.1f, Core::HazardSpan::OnGround, look.BoardVentPrefab},
                                         {foot + 4, 3.0f, look.BoardVentPrefab}})
        EXPECT_EQ(SteamVents::MouthOf({.X = x, .DeckY = deck}, *Course, look), mouth) << x - foot;
}

TEST_F(CourseViewTest, RainsOnlyUnderAStandingJet)
{
    Object& scenery = Scenes::Current().Add("Scenery");
    Object& geyser = Template::Find("iceland/Strokkur")->Place(scenery);
    GeyserEruption::AddToAll(scenery);
    const Object& jet = *geyser.FindChild("Jet");
    const float& rate = geyser.FindChild("Drops")->Get<ParticleSystem>()->Settings.Rate;
    int changes = 0; // up, and down again
    bool stood = false;
    for (int frame = 0; frame < 60 * 60 && changes < 2; ++frame)
    {
        Frames(1);
        EXPECT_NEAR(rate, jet.IsActive() ? 34 * jet.LocalScale().Y : 0, 2) << frame;
        changes += jet.IsActive() != std::exchange(stood, jet.IsActive());
    }
    EXPECT_EQ(changes, 2);
}

TEST_F(CourseViewTest, CutsStairsIntoStepsWhereOneRuns)
{
    for (const auto& [rise, steps] : {std::pair{0.2f, 2u}, {0.75f, 2u}, {1.2f, 4u}, {3.0f, 10u}})
    {
        Build({SegmentSpec::Flat(20), {Core::TrackSegmentKind::StairsUp, 10, rise}, SegmentSpec::Flat(20)});
        const Core::StairSpan& stairs = Course->Stairs()[0];
        std::set<float> treads; // heights of level ground within the flight
        const MeshData& track = Track();
        for (std::size_t i = 0; i + 2 < track.Positions.size(); ++i)
        {
            const Vec3 a = track.Positions[i], b = track.Positions[i + 2];
            if (a.Z == View.HalfWidth() && b.Z == a.Z && a.Y == b.Y && a.X < b.X && a.X >= stairs.Start &&
                b.X <= stairs.End + 0.01f)
            {
                treads.insert(a.Y);
                EXPECT_NEAR(a.Y, Course->HeightAt((a.X + b.X) / 2), 0.01f) << rise;
            }
        }
        EXPECT_EQ(treads.size(), steps) << rise;
    }
}

TEST(CourseLayout, KeepsHeadsInSight)
{
    // The line of sight from 1.7 m above a deck at 2 m to a head at 1.3 m, where a cover begins 11 m from the camera.
    const auto under = CourseLayout::LowerRunnerMargin(2, 1.75f, 0, 1.3f);
    EXPECT_NEAR(under.Sight, 1.75f - (3.7f - 11 * 2.4f / 12.8f), 1e-5f);
    EXPECT_NEAR(under.Head, 0.45f, 1e-5f);
    // A tunnel is shown 2.2 m high where its hill has room for that.
    EXPECT_NEAR(CourseLayout::TunnelHeadMargin(4, 0, 1.6f, 1).Head, 2.2f - 1.6f, 1e-5f);
    EXPECT_NEAR(CourseLayout::TunnelHeadMargin(2, 0, 1.6f, 1).Head, 1.7f - 1.6f, 1e-5f);
    EXPECT_GT(CourseLayout::TunnelHeadMargin(4, 0, 1.6f, 1).Sight, 0);

    const Core::FerrySpan car{.Start = 10, .End = 40, .DeckLength = 10, .TopY = 5, .Rise = 3};
    EXPECT_FLOAT_EQ(CourseLayout::RackRailY(car, 12), 4.1f);
    EXPECT_FLOAT_EQ(CourseLayout::RackRailY(car, 25), 5.6f);
    EXPECT_FLOAT_EQ(CourseLayout::RackRailY(car, 60), 7.1f);
}

// Nothing of a deck is over or in the nearest lane, and whoever runs below it or through a tunnel is seen, at least his
// feet or his head.
TEST_F(CourseViewTest, LeavesTheNearestLaneFreeBelowEveryDeck)
{
    constexpr float LipReach = 0.6f; // of natural rock
    const float front = Lanes::UpperDeckFrontZ(View.HalfWidth()) - LipReach;
    const auto isGround = [](const std::string& name)
    {
        return std::ranges::any_of(std::array{"Route_QuayPit", "Route_Stair", "Route_Coast", "Route_Kordon",
                                              "Route_HarborFace", "Route_GalataBridge", "Route_GalataAbutment",
                                              "Route_GalataWater", "Route_MudField", "Route_PondRim",
                                              "Route_KuzeyBridge"},
                                   [&](const char* ground) { return name.starts_with(ground); });
    };
    std::set<Core::DeckKind> seen;
    ForEveryLevel(
        [&]
        {
            for (int i = 0; i < View.Owner().ChildCount(); ++i)
            {
                const Object& part = View.Owner().Child(i);
                const auto* shown = part.Get<MeshRenderer>();
                if (!shown || part.IsDestroyed() || !part.Name.starts_with("Route") || isGround(part.Name))
                    continue;
                // Runners keep in front of the trams on it.
                const float limit = part.Name.starts_with("Route_Pasaj_") ? Lanes::TramDeckFrontZ : front;
                float nearest = limit;
                for (const Vec3 corner : shown->Mesh->Data().Positions)
                    nearest = std::min(nearest, part.LocalToWorld().Point(corner).Z);
                EXPECT_EQ(nearest, limit) << part.Name;
            }
            const Sight sight(View);
            for (const Core::LedgeSpan& deck : Course->Ledges())
                for (float x = deck.Start + 0.25f; x < deck.End; x += 1)
                {
                    constexpr float Headroom = 1.2f;
                    const float ground = Course->HeightAt(x), floor = std::min(ground, deck.TopY);
                    if (!Course->HasGround(x) || std::abs(ground - deck.TopY) < Headroom)
                        continue;
                    seen.insert(deck.Kind);
                    EXPECT_TRUE(sight.ShowsRunner({x, floor, PlayerZ}, floor + 1.7f))
                        << "kind " << static_cast<int>(deck.Kind) << " at " << x;
                }
        });
    EXPECT_GT(seen.size(), 15u);
}

TEST_F(CourseViewTest, BearsRunnersOfAllLanesOnEveryDeck)
{
    std::set<Core::DeckKind> seen;
    ForEveryLevel(
        [&]
        {
            const Sight sight(View);
            for (std::size_t i = 0; i < Course->Ledges().size(); ++i)
            {
                const Core::LedgeSpan& deck = Course->Ledges()[i];
                Core::RunnerState runner;
                runner.LedgeIndex = static_cast<std::int32_t>(i);
                runner.Y = deck.TopY;
                for (runner.X = deck.Start + 0.6f; runner.X < deck.End - 0.6f; ++runner.X)
                    for (const float lane : {-1.8f, -0.6f, 1.8f})
                        EXPECT_TRUE(!deck.HasFloor(runner.X - 0.6f) || !deck.HasFloor(runner.X + 0.6f) ||
                                    sight.Bears({runner.X, runner.Y, Lanes::DepthOf(lane, runner, *Course)}))
                            << "kind " << static_cast<int>(deck.Kind) << " at " << runner.X << ", lane " << lane;
                seen.insert(deck.Kind);
            }
        });
    EXPECT_GT(seen.size(), 20u);
}

TEST_F(CourseViewTest, ShowsRunnersOfAllLanesInTunnels)
{
    for (const auto& [world, kind, height] : {std::tuple{"Biome_Kuzey", Core::TrackSegmentKind::SnowTunnel, 2.6f},
                                              {"Biome_Alpler", Core::TrackSegmentKind::CaveIn, 4.0f}})
    {
        View.ApplyBiome(BiomeProfile::Find(world));
        Build({SegmentSpec::Flat(40), {kind, 76, height}, SegmentSpec::Flat(40)});
        Frames(1);
        const Sight sight(View);
        const Core::LedgeSpan& tunnel = Course->Ledges()[0];
        for (float x = tunnel.Start + 0.25f; x < tunnel.End; x += 0.5f)
            for (const float z : {PlayerZ, 0.0f, 1.8f})
                EXPECT_TRUE(sight.ShowsRunner({x, tunnel.TopY, z}, Course->HeightAt(x) + 1.9f))
                    << world << " at " << x << ", " << z;
    }
}

// Where a builder declines, because its world is another's: on piers behind the lanes, with darts along its front.
TEST_F(CourseViewTest, PutsAPlainSlabWhereAWorldHasNoBetter)
{
    const std::vector jump = {SegmentSpec::Flat(40), SegmentSpec::SkiJump(120, 4), SegmentSpec::Flat(40)};
    Build(jump);
    ASSERT_TRUE(Find("Route_Landing_0"));
    const Core::LedgeSpan& deck = Course->Ledges()[0];
    const MeshData& slab = Find("Route_Landing_0")->Get<MeshRenderer>()->Mesh->Data();
    float foot = deck.TopY;
    for (const Vec3 p : slab.Positions)
    {
        foot = std::min(foot, p.Y);
        EXPECT_TRUE(p.Z >= Lanes::DeepLaneBackZ || p.Y >= deck.TopY - 0.51f) << p.X;
    }
    EXPECT_LT(foot, Course->HeightAt(deck.Start + 0.8f));
    EXPECT_EQ(std::ranges::count(slab.Colors, ToColor32(TrackColors{}.Boost)), 3 * 5);
    EXPECT_EQ(std::ranges::count(slab.Colors, ToColor32(TrackColors{}.BoostAlt)), 3 * 4);

    View.ApplyBiome(BiomeProfile::Find("Biome_Alpler"));
    Build(jump);
    Frames(1);
    EXPECT_TRUE(Find("Route_Landing_0"));
    EXPECT_TRUE(Find("ForkSign_Landing"));
}

// Ready-made pieces join without gaps, and bear runners where the race does.
TEST_F(CourseViewTest, FillsDecksWithPieces)
{
    using Kind = Core::TrackSegmentKind;
    View.ApplyBiome(BiomeProfile::Find("Biome_Izlanda"));
    for (const auto& [card, name, boards] :
         {std::tuple{SegmentSpec{Kind::BoardwalkCard, 56, 3}, "Route_Boardwalk_0_", 0.5f},
          {{Kind::CurtainCard, 60, 2.4f}, "Route_CavePath_0_", 0.13f}})
    {
        Build({SegmentSpec::Flat(40), card, SegmentSpec::Flat(40)});
        Frames(1);
        const Core::LedgeSpan& deck = Course->Ledges()[0];
        float end = deck.Start;
        for (int i = 0; Object* piece = Find(name + std::to_string(i)); ++i)
        {
            EXPECT_FLOAT_EQ(piece->LocalPosition().Y, deck.TopY - boards);
            const Bounds shown = WorldBoundsOf(*piece);
            EXPECT_NEAR(shown.Min.X, end, 0.1f) << name << i;
            end = shown.Max.X;
        }
        EXPECT_NEAR(end, deck.End, 0.1f) << name;
    }
}

TEST_F(CourseViewTest, BuildsDecksOfSnowAndLavaInEveryWorld)
{
    using Kind = Core::TrackSegmentKind;
    struct Case
    {
        SegmentSpec Card;
        const char* Elsewhere;
        const char* World;
        const char* AtHome;
    };
    const std::array cases = {
        Case{{Kind::SnowTunnel, 76, 2.6f}, "Route_SnowTunnel_0", "Biome_Kuzey", "Route_Tykky_0_0"},
        Case{{Kind::CrackLake, 90, 2}, "Route_Shore_0", "Biome_Kuzey", "Route_SnowSnow_0"},
        Case{{Kind::AvalancheBridge, 78, 2}, "Route_IceBridge_0", "Biome_Kuzey", "Route_SnowIce_0"},
        Case{{Kind::IceFallCard, 60, 3.9f}, "Route_IceCap_0", "Biome_Kuzey", "Route_IceFall_0"},
        Case{{Kind::ConvoyCard, 80, 3.4f}, "Route_SnowDrift_0", "Biome_Kuzey", "Route_SnowDrift_0"},
        Case{{Kind::LavaRiverCard, 84, 2.6f}, "Route_AshPath_0", "Biome_Izlanda", "Route_NaturalLedge_0"},
        Case{{Kind::SignalBeachCard, 60, 3}, "Route_BasaltSteps_0", "Biome_Izlanda", "Route_BasaltSteps_0_0"},
        Case{{Kind::LavaFallCard, 88, 2.2f}, "Route_BasaltArch_0", "Biome_Izlanda", "Route_BasaltArch_0"},
    };
    const auto build = [&](const SegmentSpec& card)
    {
        Build({SegmentSpec::Flat(40), card, SegmentSpec::Flat(40)});
        Frames(1);
    };
    for (const Case& c : cases)
    {
        build(c.Card);
        EXPECT_TRUE(Find(c.Elsewhere)) << c.Elsewhere;
    }
    for (const Case& c : cases)
    {
        View.ApplyBiome(BiomeProfile::Find(c.World));
        build(c.Card);
        EXPECT_TRUE(Find(c.AtHome)) << c.AtHome;
    }
}

// The sign shows an arch only where the bridge has one.
TEST_F(CourseViewTest, SignsAnIceBridgeAsItIsBuilt)
{
    auto look = std::make_shared<BiomeProfile>(*BiomeProfile::Find("Biome_Kuzey"));
    for (const bool isPlain : {false, true})
    {
        if (isPlain)
            look->SnowBridgePrefab = nullptr;
        View.ApplyBiome(look);
        Build({SegmentSpec::Flat(40), {Core::TrackSegmentKind::AvalancheBridge, 78, 2}, SegmentSpec::Flat(40)});
        Frames(1);
        ASSERT_TRUE(Find("ForkSign_IceBridge"));
        EXPECT_EQ(Find("ForkSign_IceBridge")->FindChild("Up")->IsActive(), isPlain);
    }
}

TEST_F(CourseViewTest, SignsForksWhereNoBoxIsHidden)
{
    int signs = 0;
    for (const Core::LevelRef level : {Core::LevelRef{1, 5}, {1, 9}, {2, 6}, {3, 2}})
    {
        BuildLevel(level);
        for (Object* const sign : ForkSigns())
        {
            ++signs;
            EXPECT_LT(BoxSight::Blocking(*Course, WorldBoundsOf(*sign), BoxSight::NearDepth), 0)
                << sign->Name << " at " << WorldBoundsOf(*sign).Center().X;
        }
    }
    EXPECT_GT(signs, 12);
}

// A board with a box below sends one down there.
TEST_F(CourseViewTest, SignsABoxOnlyWhereOneLies)
{
    int promises = 0;
    for (const Core::LevelRef level : {Core::LevelRef{2, 6}, {2, 7}, {4, 8}, {4, 9}})
    {
        BuildLevel(level);
        for (Object* const sign : ForkSigns())
        {
            if (!sign->FindChild("Box")->IsActive())
                continue;
            ++promises;
            const float x = sign->LocalPosition().X;
            const auto first = std::ranges::find_if(Course->Ledges(), [x](const auto& deck) { return deck.End > x; });
            ASSERT_NE(first, Course->Ledges().end());
            float end = first->End; // of all decks that the fork leads to
            for (auto deck = first; deck != Course->Ledges().end() && deck->ForkStart == first->ForkStart; ++deck)
                end = deck->End;
            bool hasBox = false;
            for (std::size_t box = 0; box < Course->ItemBoxes().size(); ++box)
                if (const float at = Course->ItemBoxes()[box]; first->Start < at && at < end)
                    hasBox |= Course->HeightAt(at) + Course->ItemBoxHeights()[box] < first->TopY - 1;
            EXPECT_TRUE(hasBox) << sign->Name << " at " << x;
        }
    }
    EXPECT_GT(promises, 6);
}

TEST_F(CourseViewTest, LetsPitsGlowOnlyWhereAVolcanoBreaksOut)
{
    auto look = std::make_shared<BiomeProfile>(*BiomeProfile::Find("Biome_Izlanda"));
    const auto corners = [&]
    {
        View.ApplyBiome(look);
        Build({SegmentSpec::Flat(40), SegmentSpec::Gap(4), SegmentSpec::Flat(40)});
        Frames(1);
        return Find("IzlandaPitRock")->Get<MeshRenderer>()->Mesh->Data().Positions.size();
    };
    const std::size_t elsewhere = corners();
    look->Backdrop = BackdropKind::Volcano;
    EXPECT_GT(corners(), elsewhere);
}

// Runners jump from there.
TEST_F(CourseViewTest, KeepsRubbleOffTheEdgesOfPits)
{
    auto look = std::make_shared<BiomeProfile>(*BiomeProfile::Find("Biome_Izlanda"));
    std::size_t corners[2];
    for (const bool hasRubble : {false, true})
    {
        look->PitMouthRubble = hasRubble;
        View.ApplyBiome(look);
        Build({SegmentSpec::Flat(40), SegmentSpec::Gap(4), SegmentSpec::Flat(40), SegmentSpec::LavaBridge(14, 4),
               SegmentSpec::Flat(40)});
        Frames(1);
        const auto& rock = Find("IzlandaPitRock")->Get<MeshRenderer>()->Mesh->Data().Positions;
        EXPECT_LT(std::ranges::max(rock, {}, &Vec3::Y).Y, Course->HeightAt(20));
        corners[hasRubble] = rock.size();
    }
    EXPECT_GT(corners[true], corners[false]);
}

// What one slides under begins where the race says that it does, whatever it is built of.
TEST_F(CourseViewTest, RoofsPassagesWithoutModels)
{
    for (const auto& [world, isSnow, name] : {std::tuple{"Biome_Akdeniz", false, "RockArch_0"},
                                              {"Biome_Alpler", false, "AlpsArch_0"},
                                              {"Biome_Kuzey", true, "SnowArch_0"}})
    {
        auto look = std::make_shared<BiomeProfile>(*BiomeProfile::Find(world));
        look->SlidePassPrefab = nullptr;
        look->SnowArch = isSnow;
        View.ApplyBiome(look);
        Build({SegmentSpec::Flat(40), {Core::TrackSegmentKind::Tunnel, 14, 0.8f}, SegmentSpec::Flat(40)});
        Frames(1);
        const Object* arch = Find(name);
        ASSERT_TRUE(arch) << name;
        const Core::ObstacleSpan& pass = Course->Obstacles()[0];
        float lowest = 100; // over the lanes
        for (const Vec3 p : arch->Get<MeshRenderer>()->Mesh->Data().Positions)
            if (pass.Start < p.X && p.X < pass.End && p.Z < Lanes::DeepLaneBackZ)
                lowest = std::min(lowest, p.Y);
        EXPECT_NEAR(lowest, pass.Bottom, 0.4f) << name;
        EXPECT_TRUE(Find("SlideMark_0")) << name; // rock alone doesn't say what to do
    }
}

TEST_F(CourseViewTest, SettlesBrokenPlatesAndRaisesThemWhenARaceGoesBack)
{
    View.ApplyBiome(BiomeProfile::Find("Biome_Kuzey"));
    Build({SegmentSpec::Flat(40), {Core::TrackSegmentKind::CrackLake, 90, 2}, SegmentSpec::Flat(40)});
    const Object& plate = *Find("Plate_1");
    const float whole = plate.LocalPosition().Y;
    Core::TrackSnapshot untouched;
    Query->SaveTo(untouched);
    Core::TrackSnapshot touched = untouched;
    touched.PlateTouch[1] = 100;
    const auto expect = [&](const Core::TrackSnapshot& state, std::int32_t tick, float settled)
    {
        Query->LoadFrom(state);
        Tick(tick);
        const float slope = plate.LocalToWorld().Point({1, 0, 0}).Y - plate.LocalPosition().Y;
        EXPECT_NEAR(whole - plate.LocalPosition().Y, 0.06f * settled, 1e-4f) << tick;
        EXPECT_NEAR(slope, std::sin(-2.5f * settled * Radians), 1e-4f) << tick;
    };
    for (const auto& [since, settled] : {std::pair{39, 0.0f}, {40, 0.0f}, {55, 0.5f}, {70, 1.0f}, {300, 1.0f}})
        expect(touched, 100 + since, settled);
    expect(untouched, 130, 0);
}

TEST_F(CourseViewTest, LightsALampWhileALiftWaits)
{
    const std::vector lift = {SegmentSpec::Flat(40), {Core::TrackSegmentKind::ChairLift, 88, 6}, SegmentSpec::Flat(40)};
    for (const char* look : {"", "Biome_Kuzey"}) // chairs, and cabins
    {
        if (*look)
            View.ApplyBiome(BiomeProfile::Find(look));
        Build(lift);
        Frames(1);
        const Object &lit = *Find("LiftLampOn_0"), &dark = *Find("LiftLampOff_0");
        int ticks = 0;
        for (std::int32_t tick = 0; tick < Course->Ferries()[0].PeriodTicks; ++tick)
        {
            Tick(tick);
            EXPECT_NE(lit.IsActive(), dark.IsActive()) << tick;
            if (!lit.IsActive())
                continue;
            ++ticks;
            bool staysLong = false; // enough to get on
            for (int car = 0; car < static_cast<int>(Course->Ferries().size()); ++car)
                staysLong |= Query->FerryDeckStart(car, tick + 8) < Course->Ferries()[0].Start + 0.1f;
            EXPECT_TRUE(staysLong) << tick;
        }
        EXPECT_GT(ticks, 60) << look;
        EXPECT_LT(ticks, Course->Ferries()[0].PeriodTicks) << look;
    }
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
        Build(course);
        Frames(1);
        built += 4;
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
        const float top = water.LocalToWorld().Point(water.Get<MeshRenderer>()->Mesh->Data().Positions[0]).Y;
        const Color32 foam = ToColor32(TrackColors::Of(*look).WaterFoam);
        const MeshData& mesh = wall.Get<MeshRenderer>()->Mesh->Data();
        int count = 0;
        for (std::size_t i = 0; i < mesh.Positions.size(); ++i)
            if (mesh.Colors[i] == foam)
            {
                ++count;
                EXPECT_NEAR(mesh.Positions[i].Y, top, 0.35f) << name;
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
    look->QuayPits = false;
    look->RockPits = look->PitStrata = true;
    View.ApplyBiome(look);
    Build({SegmentSpec::Flat(20), {Core::TrackSegmentKind::Gap, 4, 0}, SegmentSpec::Flat(20)});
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
            EXPECT_LE(std::min(p.X - from, until - p.X), Reach + 1e-4f);
        }
    EXPECT_GE(count, 2);
}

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
    EXPECT_EQ(built, 0);
    backdrop.Biome = View.Biome();
    backdrop.Use(BiomeProfile::Find("Biome_Kuzey"), {0, 0, 0, 0});
    backdrop.BuildNow();
    EXPECT_EQ(built, 1);
    EXPECT_GT(Find("BiomeStatic")->ChildCount(), 10);
    EXPECT_EQ(Scenes::Current().Environment.FogColor, BiomeProfile::Find("Biome_Kuzey")->FogColor);
    backdrop.SetBackdropVisible(false);
    EXPECT_FALSE(Find("BiomeStatic")->IsActiveInScene());
}

TEST_F(CourseViewTest, DropsABridgeOnce)
{
    Build({SegmentSpec::Flat(40), SegmentSpec::Bridge(30, 4), SegmentSpec::Flat(40)});
    Object& deck = *Find("BridgeDeck_0");
    const float start = Course->Bridges()[0].Start, top = Course->Bridges()[0].UpperY;
    const auto edge = [&] { return deck.ToWorld({start, top, 0}); };
    View.SetBridgeCollapsed(7);
    View.SetBridgeCollapsed(-1);
    Frames(2);
    EXPECT_EQ(edge().Y, top);
    View.SetBridgeCollapsed(0);
    Frames(18); // half of the time
    EXPECT_NEAR(edge().Y, top - 7 * 0.25f, 0.15f);
    EXPECT_NEAR(edge().X, start, 1e-3f); // it tips about this end
    EXPECT_LT(deck.ToWorld({start + 10, top, 0}).Y, edge().Y);
    View.SetBridgeCollapsed(0);
    Frames(20);
    EXPECT_FALSE(deck.IsActive());
}

TEST_F(CourseViewTest, CrumblesRubbleWhereItLies)
{
    Build({SegmentSpec::Flat(300), SegmentSpec::CaveIn(100, 4), SegmentSpec::Flat(40)});
    Object& rubble = *Find("CaveInRubble_0");
    const Core::LedgeSpan& tunnel = Course->Ledges()[0];
    const Vec3 base{tunnel.Start + 5, tunnel.TopY, 0};
    for (int tick = 0; tick < 30; ++tick)
        Tick(tick);
    EXPECT_EQ(rubble.LocalScale(), Vec3::One());

    Query->BreakGate(0, 30);
    for (int tick = 30; tick < 50; ++tick)
        Tick(tick);
    EXPECT_EQ(rubble.LocalScale(), Vec3(1.4f, 0.02f, 1));
    EXPECT_NEAR(Length(rubble.ToWorld(base) - base), 0, 1e-3f);

    // It rises again within 21 ticks, and turns back from where it is.
    const std::int32_t closes = Query->GateOpenUntil(0);
    for (int tick = closes; tick < closes + 7; ++tick)
        Tick(tick);
    EXPECT_NEAR(rubble.LocalScale().Y, 7 / 21.0f, 1e-3f);
    Query->BreakGate(0, closes + 7);
    Tick(closes + 7);
    EXPECT_NEAR(rubble.LocalScale().Y, 7 / 21.0f - 1 / 13.2f, 1e-3f);
}

TEST_F(CourseViewTest, LightsALampByThePlayersSpeed)
{
    Build({SegmentSpec::Flat(40), SegmentSpec::SkiJump(120, 4), SegmentSpec::Flat(40)});
    const Core::LedgeSpan& deck = Course->Ledges()[0];
    const auto color = [&](float x, float speed)
    {
        Core::RunnerState player;
        player.X = x;
        player.Speed = speed;
        Tick(1, &player);
        return Find("SkiLamp")->Get<MeshRenderer>()->Properties.GetColor("_BaseColor");
    };
    const Color idle = color(deck.ForkStart, 99);
    EXPECT_EQ(color(deck.Start - 16, 99), idle);
    const Color go = color(deck.ForkStart + 0.5f, deck.RequiredSpeed), stop = color(deck.ForkStart + 0.5f, 0);
    EXPECT_GT(go.G, go.R);
    EXPECT_GT(stop.R, stop.G);
    Tick(2);
    EXPECT_EQ(Find("SkiLamp")->Get<MeshRenderer>()->Properties.GetColor("_BaseColor"), idle);
}

TEST_F(CourseViewTest, RaisesWavesByTheTick)
{
    Build({SegmentSpec::Flat(40), SegmentSpec::Wave(30), SegmentSpec::Flat(40)});
    const Core::WaveSpan& wave = Course->Waves()[0];
    ASSERT_FALSE(wave.Permanent());
    const auto at = [&](float level)
    {
        std::int32_t tick = 0;
        while (wave.Level(tick) != level)
            ++tick;
        View.SetRaceTick(tick);
        View.RefreshWaves();
        return Find("Wave_0")->LocalPosition();
    };
    EXPECT_FLOAT_EQ(at(0).Y, -0.95f);
    EXPECT_EQ(at(0).X, 0);
    EXPECT_NEAR(at(1).Y, 0.32f, 0.031f);
    EXPECT_FLOAT_EQ(at(1).X, 1.6f);
}

TEST_F(CourseViewTest, MovesHazardsBetweenTicksButNeverBack)
{
    Build({SegmentSpec::Flat(40), SegmentSpec::Crab(20, 3), SegmentSpec::Flat(40)});
    const Core::HazardSpan& crab = Course->Hazards()[0];
    Tick(10);
    Frames(1);
    const float alpha = Props.Alpha();
    Frames(3);
    EXPECT_GE(Props.Alpha(), alpha);
    const float x = Find("Crab_0")->FindChild("Blade")->LocalPosition().X;
    EXPECT_NEAR(x, Lerp(crab.XOffset(9), crab.XOffset(10), Props.Alpha()), 1e-4f);

    EXPECT_EQ(Props.TickLerp(0, 4.1f), 4.1f); // a jump isn't swept across
    EXPECT_NEAR(Props.TickLerp(0, 4), 4 * Props.Alpha(), 1e-5f);
    Tick(0);
    EXPECT_EQ(Props.PrevTick(), 0);
}

// What comes and goes grows out of something, and sinks away.
TEST_F(CourseViewTest, LetsNothingPopUpOrVanish)
{
    for (const auto& [world, level, name] :
         {std::tuple{0, 6, "Boulder_"}, {1, 4, "Avalanche_"}, {2, 5, "Coconut_"}, {2, 9, "Surf_"}})
    {
        const LevelDefinition& of = *StoryCatalog::OfTheGame().Get({world, level});
        View.ApplyBiome(of.Biome());
        Build(of.Track()->BuildProfile());
        Object* thing = nullptr;
        for (int i = 0; !thing; ++i)
            thing = Find(name + std::to_string(i));
        Object& moves = thing->FindChild("Blade") ? *thing->FindChild("Blade") : *thing;
        bool wasSeen = false;
        int changes = 0;
        for (std::int32_t tick = 1; tick < 800; ++tick)
        {
            Tick(tick);
            Props.Frame();
            if (std::exchange(wasSeen, moves.IsActive()) == moves.IsActive() || tick == 1)
                continue;
            ++changes;
            const Bounds seen = WorldBoundsOf(moves, Object::Which::All);
            const float top = seen.Max.Y - Course->HeightAt(moves.Position().X);
            EXPECT_LT(std::min(seen.Size().Y, top), 0.4f) << name << " at " << tick;
        }
        EXPECT_GT(changes, 1) << name;
        Frames(1);
    }
}

TEST(TrackPropsView, RollsAlpineBouldersOffTheirLedge)
{
    const Core::HazardSpan boulder{.LowY = 0.5f, .HighY = 5};
    const auto depth = [&](float height, float warning)
    { return TrackPropsView::AlpsBoulderDepth(boulder, height, warning).Depth; };
    EXPECT_FLOAT_EQ(depth(5, 0), 1.35f);
    EXPECT_FLOAT_EQ(depth(5, 1), 0.75f);
    EXPECT_NEAR(depth(5 - 0.0225f * 4.5f, 1), 0.375f, 1e-5f);
    EXPECT_FLOAT_EQ(depth(4.5f, 1), 0);
    EXPECT_FLOAT_EQ(TrackPropsView::AlpsBoulderDepth(boulder, 4.5f, 1).Degrees, -115);
}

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

// A bridge of which it's known when it bears runners.
TEST(DrawbridgeLift, OpensAfterTheLastRiderAndClosesInTime)
{
    const Core::FerrySpan bridge{.DeckLength = 28, .PeriodTicks = Core::FerrySpan::DrawPeriodTicks, .Draw = true};
    std::int32_t opens = 1;
    while (bridge.Present(opens) || !bridge.Present(opens - 1))
        ++opens;
    std::int32_t closes = opens;
    while (!bridge.Present(closes))
        ++closes;
    const auto lift = [&](std::int32_t tick, std::int32_t ride = Core::TrackSnapshot::NoRide,
                          std::int32_t under = Core::TrackSnapshot::NoRide)
    { return DrawbridgeLift::At(bridge, static_cast<float>(tick), ride, under); };

    EXPECT_EQ(lift(opens - 30), 0);
    EXPECT_NEAR(lift(opens - 1), 0.03f, 0.002f); // it stirs
    EXPECT_FLOAT_EQ(lift(opens + 24), 1);
    EXPECT_FLOAT_EQ(lift(closes - 12), 0.5f);
    EXPECT_FLOAT_EQ(lift(closes), 0);

    const std::int32_t ride = opens + 3;
    EXPECT_EQ(lift(ride + 1, ride), 0);
    EXPECT_EQ(lift(ride + 2, ride), 0);
    EXPECT_FLOAT_EQ(lift(ride + 14, ride), 0.5f);
    EXPECT_GT(lift(closes, Core::TrackSnapshot::NoRide, closes - 1), 0.05f); // not onto a runner's head
}
}
