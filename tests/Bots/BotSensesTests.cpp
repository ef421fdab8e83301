/*
 * Checks what a bot can perceive of the race, as distances and times read from states that a test
 * sets up by hand. No race is stepped; items go in through a snapshot, and me and track refer to
 * the live field, so a change shows in the next question.
 */
#include <gtest/gtest.h>

#include "Bots/BotSenses.h"
#include "Core/Items/ItemField.h"

namespace Tornik::Bots
{
namespace
{
using namespace Core;

TEST(BotSenses, SeeTheNearestRivalsStillRunning)
{
    ItemField field(5);
    // Runner 0 asks. Two tie at 103, and the one at 101 has finished, so it must be passed over
    // though it is nearer.
    const float places[] = {100, 103, 103, 101, 95};
    for (int i = 0; i < 5; ++i)
        field.Put(i, places[i]);
    field.At(3).Finished = true;
    const TrackQuery& track = field.Race->Query();
    const RunnerState& me = field.At(0);

    EXPECT_EQ(BotSenses::NearestRunnerAhead(me, track).Distance, 3);
    // In a tie the lower index wins.
    EXPECT_EQ(BotSenses::NearestRunnerAhead(me, track).State, &field.At(1));
    EXPECT_EQ(BotSenses::NearestRunnerBehind(me, track), 5);
    // The limit itself counts: two are 3 ahead and one is exactly 5 behind.
    EXPECT_EQ(BotSenses::RunnersWithin(me, track, 5), 3);
    EXPECT_EQ(BotSenses::NearestRunnerAhead(field.At(1), track).State, nullptr);
    EXPECT_EQ(BotSenses::NearestRunnerBehind(field.At(4), track), BotSenses::NoRival);
    EXPECT_EQ(BotSenses::IndexOf(field.At(4), track), 4);
    EXPECT_EQ(BotSenses::IndexOf(RunnerState(), track), -1);
}

TEST(BotSenses, SeeWhatRivalsHaveLeftOnTheCourse)
{
    ItemField field(1);
    const TrackQuery& track = field.Race->Query();
    RunnerState& me = field.At(0);
    me.X = 100;
    EXPECT_EQ(BotSenses::TrapAheadDistance(me, track), BotSenses::NoItem);

    ItemSnapshot items;
    field.Items().SaveTo(items);
    items.Traps[0] = {.Active = true, .X = 99};
    items.Traps[1] = {.Active = true, .X = 104};
    items.Traps[2] = {.Active = false, .X = 101};
    // This slick ends at 98, behind the runner; the next covers 95 to 103, so its distance is 0.
    items.Oils[0] = {.Active = true, .X = 90, .Length = 8};
    items.Oils[1] = {.Active = true, .X = 95, .Length = 8};
    items.Snowmen[0] = {.Active = true, .X = 107};
    items.Saws[0] = {.Active = true, .X = 100.6f};
    items.Saws[1] = {.Active = true, .X = 100.4f};
    field.Items().LoadFrom(items);

    EXPECT_EQ(BotSenses::TrapAheadDistance(me, track), 4);
    EXPECT_EQ(BotSenses::OilAheadDistance(me, track), 0) << "it stands in the second slick";
    EXPECT_EQ(BotSenses::SnowmanAheadDistance(me, track), 7);
    // A saw slightly ahead still counts as coming, which makes the distance negative; the one at
    // 100.6 does not.
    EXPECT_FLOAT_EQ(BotSenses::IncomingSawDistance(me, track), 100 - 100.4f);

    // On a deck above.
    me.LedgeIndex = 0;
    me.Y = 2;
    EXPECT_EQ(BotSenses::SnowmanAheadDistance(me, track), BotSenses::NoItem);
}

TEST(BotSenses, KnowWhenABallComes)
{
    ItemField field(1);
    RunnerState& me = field.At(0);
    me.X = 100;
    me.Speed = 10;
    const auto crossing = [&](float x, float y, float velX, float velY)
    {
        ItemSnapshot items;
        field.Items().SaveTo(items);
        items.Balls[0] = {.Active = true, .X = x, .Y = y, .VelX = velX, .VelY = velY};
        field.Items().LoadFrom(items);
        return BotSenses::BeachBallCrossing(me, field.Race->Query());
    };
    EXPECT_EQ(crossing(95, 1, 10, 0).Seconds, BotSenses::NoItem) << "as fast as the runner";
    // Closing at 18 - 10 = 8 for 0.5 seconds covers 4 of the 4.75 between them, so they meet at
    // 0.75 apart. From ahead the speeds add up: 20 * 0.5 = 10 of 10.75.
    EXPECT_FLOAT_EQ(crossing(95.25f, 0.45f, 18, 0).Seconds, 0.5f);
    EXPECT_TRUE(crossing(99.25f, 0.9f, 18, 0).Low);
    EXPECT_FALSE(crossing(99.25f, 1.1f, 18, 0).Low);
    EXPECT_FLOAT_EQ(crossing(110.75f, 1, -10, 0).Seconds, 0.5f) << "from ahead";
}
}
}
