/*
 * Checks the rules of movement on short courses: speed, crashes, vaults, jumps, slides, falls,
 * landings, balloons and platforms. A test builds a Runner, often writes into its State to get
 * straight to the situation it needs, steps it with Run or RunUntil and reads the state again.
 * State gives a reference, so such writes count from the next step on, and an `s` taken once stays
 * current. The last tests do without a runner and check how elements are dealt, what tutorial
 * boxes hold and where a dodge lesson finds room.
 */
#include <set>

#include <gmock/gmock.h>

#include "Core/Items/TrailPoint.h"
#include "Core/Race/DodgeLesson.h"
#include "Core/Race/ElementAssignment.h"
#include "Core/Race/TutorialRules.h"
#include "Runner.h"

namespace Tornik::Core
{
namespace
{
using testing::ElementsAre;

TEST(Runner, ReturnsToItsCruiseSpeed)
{
    Runner runner({Segment::Flat(500)});
    for (const float start : {4.0f, 18.0f})
    {
        runner.State().Speed = start;
        runner.Run(60);
        // Speed moves toward the cruise speed by 3 m/s in a second, from either side: 4 becomes 7
        // and 18 becomes 15 after 60 ticks. The 300 ticks that follow are ample for the rest.
        EXPECT_NEAR(runner.State().Speed, start < 10 ? start + 3 : start - 3, 0.05f);
        runner.Run(300);
        EXPECT_NEAR(runner.State().Speed, runner.Params().BaseSpeed, 0.05f);
    }
}

TEST(Runner, GainsNoSpeedByASledThatKeepsIt)
{
    Runner runner({Segment::Flat(500)});
    RunnerState& s = runner.State();
    s.SledRemaining = 4;
    s.Transformation = ItemKind::Ghost;
    // The boost lasts 1.7 s, about 102 ticks, and the test runs 91. Sled and boost are thus both
    // still on at the end, and the speed must be what it was after the first tick.
    s.BoostRemaining = 1.7f;
    runner.Run(1);
    const float boosted = s.Speed;
    runner.Run(90);
    EXPECT_FLOAT_EQ(s.Speed, boosted);
}

// A climb slows a runner to 85 %, but whoever is slower already has to gain it by running.
TEST(Runner, IsHeldByASteepClimbButNotStopped)
{
    Runner runner({Segment::Flat(10), Segment::Ramp(60, 30), Segment::Flat(20)});
    runner.RunUntil([&] { return runner.State().X > 45; });
    EXPECT_FLOAT_EQ(runner.State().Speed, 10.5f * 0.85f);
    // The limit of 8.925 m/s is a ceiling and not a speed to be set. A runner at 6 must not jump
    // up to it within one tick.
    runner.State().Speed = 6;
    runner.Run(1);
    EXPECT_LT(runner.State().Speed, 6.2f);
}

TEST(Runner, IsThrownBackFurtherByEveryCrashAndThenHelpedOver)
{
    Runner runner({Segment::Flat(60), Segment::Wall(8, 0.8f), Segment::Flat(60)});
    RunnerState& s = runner.State();
    const float wall = runner.Track().Obstacles()[0].Start;
    std::vector<float> thrown;
    while (!s.Finished)
    {
        // The count is read before the step and the position after it, so the distance is the one
        // right after the throw, before the runner has moved on.
        const int hits = s.ObstacleHits;
        runner.Run(1);
        if (s.ObstacleHits > hits)
            thrown.push_back(wall - s.X);
        ASSERT_LT(runner.Tick, 6000);
    }
    // Each crash throws 0.9 m further. There is no fourth, although no button is ever pressed:
    // after the third the runner gets past the wall and finishes.
    EXPECT_THAT(thrown, ElementsAre(testing::FloatNear(2.2f, 1e-4f), testing::FloatNear(3.1f, 1e-4f),
                                    testing::FloatNear(4, 1e-4f)));
}

TEST(Runner, VaultsABarByTiming)
{
    struct Case
    {
        float Before; // metres from the bar
        int Vaults;
        int Combo;
    };
    // From 1 m it's a vault that adds to the combo, from 3 m a vault that doesn't, and from 6 m
    // just a jump.
    for (const Case& c : {Case{1, 1, 1}, Case{3, 1, 0}, Case{6, 0, 0}})
    {
        SCOPED_TRACE(c.Before);
        Runner runner({Segment::Flat(60), Segment::LowObstacle(8, 0.9f), Segment::Flat(60)});
        runner.State().X = runner.Track().Obstacles()[0].Start - c.Before;
        runner.Run(1, Jump);
        EXPECT_FALSE(runner.State().Grounded);
        EXPECT_EQ(runner.State().VaultCount, c.Vaults);
        EXPECT_EQ(runner.State().Combo, c.Combo);
        if (c.Vaults > 0)
        {
            runner.RunUntil([&] { return runner.State().Grounded; });
            EXPECT_EQ(runner.State().ObstacleHits, 0);
        }
    }
}

// A magnet or a hit can make a vault too short. Its bar is passed all the same.
TEST(Runner, PassesTheBarOfAShortVault)
{
    Runner runner({Segment::Flat(60), Segment::LowObstacle(8, 0.9f), Segment::Flat(60)});
    RunnerState& s = runner.State();
    const ObstacleSpan bar = runner.Track().Obstacles()[0];
    s.X = bar.Start - 4.5f;
    s.PulledRemaining = 2;
    runner.Run(1, Jump);
    runner.RunUntil([&] { return s.Grounded; });
    // Makes sure that the pull really brought the runner down before the bar. Otherwise the check
    // below would prove nothing.
    ASSERT_LT(s.X, bar.Start);
    runner.RunUntil([&] { return s.X > bar.End; });
    EXPECT_EQ(s.ObstacleHits, 0);
}

// A rewind leads back before what was passed. It has to be passed again, by the runner's own presses.
TEST(Runner, MeetsAgainWhatItIsPutBackBefore)
{
    for (const bool jumps : {false, true})
    {
        Runner runner({Segment::Flat(60), Segment::LowObstacle(8, 0.9f), Segment::Flat(60)});
        RunnerState& s = runner.State();
        const ObstacleSpan bar = runner.Track().Obstacles()[0];
        runner.RunUntil([&] { return s.X > bar.End; }); // helped over it in the end
        // The runner has crashed into the bar on the first way already, so only crashes beyond
        // this number count.
        const int crashes = s.ObstacleHits;
        // Going back must also undo that the bar counts as passed. If it didn't, the runner who
        // doesn't jump would run through it unharmed.
        runner.RestoreTrail({.X = bar.Start - 1, .Grounded = true, .LedgeIndex = -1});
        runner.Run(1, jumps ? Jump : RunnerInputFrame::None);
        runner.Run(30);
        EXPECT_EQ(s.ObstacleHits > crashes, !jumps);
    }
}

// Whoever is stunned meets no obstacle. Only once it has come to inside of one, it's thrown back before it.
TEST(Runner, MeetsNoObstacleWhileItIsStunned)
{
    struct Case
    {
        float Before; // metres from the wall, 1 m up
        bool Behind;
    };
    // From 2.5 m the runner is inside the wall when the stun ends, and is hit and thrown back.
    // From 0.5 m it's already behind the wall by then and goes free.
    for (const Case& c : {Case{2.5f, false}, Case{0.5f, true}})
    {
        SCOPED_TRACE(c.Before);
        Runner runner({Segment::Flat(60), Segment::Wall(8, 2), Segment::Flat(60)});
        RunnerState& s = runner.State();
        const ObstacleSpan wall = runner.Track().Obstacles()[0];
        s.X = wall.Start - c.Before;
        s.Y = 1;
        s.Grounded = false;
        s.StunRemaining = 1.5f;
        runner.Run(60);
        EXPECT_GT(s.X, c.Behind ? wall.End : wall.Start);
        EXPECT_EQ(s.ObstacleHits, 0);
        runner.RunUntil([&] { return s.StunRemaining <= 0; });
        // RunUntil stops at the tick in which the stun runs out. Obstacles count again from the
        // next one.
        runner.Run(1);
        EXPECT_EQ(s.ObstacleHits, !c.Behind);
        EXPECT_EQ(s.X < wall.Start, !c.Behind);
    }
}

TEST(Runner, JumpsHigherWhileHeldAndOnceMoreInTheAir)
{
    const auto apex = [](bool hold, int secondJumpAt)
    {
        Runner runner({Segment::Flat(200)});
        float highest = 0;
        runner.Run(1, Jump);
        for (int i = 0; i < 120 && !runner.State().Grounded; ++i)
        {
            // From `secondJumpAt` on, jump is pressed at every fourth tick. The second jump comes
            // from the first of these presses, and the rest would show a third if one were
            // allowed.
            runner.Run(1, {.JumpPressed = i >= secondJumpAt && i % 4 == 0, .JumpHeld = hold});
            highest = std::max(highest, runner.State().Y);
        }
        EXPECT_TRUE(runner.State().Grounded);
        return highest;
    };
    // Beyond the 120 ticks of the loop, so the second press never comes.
    constexpr int Never = 1000;
    // The height of a throw, v² / 2g: 9.5 m/s against a gravity of 32 gives about 1.41 m.
    EXPECT_NEAR(apex(false, Never), 9.5f * 9.5f / 2 / 32, 0.1f);
    EXPECT_GT(apex(true, Never), apex(false, Never) * 1.6f);
    EXPECT_GT(apex(false, 12), apex(false, Never) + 0.9f);
    EXPECT_LT(apex(false, 12), 3) << "a third jump";
}

TEST(Runner, SlidesForAsLongAsATunnelLasts)
{
    Runner runner({Segment::Flat(60), Segment::Tunnel(30, 3), Segment::Flat(60)});
    const ObstacleSpan tunnel = runner.Track().Obstacles()[0];
    runner.State().X = tunnel.Start - 1;
    runner.Run(1, Slide);
    // No further press is given, so the slide begun 1 m before the tunnel has to last to its end
    // by itself, and then stop within a metre.
    runner.RunUntil([&] { return !runner.State().Sliding; });
    EXPECT_GT(runner.State().X, tunnel.End);
    EXPECT_LT(runner.State().X, tunnel.End + 1);
    EXPECT_EQ(runner.State().ObstacleHits, 0);
}

TEST(Runner, FallsIntoAGapAndComesBackBehindIt)
{
    Runner runner({Segment::Flat(40), Segment::Gap(14), Segment::Flat(60)});
    RunnerState& s = runner.State();
    runner.RunUntil([&] { return s.RespawnRemaining > 0; });
    EXPECT_EQ(s.FallCount, 1);
    runner.Run(55);
    EXPECT_LE(s.RespawnRemaining, 0);
    // The gap reaches from 40 to 54 m, and the runner is set down half a metre behind it.
    EXPECT_FLOAT_EQ(s.X, 54.5f);
    EXPECT_TRUE(s.Grounded);
    EXPECT_EQ(s.Speed, runner.Params().MinSpeed);
}

TEST(Runner, SlamsOnlyFromHighEnough)
{
    // One height on either side of the 1 m that a slam needs.
    for (const float height : {0.9f, 1.01f})
    {
        Runner runner({Segment::Flat(200)});
        runner.State().Grounded = false;
        runner.State().Y = height;
        runner.Run(1, Slam);
        EXPECT_EQ(runner.State().Slamming, height > 1) << height;
    }
}

// Landing along a downhill pays, against an uphill it costs.
TEST(Runner, GradesItsLandings)
{
    struct Case
    {
        Segment Ground;
        LandingQuality Quality;
    };
    for (const Case& c :
         {Case{Segment::Descent(60, 20), LandingQuality::Perfect}, Case{Segment::Flat(60), LandingQuality::Neutral},
          Case{Segment::Ramp(60, 40), LandingQuality::Bad}})
    {
        Runner runner({Segment::Flat(20), c.Ground, Segment::Flat(20)});
        RunnerState& s = runner.State();
        // In the middle part, which reaches from 20 to 80 m, so the landing is on the ground of
        // the case.
        s.X = 45;
        s.Y = runner.Track().HeightAt(s.X) + 2;
        s.Grounded = false;
        s.Combo = 2;
        runner.RunUntil([&] { return s.Grounded; });
        EXPECT_EQ(s.LastLanding, c.Quality);
        // Starting from a combo of 2 tells the three outcomes apart: a perfect landing makes it 3,
        // a neutral one leaves it, a bad one clears it.
        EXPECT_EQ(s.Combo, c.Quality == LandingQuality::Perfect ? 3 : c.Quality == LandingQuality::Bad ? 0 : 2);
    }
}

TEST(Runner, FloatsAsABalloonAndBurstsOnAWall)
{
    Runner runner({Segment::Flat(60), Segment::Gap(14), Segment::Flat(60), Segment::Wall(8, 6), Segment::Flat(60)});
    RunnerState& s = runner.State();
    s.Transformation = ItemKind::Balloon;
    runner.Run(240);
    // A balloon settles at 3 m, and at 4.5 m while jump is held.
    EXPECT_NEAR(s.Y, 3, 0.05f);
    runner.Run(60, {.JumpHeld = true});
    EXPECT_NEAR(s.Y, 4.5f, 0.1f);
    EXPECT_EQ(s.FallCount, 0);
    // The wall is 6 m high, more than a balloon reaches even with jump held. Bursting counts as a
    // crash and ends the transformation.
    runner.RunUntil([&] { return s.BalloonPops > 0; });
    EXPECT_EQ(s.ObstacleHits, 1);
    EXPECT_EQ(s.Transformation, ItemKind::None);
}

TEST(Runner, DivesOverHillsAsABalloon)
{
    Runner runner({Segment::Flat(20), Segment::HillSmall(24, 4.5f), Segment::Flat(20)});
    runner.State().Transformation = ItemKind::Balloon;
    while (!runner.State().Finished)
    {
        // Pressing slide at each tick keeps the balloon diving. The ground is compared at each
        // tick too, since a rising slope could come up through it between two checks.
        runner.Run(1, Slide);
        ASSERT_GE(runner.State().Y, runner.Track().HeightAt(runner.State().X)) << runner.State().X;
    }
}

TEST(Runner, FallsWithItsBridgeWhileItIsStunned)
{
    // The test and the runner share this track, so a collapse set off here takes the ground from
    // under the runner.
    const auto track =
        std::make_shared<TrackQuery>(CourseOf({Segment::Flat(50), Segment::LavaBridge(20, 4), Segment::Flat(50)}));
    Runner runner(track);
    runner.Warp(60, -1);
    runner.State().StunRemaining = 1;
    track->UpdateCollapses(90, 0);
    // These 6 ticks and the 50 below fit into the one second of stun, so both the fall and the
    // landing happen while the runner can't act.
    runner.Run(6);
    EXPECT_FALSE(runner.State().Grounded);
    runner.Run(50);
    EXPECT_TRUE(runner.State().Grounded);
}

// A lift goes on without whoever an item took from it.
TEST(Runner, StandsOnTheGroundOnceAnItemTookItOffAPlatform)
{
    Runner runner({Segment::Flat(400)});
    RunnerState& s = runner.State();
    // Pretends that the runner stands on a lift 30 m up. The course is flat and has none, so a
    // height of 30 afterwards could come only from these fields.
    const auto ride = [&]
    {
        s.FerryIndex = 0;
        s.FerryY = 30;
        s.Y = 30;
    };
    ride();
    runner.RestoreTrail({.X = 5, .Y = 0, .Grounded = true, .LedgeIndex = -1});
    s.StunRemaining = 1;
    // One stunned tick is enough to show whether the lift still holds the runner: it would put Y
    // back to 30.
    runner.Run(1);
    EXPECT_EQ(s.Y, 0);

    ride();
    s.StunRemaining = 0;
    s.Transformation = ItemKind::Balloon;
    runner.Run(240);
    EXPECT_NEAR(s.Y, 3, 0.05f);
}

TEST(ElementAssignment, GivesEveryoneAnotherElement)
{
    using enum Element;
    EXPECT_THAT(ElementAssignment::ForRace(Fire, 4), ElementsAre(Fire, Poison, Lightning, Ice));
    // The last argument takes the place right behind the player's own element. The others move
    // back by one, and Ice drops out.
    EXPECT_THAT(ElementAssignment::ForRace(Fire, 4, {}, Wind), ElementsAre(Fire, Wind, Poison, Lightning));
    EXPECT_THAT(ElementAssignment::ForRace(Nature, 3), ElementsAre(Nature, Water, Fire));
    // With a seed the order is shuffled, but the same seed gives the same order, and ten runners
    // still get ten different elements.
    const auto shuffled = ElementAssignment::ForRace(Metal, 10, 42);
    EXPECT_EQ(shuffled, ElementAssignment::ForRace(Metal, 10, 42));
    EXPECT_EQ(std::set(shuffled.begin(), shuffled.end()).size(), 10u);
}

TEST(TutorialRules, FillOnlyTheListedBoxes)
{
    TutorialRules rules = {.Player = 1, .FixedItem = ItemKind::Spring, .BoxItems = {}, .BotItem = ItemKind::Boost};
    // With no list of boxes, the player gets the fixed item, even from box 5.
    EXPECT_EQ(rules.ItemFor(1, 5), ItemKind::Spring);
    rules.BoxItems = {ItemKind::None, ItemKind::Saw};
    // Box 0 is closed because the list holds None for it, box 2 because the list ends before it.
    EXPECT_FALSE(rules.IsOpen(0));
    EXPECT_FALSE(rules.IsOpen(2));
    EXPECT_EQ(rules.ItemFor(1, 1), ItemKind::Saw);
    // Runner 0 isn't the player and gets the item for bots, but from a closed box nobody gets
    // anything.
    EXPECT_EQ(rules.ItemFor(0, 1), ItemKind::Boost);
    EXPECT_EQ(rules.ItemFor(0, 0), ItemKind::None);
}

TEST(DodgeLesson, FindsACalmStretch)
{
    const auto bars = [](int count)
    {
        std::vector<Segment> segments(count, Segment::LowObstacle(20, 0.9f));
        segments.push_back(Segment::Flat(100));
        // The new size includes the flat part, so 14 bars follow it. With a count of 15 the calm
        // stretch reaches from 300 to 400 m.
        segments.resize(count + 15, Segment::LowObstacle(20, 0.9f));
        return CourseOf(segments);
    };
    const float x = DodgeLesson::CalmX(*bars(15));
    // The place may lie up to one bar's segment before the calm stretch, and at the latest in its
    // middle, which leaves 50 m of it.
    EXPECT_GT(x, 300 - 20);
    EXPECT_LE(x, 350);
    const auto restless = CourseOf(std::vector<Segment>(30, Segment::LowObstacle(20, 0.9f)));
    // Where bars follow each other without a break, the lesson falls back on the point at 40 % of
    // the course.
    EXPECT_FLOAT_EQ(DodgeLesson::CalmX(*restless), restless->Length() * 0.4f);
}
}
}
