/*
 * Checks that the moving props of the winter levels agree with the race they show. A test builds a
 * level, which gives the view its look and its course, then poses the view at one tick after
 * another and compares the objects in the scene with the spans of the same course at the same
 * tick. Hazards, ploughs and lift cabins carry the index of their span in their name, which links
 * the two sides. A build has to come before a pose, since the pose reads the query that the build
 * fills.
 */
#include <set>

#include <gtest/gtest.h>

#include "Core/Track/TrackQuery.h"
#include "Engine/Application.h"
#include "Engine/Scene/Scene.h"
#include "HeapUse.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Props/KuzeyProps.h"
#include "Track/Props/PropLook.h"
#include "Track/Props/TrackPropsView.h"
#include "Track/Story/StoryCatalog.h"

namespace Tornik::Track
{
namespace
{
// Worlds count from 0 and levels from 1, so {Winter, 4} is the fourth level of the second world.
constexpr int Winter = 1;

// A winter course with its props alone.
class KuzeyPropsTest : public testing::Test
{
protected:
    // May be called several times in a test: course, query and props are then made anew on the
    // same view. The change gets a profile object made for this build, before the view sees it.
    // Ends posed at tick 1, so a test can look at the props at once.
    void Build(
        int level, const std::function<void(BiomeProfile&)>& change = [](BiomeProfile&) {})
    {
        const StoryCatalog& story = StoryCatalog::OfTheGame();
        Course = std::make_shared<const Core::TrackProfile>(story.Get({Winter, level})->Track()->BuildProfile());
        Query.emplace(Course);
        auto look = std::make_shared<BiomeProfile>(*BiomeProfile::Find("Biome_Kuzey"));
        change(*look);
        Props.Templates = TrackPropsView::TemplateSet::OfTheGame();
        Props.ApplyBiome(look);
        Props.Build(*Course);
        PoseAt(1);
    }
    // The state goes in before the pose that reads it. Query must be filled, so this can't run
    // before Build.
    void PoseAt(std::int32_t tick)
    {
        Props.SetRaceState(*Query, tick);
        Props.Pose();
    }
    [[nodiscard]] static Object* Find(const std::string& name) { return Scenes::Current().Find(name); }
    [[nodiscard]] const Core::HazardSpan& Hazard(int index) const
    {
        return Course->Hazards()[static_cast<std::size_t>(index)];
    }
    // The index is also the number in the names of the props. If the course has no such hazard it
    // equals the number of hazards and fits none of them, so a test has to choose a level that has
    // the kind.
    [[nodiscard]] int First(Core::HazardKind kind) const
    {
        return static_cast<int>(std::ranges::find(Course->Hazards(), kind, &Core::HazardSpan::Kind) -
                                Course->Hazards().begin());
    }

private:
    // Stands before Props because members are made in the order of their declaration, and the
    // initializer of Props already adds to the current scene.
    Application _application{{.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30}};

protected:
    TrackPropsView& Props = Scenes::Current().Add("Props").Add<TrackPropsView>();
    std::shared_ptr<const Core::TrackProfile> Course;
    std::optional<Core::TrackQuery> Query;
};
}

TEST_F(KuzeyPropsTest, LeavesToTheViewWhatTheLookHasNothingFor)
{
    const auto isOwn = [&](Core::HazardKind kind, const char* name, const char* part)
    { return Find(name + std::to_string(First(kind)))->FindChild(part) != nullptr; };
    Build(4);
    EXPECT_TRUE(isOwn(Core::HazardKind::Icicle, "Icicle_", "Eave"));
    EXPECT_TRUE(isOwn(Core::HazardKind::Avalanche, "Avalanche_", "Cornice"));
    // Without a source for icicles and without a cornice in the look, the icicle hangs from a pole
    // instead and the avalanche has no cornice part at all.
    Build(4,
          [](BiomeProfile& look)
          {
              look.Props->IcicleSource = nullptr;
              look.Props->SnowballCornice = false;
          });
    EXPECT_TRUE(isOwn(Core::HazardKind::Icicle, "Icicle_", "Pole"));
    EXPECT_FALSE(isOwn(Core::HazardKind::Avalanche, "Avalanche_", "Cornice"));
}

// What carries the icicles: each way of the looks, and no house twice in a row.
TEST_F(KuzeyPropsTest, HangsIciclesFromWhatTheLookSays)
{
    // Joins the names of the children in their order, with a space after each; hence the space at
    // the end of the expected texts. A part in another place fails as well as a missing one.
    const auto carrier = [&]
    {
        const Object* icicle = Find("Icicle_" + std::to_string(First(Core::HazardKind::Icicle)));
        std::string names;
        for (int i = 0; i < icicle->ChildCount(); ++i)
            names += icicle->Child(i).Name + " ";
        return names;
    };
    Build(7, [](BiomeProfile& look) { look.Props->IcicleHouses.clear(); });
    EXPECT_EQ(carrier(), "Eave Wall Blade Cord Landing ");
    // Neither houses nor eave are asked for here in the same way: with the eave off, the wall
    // alone is left to carry the blade.
    Build(7, [](BiomeProfile& look) { look.Props->IcicleEave = false; });
    EXPECT_EQ(carrier(), "Wall Blade Cord Landing ");
    Build(7, [](BiomeProfile& look) { look.Props->IcicleLedge = true; });
    EXPECT_EQ(carrier(), "Ledge Wall Blade Cord Landing ");
    // Ledge and spans are both set, and the spans win for this icicle: the eave is back, while
    // ledge and wall are gone.
    Build(7,
          [](BiomeProfile& look)
          {
              look.Props->IcicleLedge = true;
              look.Props->IcicleEaveSpans = {{0, 1, 2, 2}};
          });
    EXPECT_EQ(carrier(), "Eave Blade Cord Landing ");

    // Starts at 1 because each number is compared with the one before it. A single house has no
    // other to change with, so its order is 0 for whatever number, as the line after the loop
    // samples with 3.
    for (int houses = 2; houses <= 5; ++houses)
        for (int n = 1; n < 40; ++n)
            EXPECT_NE(KuzeyProps::HouseOrder(n, houses), KuzeyProps::HouseOrder(n - 1, houses)) << houses << " " << n;
    EXPECT_EQ(KuzeyProps::HouseOrder(3, 1), 0);
}

TEST_F(KuzeyPropsTest, SparklesBeforeIciclesFall)
{
    Build(1);
    const int index = First(Core::HazardKind::Icicle);
    const Core::HazardSpan& icicle = Hazard(index);
    const Object* glint = Find("Icicle_" + std::to_string(index))->FindChild("Blade")->FindChild("Glint");
    int warned = 0;
    // One whole period, so each tick of the warning counts once. The glint may show only while the
    // blade still hangs within 0.05 of its highest place, and it has to show for 30 ticks in all.
    for (std::int32_t tick = 1; tick <= icicle.PeriodTicks; ++tick)
    {
        PoseAt(tick);
        warned += glint->IsActive() ? 1 : 0;
        EXPECT_FALSE(glint->IsActive() && icicle.CenterOffset(tick) < icicle.HighY - 0.05f) << tick;
    }
    EXPECT_EQ(warned, 30);
}

// The warning ends where the race takes over.
TEST_F(KuzeyPropsTest, RollsSnowballsOffTheirCorniceOntoTheCourse)
{
    // With a range of 10 the ball starts at X 12.3, which is 2.3 beyond the range, and 2.45 deep
    // behind the course. At a warning of 1 it lies at X 10, at LowY and at depth 0, where the
    // hazard itself goes on without a jump.
    const Core::HazardSpan span{.Radius = 0.7f, .LowY = 0.7f, .Range = 10};
    const auto at = [&](float warning) { return KuzeyProps::FallingBall(span, warning).Position; };
    EXPECT_FLOAT_EQ(at(0).X, 12.3f);
    EXPECT_FLOAT_EQ(at(0).Z, 2.45f);
    EXPECT_GT(at(0).Y, 3.6f);
    EXPECT_NEAR(at(1).X, 10, 1e-5f);
    EXPECT_NEAR(at(1).Y, span.LowY, 1e-5f);
    EXPECT_NEAR(at(1).Z, 0, 1e-5f);

    Build(4);
    const int index = First(Core::HazardKind::Avalanche);
    const Object* ball = Find("Avalanche_" + std::to_string(index))->FindChild("Blade");
    constexpr int InSight = 50; // ticks before it hurts
    for (std::int32_t tick = 1; tick <= Hazard(index).PeriodTicks; ++tick)
    {
        PoseAt(tick);
        // Checked one way only: the ball must be seen while it hurts and 50 ticks ahead of that.
        // It may be seen at other times too.
        EXPECT_TRUE(ball->IsActive() || !(Hazard(index).Active(tick) || Hazard(index).Active(tick + InSight))) << tick;
    }
}

// Wherever a runner at full speed meets the ball of a bridge, a board was up before them for long enough.
TEST_F(KuzeyPropsTest, WarnsOfSnowballsOnBridges)
{
    constexpr float Speed = 14;        // metres per second
    constexpr float Sight = 13;        // metres ahead
    constexpr std::int32_t Ahead = 50; // ticks
    Build(4);
    const auto& hazards = Course->Hazards();
    const auto found = std::ranges::find_if(hazards, [](const Core::HazardSpan& hazard)
                                            { return hazard.Kind == Core::HazardKind::Avalanche && hazard.OnDeck(); });
    ASSERT_NE(found, hazards.end());
    const Object* avalanche = Find("Avalanche_" + std::to_string(found - hazards.begin()));
    // The tick is the moment of the meeting, and the pose is taken 50 ticks earlier. Starting at
    // 51 keeps the posed tick at 1 or more, and the loop spans one period.
    for (std::int32_t tick = Ahead + 1; tick <= Ahead + found->PeriodTicks; ++tick)
    {
        PoseAt(tick - Ahead);
        // Counts back from the meeting: the runner is where the ball will be, less the way made at
        // full speed in 50 ticks.
        const float runner = found->XOffset(tick) - Speed * static_cast<float>(Ahead) * Core::TickSeconds;
        bool isWarned = false;
        // Ends at the first number without a stake, so the stakes have to be numbered from 0
        // without a gap.
        for (int i = 0; const Object* stake = avalanche->FindChild("Stake_" + std::to_string(i)); ++i)
        {
            const float away = stake->LocalPosition().X - runner;
            isWarned |= 0 < away && away < Sight && stake->FindChild("Warning")->IsActive();
        }
        EXPECT_TRUE(isWarned || !found->Active(tick)) << tick;
    }
}

TEST_F(KuzeyPropsTest, ShowsTheWindOfTheConvoyRoad)
{
    // From 60 ticks to 1 the rate grows by 29.5 over 59 ticks, half a unit for each, and then it
    // leaps from 37.5 to 95 at 0. At 61 there is no spray yet.
    for (const auto& [until, rate] : {std::pair{61, 0.0f}, {60, 8.0f}, {1, 37.5f}, {0, 95.0f}})
        EXPECT_FLOAT_EQ(KuzeyProps::SprayRate(until), rate) << until;

    Build(9);
    const Core::PloughSpan& span = Course->Ploughs()[0];
    const Object* plough = Find("Plough_0");
    int hidden = 0;
    for (std::int32_t tick = 1; tick < span.PeriodTicks; ++tick)
    {
        PoseAt(tick);
        // The plough shows one tick late, because it must have been present on the tick before
        // too: present from 5 to 9, it is seen from 6 to 9. The loop starts at 1 so that there is
        // a tick before.
        EXPECT_EQ(plough->IsActive(), span.Present(tick) && span.Present(tick - 1)) << tick;
        for (int i = 0; i < 14; ++i)
        {
            const Object* streak = Find("Headwind_0_" + std::to_string(i));
            hidden += streak->IsActive() ? 0 : 1;
            // A streak inside the draft of a plough would show wind where the runner feels none,
            // so it has to be hidden there.
            EXPECT_FALSE(streak->IsActive() && Course->InPloughDraft(streak->LocalPosition().X, tick)) << tick;
        }
    }
    // Without a single hidden streak the check in the loop might never have met a draft.
    EXPECT_GT(hidden, 0);
}

TEST_F(KuzeyPropsTest, SnowHidesHowAPloughComesAndGoes)
{
    Build(9);
    const Core::PloughSpan& span = Course->Ploughs()[0];
    const Object* plough = Find("Plough_0");
    Object& props = Props.Owner();
    // Snow counts as a cover only when it is nearly full size and less than 2 away from the plough
    // along the course.
    const auto isHidden = [&]
    {
        for (int i = 0; i < props.ChildCount(); ++i)
            if (const Object& snow = props.Child(i); snow.Name == "PloughSnow" && snow.IsActive() &&
                                                     snow.LocalScale().X > 0.9f &&
                                                     std::abs(snow.LocalPosition().X - plough->LocalPosition().X) < 2)
                return true;
        return false;
    };
    PoseAt(1);
    int changes = 0;
    for (std::int32_t tick = 2; tick <= span.PeriodTicks; ++tick)
    {
        // Has to be read before the next pose, which changes this same object.
        const bool wasThere = plough->IsActive();
        PoseAt(tick);
        if (plough->IsActive() == wasThere)
            continue;
        ++changes;
        EXPECT_TRUE(isHidden()) << tick;
    }
    // Two changes of a state that is either on or off are one coming and one going.
    EXPECT_EQ(changes, 2);
}

TEST_F(KuzeyPropsTest, EachConvoyGathersAtABarrier)
{
    Build(9);
    // Sets merge equal places, so ploughs that start together share one barrier. A plough with
    // Start 100 needs a gate at 101.5, and the floats are compared exactly.
    std::set<float> starts, gates;
    for (const Core::PloughSpan& plough : Course->Ploughs())
        starts.insert(plough.Start + 1.5f);
    const Object& props = Props.Owner();
    for (int i = 0; i < props.ChildCount(); ++i)
        if (props.Child(i).Name == "ConvoyGate")
            gates.insert(props.Child(i).LocalPosition().X);
    EXPECT_EQ(gates, starts);
    EXPECT_GT(gates.size(), 1u);
}

// Fences keep clear of gusts and of both ends of their plateau.
TEST_F(KuzeyPropsTest, FencesOffThePlateauWhereNoGustBlows)
{
    Build(9);
    int fences = 0;
    Object& props = Props.Owner();
    for (int i = 0; i < props.ChildCount(); ++i)
    {
        const Object& fence = props.Child(i);
        // A destroyed object can still be among the children and must not be counted.
        if (fence.IsDestroyed() || !fence.Name.starts_with("SnowFence_"))
            continue;
        ++fences;
        const float x = fence.LocalPosition().X;
        // Half the width of the fence, less a centimetre for rounding. A fence of scale 1 at 100
        // reaches from 95.41 to 104.59, so its plateau has to begin by 83.41 and end no earlier
        // than 116.59.
        const float half = 4.6f * fence.LocalScale().X - 0.01f;
        EXPECT_TRUE(std::ranges::any_of(Course->Ledges(), [&](const Core::LedgeSpan& ledge)
                                        { return ledge.Start + 12 <= x - half && x + half <= ledge.End - 12; }));
        for (const Core::WaveSpan& gust : Course->CrossWinds())
            EXPECT_TRUE(x + half <= gust.Start || gust.End <= x - half) << x;
    }
    EXPECT_GT(fences, 0);
}

TEST_F(KuzeyPropsTest, PosesWithoutTakingMemory)
{
    Build(9); // ploughs with their particles come and go
    PoseAt(2);
    const std::int32_t round = Course->Ploughs()[0].PeriodTicks;
    // Measured after the first poses, so that what they set up isn't counted. Nearly three periods
    // follow, and a pose that kept some memory would add up over them.
    const int before = Tests::HeapUse();
    for (std::int32_t tick = 3; tick < 3 * round; ++tick)
        PoseAt(tick);
    EXPECT_EQ(Tests::HeapUse(), before);
}

// At a station some wait while others come and go.
TEST_F(KuzeyPropsTest, CabinsNeverStandInOneAnother)
{
    constexpr int Cabins = 6;      // of a line, at even distances
    constexpr float Depth = 1.65f; // of their floor
    Build(5);
    const auto first = std::ranges::find_if(Course->Ferries(), &Core::FerrySpan::Lift);
    const auto number = first - Course->Ferries().begin();
    int beside = 0;
    // The cabins are spread evenly, so after a sixth of the period each has taken the place of the
    // next and the picture repeats. That sixth therefore covers the whole round.
    for (std::int32_t tick = 0; tick < first->PeriodTicks / Cabins; tick += 3)
    {
        // The state is set before the build and no pose follows: the build alone has to put the
        // cabins where they belong at that tick.
        Props.SetRaceState(*Query, tick);
        Props.Build(*Course);
        std::vector<Vec3> places;
        for (int i = 0; i < Cabins; ++i)
            places.push_back(Find("LiftChair_" + std::to_string(number + i))->LocalPosition());
        for (std::size_t a = 0; a < places.size(); ++a)
            for (std::size_t b = 0; b < a; ++b)
            {
                const Vec3 apart = places[a] - places[b];
                // Counts pairs less than 4 apart along the course, which must then differ in depth
                // by more than a floor. If none came so close, the test would have proved nothing,
                // hence the count at the end.
                beside += std::abs(apart.X) < 4;
                EXPECT_TRUE(std::abs(apart.X) > 4 || std::abs(apart.Z) > Depth) << tick;
            }
    }
    EXPECT_GT(beside, 0);
}
}
