#include <gtest/gtest.h>

#include "Race/Modes/Demonstration.h"
#include "RaceStage.h"

namespace Tornik::Race
{
using Core::ItemKind;
using Core::Lessons::DemoVariant;

// The coach goes first, then it's the player's turn, over and over.
TEST(Demonstration, LetsThePlayerTryWhatTheCoachHasShown)
{
    RaceStage stage;
    RaceStage::Session().DemoItem = ItemKind::Missile;
    RaceStage::Session().DemoVariant = static_cast<std::uint8_t>(DemoVariant::Counter);
    const RaceController& race = stage.Load();
    EXPECT_EQ(RaceStage::Session().DemoItem, ItemKind::None);
    ASSERT_TRUE(race.Demo());
    const RaceController::Demonstration& demo = *race.Demo();
    EXPECT_EQ(race.PlayerIndex(), 2);
    EXPECT_TRUE(demo.CoachTurn());
    bool wasPrompted = false;
    bool wasSlow = false;
    const auto runLoop = [&]
    {
        for (const std::int32_t loop = demo.Loops(); demo.Loops() == loop;)
        {
            stage.Frames(1);
            wasPrompted |= race.Prompt().Active;
            wasSlow |= race.SlowScale() < 1;
        }
    };
    runLoop();
    EXPECT_EQ(demo.LastVerdict(), RaceController::Demonstration::Verdict::Shown);
    EXPECT_FALSE(demo.CoachTurn());
    EXPECT_TRUE(wasPrompted && wasSlow);
    runLoop(); // without a finger on the screen
    EXPECT_EQ(demo.LastVerdict(), RaceController::Demonstration::Verdict::Missed);
    EXPECT_EQ(demo.VerdictLoop(), 1);
    EXPECT_EQ(race.PlayerSim()->State().X, 25) << "a loop begins where the last one did";
}

TEST(Demonstration, OfAnItemWithoutACounterIsWatched)
{
    RaceStage stage;
    RaceStage::Session().DemoItem = ItemKind::Ghost;
    RaceStage::Session().DemoVariant = static_cast<std::uint8_t>(DemoVariant::Counter);
    EXPECT_EQ(stage.Load().Demo()->Scenario().Variant, DemoVariant::Use);
}
}
