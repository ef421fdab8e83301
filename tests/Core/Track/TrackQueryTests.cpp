#include <gmock/gmock.h>

#include "Base/Errors.h"
#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackQuery.h"
#include "Course.h"

namespace Tornik::Core
{
namespace
{
using Segment = SegmentSpec;

TrackQuery Raced(std::initializer_list<Segment> segments)
{
    return TrackQuery(std::make_shared<const TrackProfile>(Course(segments)));
}

TEST(TrackQuery, BridgesFallBehindTheLeader)
{
    TrackQuery track = Raced({Segment::Flat(50), Segment::LavaBridge(20, 4), Segment::Flat(50)});
    track.UpdateCollapses(70.5f, 9);
    EXPECT_FALSE(track.IsBridgeCollapsed(0)) << "still in reach";
    EXPECT_EQ(track.HeightAt(60), 0);
    track.UpdateCollapses(70.6f, 10);
    track.UpdateCollapses(90, 11);
    EXPECT_EQ(track.BridgeCollapseTick(0), 10);

    struct Case
    {
        float X;
        float Height;
        float Slope;
    };
    for (const Case& c : {Case{50, 0, 0}, Case{50.1f, -4, 0}, Case{64, -4, 0}, Case{67, -2, 4 / 6.0f}, Case{70, 0, 0}})
    {
        EXPECT_FLOAT_EQ(track.HeightAt(c.X), c.Height) << c.X;
        EXPECT_FLOAT_EQ(track.SlopeAt(c.X), c.Slope) << c.X;
    }
    EXPECT_TRUE(track.OnLavaLowerPath(60, -1));
    EXPECT_FALSE(track.OnLavaLowerPath(60, -0.4f));
    EXPECT_EQ(track.TryGetNextDrop(40, 9), nullptr);
    EXPECT_NE(track.TryGetNextDrop(40, 10), nullptr);
    EXPECT_FALSE(track.SafeNow(47, -1));
    EXPECT_TRUE(track.SafeNow(46.9f, -1));
    EXPECT_TRUE(track.SafeNow(60, 0)) << "on a deck";
    ASSERT_TRUE(track.Profile().TryDoorExit(35, -1));
    EXPECT_EQ(track.Profile().TryDoorExit(35, -1)->X, 55);
    EXPECT_LT(track.TryDoorExit(35, -1)->X, 47) << "not into the lava";
}

TEST(TrackQuery, PlatesBreakAfterTheFirstStepOnThem)
{
    TrackQuery track = Raced({{Kind::CrackLake, 90, 2}});
    RunnerState runner;
    runner.X = 27;
    track.SetRaceContext({&runner}, nullptr);

    const auto untouchedBy = [&](auto change)
    {
        const RunnerState grounded = runner;
        change();
        track.UpdatePlates(4);
        runner = grounded;
        return track.PlateTouchTick(0) == -1;
    };
    EXPECT_TRUE(untouchedBy([&] { runner.Grounded = false; }));
    EXPECT_TRUE(untouchedBy([&] { runner.LedgeIndex = 0; }));
    EXPECT_TRUE(untouchedBy([&] { runner.FerryIndex = 0; }));
    EXPECT_TRUE(untouchedBy([&] { runner.RespawnRemaining = 0.1f; }));
    EXPECT_TRUE(untouchedBy([&] { runner.X = 31; }));

    track.UpdatePlates(5);
    track.UpdatePlates(44);
    EXPECT_EQ(track.PlateTouchTick(0), 5);
    EXPECT_FALSE(track.IsPlateBroken(0));
    track.UpdatePlates(45);
    EXPECT_TRUE(track.IsPlateBroken(0));
    EXPECT_FALSE(track.IsPlateBroken(1));
    EXPECT_TRUE(track.HasGround(27)) << "a broken plate still carries";
    EXPECT_FALSE(track.Profile().HasGround(27));
}

TEST(TrackQuery, GatesStandOpenForAWhile)
{
    TrackQuery track = Raced({{Kind::CaveIn, 90, 4}});
    track.BreakGate(0, 100);
    track.BreakGate(0, 110);
    EXPECT_TRUE(track.IsGateOpen(0, 184));
    EXPECT_FALSE(track.IsGateOpen(0, 185));
    for (const int unknown : {-1, 1})
    {
        track.BreakGate(unknown, 100);
        EXPECT_FALSE(track.IsGateOpen(unknown, 100));
    }
}

TEST(TrackQuery, FindsTheDecksAhead)
{
    const TrackQuery track = Raced({{Kind::CaveIn, 90, 4}, {Kind::SkiJump, 90, 3}, {Kind::Ridge, 84, 2}});
    const auto startOf = [](const LedgeSpan* deck) { return deck ? deck->Start : -1; };
    EXPECT_EQ(startOf(track.TryGetNextGate(0, 4)), 4);
    EXPECT_EQ(startOf(track.TryGetNextGate(4, 100)), -1);
    EXPECT_EQ(startOf(track.TryGetNextLanding(100, 22)), 140) << "a jump further than asked for";
    EXPECT_EQ(startOf(track.TryGetNextLanding(100, 21)), -1);
    EXPECT_EQ(startOf(track.TryGetNextLedge(0, 200)), 190) << "one to jump onto";
    EXPECT_EQ(track.LedgeAt(150), 1);
    EXPECT_EQ(track.ForkAt(100), 1);
    EXPECT_EQ(track.LedgeAt(100), -1);
    const auto downhill = track.DownhillAhead(90, 40);
    ASSERT_TRUE(downhill);
    EXPECT_LT(track.SlopeAt(*downhill), -0.2f);
    EXPECT_GE(track.SlopeAt(*downhill - 1), -0.2f);
}

TEST(TrackQuery, LiftsLeaveSoonAfterARunnerBoards)
{
    const auto chairs = [] { return Raced({{Kind::ChairLift, 88, 5}}); };
    const FerrySpan chair = chairs().Profile().Ferries().at(0);
    struct Case
    {
        int Boarded;
        int Leaves; // first tick on the way
    };
    for (const Case& c : {Case{30, 79}, Case{6, 55}, Case{101, 103}, Case{103, 103}})
    {
        TrackQuery track = chairs();
        track.BoardLift(0, c.Boarded);
        track.BoardLift(0, c.Boarded + 5); // once a cycle
        SCOPED_TRACE(c.Boarded);
        EXPECT_NEAR(track.FerryDeckStart(0, c.Leaves - 1), chair.Start, 1e-3f);
        EXPECT_GT(track.FerryDeckStart(0, c.Leaves), chair.Start + 0.2f);
        // What it left early it waits at the top, so that the next cycle is like any other.
        const int back = chair.PeriodTicks - 30;
        EXPECT_NEAR(track.FerryDeckStart(0, back), chair.DeckStart(back), 1e-3f);
        EXPECT_EQ(track.FerryDeckStart(0, chair.PeriodTicks + 80), chair.Start);
    }
    TrackQuery track = chairs();
    EXPECT_TRUE(track.LiftDocked(0, 30, 60));
    track.BoardLift(0, 30);
    EXPECT_FALSE(track.LiftDocked(0, 30, 60));
}

TEST(TrackQuery, DrawbridgesHeedWhoIsOnAndUnderThem)
{
    constexpr int Up = FerrySpan::DrawDownTicks;
    TrackQuery track = Raced({{Kind::DrawbridgeCard, 60, 3}});
    EXPECT_TRUE(track.DrawDown(0, Up - 1));
    EXPECT_FALSE(track.DrawDown(0, Up));

    // It stays down as long as somebody was on it a tick ago; marks of the same tick don't count yet.
    track.RideFerry(0, Up - 1);
    EXPECT_TRUE(track.DrawDown(0, Up));
    EXPECT_FALSE(track.DrawDown(0, Up + 1));
    track.RideFerry(0, Up + 1);
    EXPECT_FALSE(track.DrawDown(0, Up + 1));
    track.RideFerry(0, Up + 1);
    EXPECT_TRUE(track.FerryOnDeck(0, 20, Up + 2));

    constexpr int Down = FerrySpan::DrawPeriodTicks;
    track.UnderFerry(0, Down);
    EXPECT_TRUE(track.DrawDown(0, Down));
    EXPECT_FALSE(track.DrawDown(0, Down + 24));
    EXPECT_TRUE(track.DrawDown(0, Down + 25));

    EXPECT_TRUE(track.DrawShallowUnder(0, 14, -1));
    EXPECT_FALSE(track.DrawShallowUnder(0, 14, 0)) << "on the bridge";
    EXPECT_FALSE(track.DrawShallowUnder(0, 20, -3)) << "deep enough to stand";
}

TEST(TrackQuery, ForeseesWhetherAJumpLandsOnARaft)
{
    const TrackQuery track = Raced({{Kind::LavaRiverCard, 84, 2.6f}});
    constexpr float Flight = 0.5f;
    constexpr float Speed = 12;
    int landed = 0;
    for (int tick = 0; tick < 400; ++tick)
    {
        const float landing = 40 + Speed * Flight;
        bool onRaft = false;
        for (int raft = 0; raft < 6; ++raft)
        {
            const float deck = track.FerryDeckStart(raft, tick + 30);
            onRaft |= deck + 0.6f < landing && landing < deck + 5.4f;
        }
        if (track.RaftUnderAfter(40, Speed, tick, Flight, -1))
            ++landed;
        else
            EXPECT_FALSE(onRaft) << tick;
    }
    EXPECT_GT(landed, 50);
    EXPECT_LT(landed, 350);
}

TEST(TrackQuery, RollsBackWithoutAllocating)
{
    const auto segments = {Segment::Bridge(20, 3), Segment{Kind::CaveIn, 90, 4}, Segment{Kind::CrackLake, 90, 2},
                           Segment{Kind::DrawbridgeCard, 60, 3}, Segment{Kind::ChairLift, 88, 5}};
    TrackQuery track = Raced(segments);
    RunnerState runner;
    runner.X = 137;
    track.SetRaceContext({&runner}, nullptr);

    TrackSnapshot before;
    track.SaveTo(before);
    const auto change = [&]
    {
        track.UpdateCollapses(30, 12);
        track.UpdatePlates(50);
        track.BreakGate(0, 12);
        track.RideFerry(0, 12);
        track.UnderFerry(0, 13);
        track.BoardLift(1, 12);
    };
    const auto answers = [&]
    {
        return std::tuple(track.HeightAt(10), track.PlateTouchTick(0), track.GateOpenUntil(0), track.DrawLastRide(0),
                          track.DrawLastUnder(0), track.FerryDeckStart(1, 80), track.BridgeCollapseTick(0));
    };
    const auto fresh = answers();
    change();
    const auto changed = answers();
    EXPECT_NE(fresh, changed);

    TrackSnapshot after;
    track.SaveTo(after);
    const void* memory[] = {after.Bridges.data(), after.GateOpenUntil.data(), after.PlateTouch.data(),
                            after.Platforms.data()};
    track.LoadFrom(before);
    EXPECT_EQ(answers(), fresh);
    change();
    track.SaveTo(after);
    EXPECT_EQ(answers(), changed);
    EXPECT_THAT(memory, testing::ElementsAre(after.Bridges.data(), after.GateOpenUntil.data(), after.PlateTouch.data(),
                                             after.Platforms.data()));

    track.LoadFrom(TrackSnapshot());
    EXPECT_EQ(answers(), changed) << "nothing was saved in it";
    EXPECT_THROW(TrackQuery(nullptr), ArgumentNullError);
}
}
}
