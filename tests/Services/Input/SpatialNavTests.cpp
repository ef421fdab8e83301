#include <gtest/gtest.h>

#include <limits>
#include <vector>

#include "Services/Input/NavRepeat.h"
#include "Services/Input/SpatialNav.h"

namespace Tornik::Race
{
TEST(SpatialNav, FindsWhatAPlayerMeans)
{
    constexpr float NaN = std::numeric_limits<float>::quiet_NaN();
    constexpr Rect source{0, 0, 10, 10};
    const struct
    {
        const char* What;
        Services::NavDir Direction;
        std::vector<Rect> Others;
        int Found;
    } cases[] = {
        {"straight below before aside", Services::NavDir::Down, {{30, 12, 10, 10}, {0, 20, 10, 10}}, 1},
        {"far below after near aside", Services::NavDir::Down, {{0, 100, 10, 10}, {30, 12, 10, 10}}, 1},
        {"straight to the right, however far", Services::NavDir::Right, {{12, 30, 10, 10}, {40, 0, 10, 10}}, 1},
        {"straight to the left, however far", Services::NavDir::Left, {{-12, 30, 10, 10}, {-40, 0, 10, 10}}, 1},
        {"the first of equals", Services::NavDir::Up, {{-20, -30, 10, 10}, {20, -30, 10, 10}}, 0},
        {"what overlaps it and goes further", Services::NavDir::Down, {{0, 5, 10, 10}}, 0},
        {"nothing behind it", Services::NavDir::Up, {{0, 20, 10, 10}}, -1},
        {"nothing without a place", Services::NavDir::Down, {{NaN, NaN, 0, 0}}, -1},
        {"nothing without a direction", Services::NavDir::None, {{0, 20, 10, 10}}, -1},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Services::SpatialNav::Find(source, c.Direction, c.Others), c.Found) << c.What;
    EXPECT_EQ(Services::SpatialNav::Find(source, Services::NavDir::Down,
                                         std::vector<Rect>{{0, 20, 10, 10}, {0, 40, 10, 10}}, 0),
              1);
}

TEST(NavRepeat, StepsFasterOnceADirectionIsHeld)
{
    Services::NavRepeat repeat;
    std::vector<int> steps; // in hundredths of a second
    for (int now = 0; now < 62; ++now)
        if (repeat.Tick(Services::NavDir::Right, now / 100.0) == Services::NavDir::Right)
            steps.push_back(now);
    EXPECT_EQ(steps, (std::vector<int>{0, 38, 49, 60}));
    EXPECT_EQ(repeat.Tick(Services::NavDir::Down, 0.62), Services::NavDir::Down);
    repeat.Hold(Services::NavDir::Up, 0.63);
    EXPECT_EQ(repeat.Tick(Services::NavDir::Up, 1), Services::NavDir::None);
    EXPECT_EQ(repeat.Tick(Services::NavDir::Up, 1.02), Services::NavDir::Up);
}
}
