/*
 * Checks the spans by themselves, without building a course: each is made from a few numbers and
 * asked about single ticks. The moving ones keep no clock, so their place, strength and presence
 * follow from the tick passed in, and several tests use negative ticks to see that the cycle also
 * runs before the start. Tables hold the expected values, with periods chosen so that they can be
 * worked out by hand.
 */
#include <gtest/gtest.h>

#include "Core/Track/FerrySpan.h"
#include "Core/Track/HazardSpan.h"
#include "Core/Track/LedgeSpan.h"
#include "Core/Track/PloughSpan.h"
#include "Core/Track/WaveSpan.h"

namespace Tornik::Core
{
namespace
{
// Rounds to the nearest tick, as a product that comes out just below 162 would otherwise be cut to
// 161. It holds for times from 0 on: -1 s would give -59.
constexpr int Seconds(float seconds)
{
    return static_cast<int>(seconds * 60 + 0.5f);
}

TEST(LedgeSpan, HasFloorUpToTheEdgesOfItsHoles)
{
    // Only the second hole is set, from 20 to 26. The edges themselves still count as floor, at
    // the hole as well as at the end of the deck.
    const LedgeSpan deck{.Start = 10, .End = 50, .Gap1Start = 20, .Gap1End = 26};
    EXPECT_TRUE(deck.HasFloor(20));
    EXPECT_FALSE(deck.HasFloor(20.1f));
    EXPECT_TRUE(deck.HasFloor(50));
    EXPECT_FALSE(deck.HasFloor(50.1f));
    EXPECT_TRUE(deck.FloorOver(20.4f, 22)) << "reaches its edge";
    // Half a metre clear of both edges nothing carries, while a stretch that begins 0.4 past the
    // edge still does.
    EXPECT_FALSE(deck.FloorOver(20.5f, 25.5f));
    EXPECT_FALSE(deck.FloorOver(5, 9));
    EXPECT_FALSE(deck.HasGaps()) << "goes by the first hole";
}

TEST(WaveSpan, RisesStaysAndDrains)
{
    const WaveSpan wave(0, 10, 240, 0, 96);
    struct Case
    {
        int Tick;
        float Level;
        int Until;
    };
    // The level rises over 15 ticks, so tick 7 gives 7/15, yet the wave covers from tick 0. At 96
    // it stops covering but is still full, and drains over 24 ticks: 108 gives 0.5. Until counts
    // to the next cycle, 240 - 96 = 144, and is 0 while covered.
    for (const Case& c : {Case{7, 7.0f / 15, 0}, Case{95, 1, 0}, Case{96, 1, 144}, Case{108, 0.5f, 132},
                          Case{120, 0, 120}, Case{-1, 0, 1}})
    {
        EXPECT_FLOAT_EQ(wave.Level(c.Tick), c.Level) << c.Tick;
        EXPECT_EQ(wave.Until(c.Tick), c.Until) << c.Tick;
        EXPECT_EQ(wave.Covered(c.Tick), c.Until == 0) << c.Tick;
    }
    const WaveSpan sea(0, 10, -5, 0, 1);
    EXPECT_TRUE(sea.Permanent() && sea.Covered(123));
    EXPECT_EQ(sea.Level(-7), 1);
}

// With a period of 100 ticks a tick is a percent of the cycle.
TEST(HazardSpan, StrikesInItsPartOfTheCycle)
{
    struct Case
    {
        HazardKind Kind;
        int ActiveFrom;
        int ActiveTo; // excluded
        int WarnFrom;
        int WarnTo;
    };
    const Case cases[] = {
        {HazardKind::Saw, 0, 100, -1, -1},        {HazardKind::Boulder, 0, 80, 33, 45},
        {HazardKind::Avalanche, 0, 50, 90, 100},  {HazardKind::Coconut, 0, 84, 38, 50},
        {HazardKind::Geyser, 0, 30, 85, 100},     {HazardKind::LavaBomb, 45, 80, 33, 45},
        {HazardKind::SulfurVent, 0, 22, 85, 100}, {HazardKind::LavaFall, 0, 50, 85, 100},
    };
    for (const Case& c : cases)
    {
        const HazardSpan hazard{.PeriodTicks = 100, .Kind = c.Kind};
        for (int tick = -100; tick < 0; ++tick)
        {
            // Tick -100 is percent 0 and tick -1 is percent 99, so the whole cycle is asked before
            // the start.
            const int percent = tick + 100;
            EXPECT_EQ(hazard.Active(tick), c.ActiveFrom <= percent && percent < c.ActiveTo)
                << static_cast<int>(c.Kind) << " at " << percent;
            // The warning grows from 0 at WarnFrom to 1 at WarnTo: a boulder warns from 33 to 45,
            // so 39 gives 6/12. With -1 for both this is never true, which also avoids dividing by
            // zero.
            const bool warns = c.WarnFrom < percent && percent <= c.WarnTo;
            const float warning =
                warns ? static_cast<float>(percent - c.WarnFrom) / static_cast<float>(c.WarnTo - c.WarnFrom) : 0;
            EXPECT_NEAR(hazard.Warning(tick), warning, 1e-5f) << static_cast<int>(c.Kind) << " at " << percent;
        }
    }
}

TEST(HazardSpan, MovesByItsKind)
{
    struct Case
    {
        HazardKind Kind;
        int Tick;
        float Height;
        float Offset;
        float Progress;
    };
    // Heights run between 1 and 5, offsets between 4 and -4. A progress of -1 stands for none, as
    // for the saw, which is active all the time. A boulder falls ever faster: it has lost 1 at
    // percent 49 and 4 at 53.
    const Case cases[] = {
        {HazardKind::Saw, 0, 1, 0, -1},          {HazardKind::Saw, 25, 3, 0, -1},
        {HazardKind::Saw, 50, 5, 0, -1},         {HazardKind::Icicle, 25, 3, 0, -1},
        {HazardKind::Crab, 0, 1, 4, -1},         {HazardKind::Crab, 50, 1, -4, -1},
        {HazardKind::Avalanche, 0, 1, 4, 0},     {HazardKind::Avalanche, 25, 1, 0, 0.5f},
        {HazardKind::Avalanche, 50, 1, 4, -1},   {HazardKind::Boulder, 44, 5, 0, -1},
        {HazardKind::Boulder, 49, 4, 0, -1},     {HazardKind::Boulder, 53, 1, 0, -1},
        {HazardKind::Coconut, 65, 2.1f, 0, -1},  {HazardKind::Coconut, 74, 1, 0, -1},
        {HazardKind::Geyser, 15, 2.5f, 0, 0.5f}, {HazardKind::SulfurVent, 11, 1.459f, 0, 0.5f},
    };
    for (const Case& c : cases)
    {
        SCOPED_TRACE(testing::Message() << static_cast<int>(c.Kind) << " at " << c.Tick);
        const HazardSpan hazard{.LowY = 1, .HighY = 5, .PeriodTicks = 100, .Kind = c.Kind, .Range = 4};
        EXPECT_NEAR(hazard.CenterOffset(c.Tick), c.Height, 1e-3f);
        EXPECT_NEAR(hazard.XOffset(c.Tick), c.Offset, 1e-4f);
        EXPECT_NEAR(hazard.ActiveProgress(c.Tick), c.Progress, 1e-5f);
    }
}

// One ride of each platform, second by second.
TEST(FerrySpan, TravelsByItsKind)
{
    // The deck of 8 m has 40 m to travel, from 100 to 140, in a cycle of 8 s. The others are
    // copies with one more flag or value, so what is set on the shuttle also holds for lift and
    // rack.
    const FerrySpan plain{.Start = 100, .End = 148, .DeckLength = 8, .PeriodTicks = 480};
    FerrySpan shuttle = plain;
    shuttle.Shuttle = true;
    FerrySpan lift = shuttle;
    lift.Rise = 6;
    FerrySpan rack = lift;
    rack.Rack = true;
    FerrySpan tram = plain;
    tram.Tram = true;
    FerrySpan chase = tram;
    chase.Chase = true;
    FerrySpan surf = plain;
    surf.Surf = true;
    FerrySpan raft = plain;
    raft.Raft = true;

    constexpr float Away = 100 + FerrySpan::Away;
    struct Case
    {
        const char* Name;
        const FerrySpan& Ferry;
        float Seconds;
        float DeckStart;
        float Velocity;
        bool Present = true;
    };
    const Case cases[] = {
        {"plain", plain, 0, 100, 10},        {"plain", plain, 2, 120, 10},        {"plain", plain, 4, 140, -10},
        {"plain", plain, 6, 120, -10},       {"shuttle", shuttle, 2.4f, 100, 0},  {"shuttle", shuttle, 3.5f, 108, 8},
        {"shuttle", shuttle, 7.6f, 140, 0},  {"lift", lift, 1.6f, 100, 0},        {"lift", lift, 2.7f, 115, 15},
        {"lift", lift, 5, 140, 0},           {"lift", lift, 6, 129.86667f, -16},  {"lift", lift, 7.95f, 100, -16},
        {"rack", rack, 2.7f, 113, 13},       {"tram", tram, 0, 100, 20},          {"tram", tram, 0.5f, 107.5f, 10},
        {"tram", tram, 2, 110, 0},           {"tram", tram, 3.5f, 122.5f, 12.5f}, {"tram", tram, 5.6f, 140, 0},
        {"tram", tram, 5.8f, 140, 0, false}, {"chase", chase, 1, 114, 14},        {"chase", chase, 3, 140, 0},
        {"chase", chase, 4, Away, 0, false}, {"surf", surf, 1, 114, 14},          {"surf", surf, 3, Away, 0, false},
        {"raft", raft, 1, 114, 14},
    };
    for (const Case& c : cases)
    {
        SCOPED_TRACE(testing::Message() << c.Name << " after " << c.Seconds << " s");
        const int tick = Seconds(c.Seconds);
        EXPECT_NEAR(c.Ferry.DeckStart(tick), c.DeckStart, 1e-3f);
        EXPECT_NEAR(c.Ferry.Velocity(tick), c.Velocity, 1e-4f);
        EXPECT_EQ(c.Ferry.Present(tick), c.Present);
        EXPECT_EQ(c.Ferry.DeckStart(tick - 480), c.Ferry.DeckStart(tick)) << "a cycle before";
        // Asks at the middle of the deck. A lift carries nobody on its way back, while the plain
        // platform does so in both directions.
        EXPECT_EQ(c.Ferry.OnDeck(c.DeckStart + 4, tick), c.Present && !(c.Ferry.Rise != 0 && c.Velocity < 0));
    }
    // The height follows the travel: 15 of 40 m are done, so 15/40 of the rise of 6, which is
    // 2.25.
    EXPECT_NEAR(lift.TopYAt(Seconds(2.7f)), 6 * 15 / 40.0f, 1e-3f);
    EXPECT_EQ(lift.CycleIndex(-1), -1);
}

TEST(FerrySpan, FloatingDeckSwaysOnlyWhereItIsShown)
{
    // The deck fills its whole stretch and can't travel, so only the swaying is left: up by 0.2
    // after a quarter of the cycle, down by 0.2 after three.
    const FerrySpan boat{.Start = 0, .End = 17, .DeckLength = 17, .TopY = 3, .Bob = 0.2f, .PeriodTicks = 180};
    EXPECT_NEAR(boat.TopYAt(45), 3.2f, 1e-4f);
    EXPECT_NEAR(boat.TopYAt(135), 2.8f, 1e-4f);
    EXPECT_EQ(boat.TopYAt(45, LiftBoarding{}), 3);
}

// These decide how every platform of a course is timed: two devices that differ by a tick race apart.
TEST(FerrySpan, CyclesFitTheirTravel)
{
    // At 14 m/s 52 m take 222.86 ticks, cut to 222. By that sum 0.1 m would give 0, but the least
    // is 1.
    EXPECT_EQ(FerrySpan::RaftPeriod(0.1f), 1);
    EXPECT_EQ(FerrySpan::RaftPeriod(52), 222);
    EXPECT_EQ(FerrySpan::ShuttlePeriod(42), 742);
    EXPECT_EQ(FerrySpan::LiftPeriod(60.5f), 630);
    EXPECT_EQ(FerrySpan::RackPeriod(52), 596);
    EXPECT_EQ(FerrySpan::TramPeriod(71), 562);
}

TEST(PloughSpan, ShieldsWhoRunsBehindIt)
{
    const PloughSpan plough(0, 98, 700, 0);
    const int run = plough.RunTicks();
    EXPECT_NEAR(run, 600, 1);
    EXPECT_EQ(plough.FrontAt(0), 0);
    EXPECT_NEAR(plough.FrontAt(300), 49, 1e-3f);
    // At tick 300 the front is at 49, so the shelter reaches about 24 m back, to 25.
    EXPECT_TRUE(plough.Shelters(42.9f, 300));
    EXPECT_TRUE(plough.Shelters(25.1f, 300));
    EXPECT_FALSE(plough.Shelters(24.9f, 300));
    EXPECT_TRUE(plough.Present(run));
    EXPECT_FALSE(plough.Present(run + 1));
    EXPECT_EQ(plough.FrontAt(run + 1), PloughSpan::Away);
}
}
}
