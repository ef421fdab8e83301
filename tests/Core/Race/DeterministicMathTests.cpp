/*
 * Pins the DMath routines to exact bit patterns, then holds them against the standard library
 * within a tolerance. The two complement each other: the first notices a change in the last bit,
 * the second a result that is stable but wrong. The DeterministicRandom tests treat its State word
 * as all there is to a generator: copying it saves the dice, and writing it back rewinds them.
 */
#include <bit>
#include <cmath>

#include <gtest/gtest.h>

#include "Core/Race/DMath.h"
#include "Core/Race/DeterministicRandom.h"

namespace Tornik::Core
{
namespace
{
// Every one of these is a bit pattern that races in progress and recorded ones depend on.
TEST(DMath, KeepsItsBits)
{
    struct Case
    {
        float Actual;
        float Expected;
    };
    const Case cases[] = {
        {DMath::Cos(0), 1},
        {DMath::Cos(1), 0.54027116f},
        {DMath::Cos(-1), 0.54027122f}, // not quite the same as that of 1
        {DMath::Cos(DMath::HalfPi), -0.0f},
        {DMath::Cos(DMath::Pi), -1},
        {DMath::Cos(4.712389f), 0.0f},
        {DMath::Cos(DMath::TwoPi), 1},
        {DMath::Sin(0), DMath::Cos(-DMath::HalfPi)},
        {DMath::Atan2(0, 0), 0},
        {DMath::Atan2(1, 0), DMath::HalfPi},
        {DMath::Atan2(0, -1), DMath::Pi},
        {DMath::Atan2(-1, 0), -DMath::HalfPi},
    };
    // Comparing floats with == would take -0.0f and 0.0f for the same, so a Cos(HalfPi) that lost
    // its sign would pass. As bits the two differ.
    for (const Case& c : cases)
        EXPECT_EQ(std::bit_cast<std::uint32_t>(c.Actual), std::bit_cast<std::uint32_t>(c.Expected))
            << c.Actual << " in place of " << c.Expected;
}

TEST(DMath, FollowsTheRealFunctions)
{
    // A little over three full turns either way, so angles far outside a single turn are compared
    // too.
    for (float x = -20; x < 20; x += 0.37f)
    {
        EXPECT_NEAR(DMath::Cos(x), std::cos(x), 2e-4f) << x;
        EXPECT_NEAR(DMath::Sin(x), std::sin(x), 2e-4f) << x;
        EXPECT_NEAR(DMath::Atan(x), std::atan(x), 1e-5f) << x;
        // A negative second argument puts the point in the left half, where the plain arctangent
        // has to be shifted by Pi, up or down by the sign of x.
        EXPECT_NEAR(DMath::Atan2(x, -3), std::atan2(x, -3.0f), 1e-5f) << x;
    }
}

TEST(DeterministicRandom, DrawsTheSameFromTheSameSeedAndRewinds)
{
    DeterministicRandom random(7);
    DeterministicRandom twin(7);
    EXPECT_NE(DeterministicRandom(8).State, random.State);
    EXPECT_NE(DeterministicRandom(0).State, 0u);

    const std::uint32_t saved = random.State;
    const float part = random.NextFloat();
    const std::int32_t pick = random.NextInt(10);
    EXPECT_EQ(twin.NextFloat(), part);
    EXPECT_EQ(twin.NextInt(10), pick);
    EXPECT_TRUE(0 <= part && part < 1 && 0 <= pick && pick < 10);

    random.State = saved;
    EXPECT_EQ(random.NextFloat(), part);
}

TEST(DeterministicRandom, SpendsNoDrawWithoutAChoice)
{
    DeterministicRandom random(1);
    // Whether a call spends a draw is part of its contract, because one draw more or less shifts
    // all that follow. Counts of 0 and -5 leave State alone, while a count of 1 spends a draw
    // although 0 is its sole result.
    const std::uint32_t before = random.State;
    EXPECT_EQ(random.NextInt(0), 0);
    EXPECT_EQ(random.NextInt(-5), 0);
    EXPECT_EQ(random.State, before);
    EXPECT_EQ(random.NextInt(1), 0);
    EXPECT_NE(random.State, before);
}
}
}
