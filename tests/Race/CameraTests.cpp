#include <gtest/gtest.h>

#include <algorithm>

#include "Engine/Math/Follower.h"
#include "Track/CameraShake.h"

namespace Tornik::Race
{
TEST(CameraShake, TakesTheLargestShockOfAFrameAndCalmsDown)
{
    const Track::CameraShake::Tuning tuning;
    Track::CameraShake shake(1);
    shake.AddTrauma(0.62f);
    shake.AddTrauma(0.5f);
    shake.Step(0, 1, tuning);
    EXPECT_FLOAT_EQ(shake.Trauma(), 0.62f);
    shake.AddTrauma(0.9f);
    shake.Step(0.1f, 1, tuning);
    EXPECT_FLOAT_EQ(shake.Trauma(), 0.85f); // never above 1, and a tenth of a second less
    float furthest = 0;
    for (int i = 0; i < 60; ++i)
    {
        shake.Step(1.0f / 60, 1, tuning);
        furthest = std::max(furthest, std::abs(shake.OffsetX()));
    }
    EXPECT_GT(furthest, 0.01f);
    EXPECT_LT(furthest, tuning.MaxOffset);
    EXPECT_EQ(shake.Trauma(), 0);
    EXPECT_EQ(shake.OffsetX(), 0);
}

// At every frame rate, and not at all for whoever switched it off.
TEST(CameraShake, SwingsOutAsFarAsItIsKicked)
{
    const Track::CameraShake::Tuning tuning;
    for (const float rate : {30.0f, 60.0f, 240.0f})
    {
        Track::CameraShake shake(1);
        Track::CameraShake off(1);
        shake.Kick(0, -0.1f, tuning);
        off.Kick(0, -0.1f, tuning);
        float lowest = 0;
        for (int i = 0; i < static_cast<int>(rate) * 2; ++i)
        {
            shake.Step(1 / rate, 1, tuning);
            off.Step(1 / rate, 0, tuning);
            lowest = std::min(lowest, shake.OffsetY());
            EXPECT_EQ(off.OffsetY(), 0);
        }
        EXPECT_NEAR(lowest, -0.1f, 0.012f) << rate;
        EXPECT_NEAR(shake.OffsetY(), 0, 1e-3f) << rate;
    }
}

TEST(CameraShake, NoiseIsSmooth)
{
    for (int i = -3; i < 20; ++i)
        EXPECT_EQ(Track::CameraShake::Noise(388821, static_cast<float>(i)), 0);
    for (float x = 0; x < 20; x += 0.01f)
        EXPECT_LT(std::abs(Track::CameraShake::Noise(5, x + 0.01f) - Track::CameraShake::Noise(5, x)), 0.06f) << x;
}

TEST(Follower, ArrivesWithoutPassing)
{
    for (const float dt : {1.0f / 240, 1.0f / 60, 0.3f})
    {
        Follower follower;
        for (float time = 0; time < 2; time += dt)
        {
            follower.Follow(10, 0.12f, dt);
            EXPECT_LE(follower.Value, 10);
        }
        EXPECT_NEAR(follower.Value, 10, 1e-3f);
        follower.Follow(20, 0.12f, 0); // a frame while the game stands still
        EXPECT_NEAR(follower.Value, 10, 1e-3f);
    }
}
}
