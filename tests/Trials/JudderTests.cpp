#include <gtest/gtest.h>

#include "Trials/Race/JudderStats.h"

namespace Tornik::UI
{
TEST(JudderStats, SeesUnevenMotionOnly)
{
    JudderStats even;
    JudderStats uneven;
    JudderStats still;
    for (int i = 0; i < 50; ++i)
    {
        even.Add(static_cast<float>(i) * 0.2f, 0.02f);
        uneven.Add(static_cast<float>(i * 6 / 5) * (1.0f / 6), 0.02f); // 60 steps in 50 frames
        still.Add(3, 0.02f);
    }
    EXPECT_EQ(even.Frames(), 49);
    EXPECT_EQ(even.JumpPercent(), 0);
    EXPECT_LT(even.WindowCvPercent(), 0.1);
    EXPECT_GT(uneven.JumpPercent(), 30); // in and out of every fifth frame
    EXPECT_GT(uneven.WindowCvPercent(), 20);
    EXPECT_EQ(still.Frames(), 0);
    even.Break();
    even.Add(100, 0.02f);
    even.Add(100.2f, 0.02f);
    EXPECT_EQ(even.Jumps(), 0);
}
}
