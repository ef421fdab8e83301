/*
 * Checks the span in which a press still clears an obstacle, given as time before reaching it:
 * First is the earliest press, Last the latest, and the larger number is the earlier press.
 */
#include <gtest/gtest.h>

#include "Core/Lessons/PressWindow.h"

namespace Tornik::Core::Lessons
{
TEST(PressWindow, FollowsTheMovement)
{
    using enum PressWindow::Press;
    const ObstacleSpan low = {.Top = 0.35f, .Kind = ObstacleKind::Wall};
    const ObstacleSpan high = {.Top = 1.35f, .Kind = ObstacleKind::Wall};
    const ObstacleSpan bar = {.Kind = ObstacleKind::Low};
    EXPECT_NEAR(PressWindow::Of(low, Tap).First, 0.55f, 0.02f);
    EXPECT_GT(PressWindow::Of(low, Hold).First, PressWindow::Of(low, Tap).First);
    EXPECT_GT(PressWindow::Of(high, Tap).Last, PressWindow::Of(low, Tap).Last) << "it takes longer to get so high";
    EXPECT_NEAR(PressWindow::Of(bar, Duck).First, 0.48f, 0.02f);
    // Ducking works right up to the bar.
    EXPECT_EQ(PressWindow::Of(bar, Duck).Last, 0);
    EXPECT_FALSE(PressWindow::NeedsHold(low));
    EXPECT_TRUE(PressWindow::NeedsHold(high));
}
}
