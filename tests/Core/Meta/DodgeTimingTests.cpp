#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Core/Meta/Story/DodgeTiming.h"
#include "Core/Race/RunnerState.h"

using namespace Tornik::Core;
using namespace Tornik::Core::Meta;

namespace
{
constexpr std::int32_t NoPress = std::numeric_limits<std::int32_t>::min();

// A threat that was over at tick 100, whose contact was at 97.
RunnerState Threatened(std::int32_t offset, bool isDodged, bool isPerfect)
{
    RunnerState state;
    state.LastThreatTick = 100;
    state.LastThreatOffset = offset;
    state.LastDodgeTick = isDodged ? 100 : -1;
    state.LastDodgePerfect = isPerfect;
    return state;
}
}

TEST(DodgeTiming, TellsWhyOneWasHit)
{
    struct Case
    {
        std::int32_t Offset;
        bool IsDodged;
        bool IsPerfect;
        std::int32_t LateBy; // ticks from the contact to a duck that no longer helped; 0 = none
        std::array<std::int32_t, 5> Counts;
    };
    for (const Case& c : {Case{-2, true, true, 0, {1, 0, 0, 0, 0}},
                          {-9, true, false, 0, {0, 1, 0, 0, 0}},
                          {-60, false, false, 0, {0, 0, 1, 0, 0}},
                          {-61, false, false, 0, {0, 0, 0, 1, 0}}, // had another reason
                          {NoPress, false, false, 0, {0, 0, 0, 1, 0}},
                          {NoPress, false, false, 3, {0, 0, 0, 1, 0}},
                          {NoPress, false, false, 4, {0, 0, 0, 0, 1}},
                          {NoPress, false, false, 24, {0, 0, 0, 0, 1}},
                          {NoPress, false, false, 25, {0, 0, 0, 1, 0}}})
    {
        SCOPED_TRACE(c.Offset);
        SCOPED_TRACE(c.LateBy);
        DodgeTiming timing;
        timing.Begin({});
        RunnerState state = Threatened(c.Offset, c.IsDodged, c.IsPerfect);
        EXPECT_TRUE(timing.Poll(state, DodgeTiming::Input::Swipe, true, 9));
        if (c.LateBy > 0)
            state.DuckPressTick = 97 + c.LateBy;
        EXPECT_FALSE(timing.Poll(state, DodgeTiming::Input::Swipe, true, 9)) << "the same threat again";
        EXPECT_EQ((std::array{timing.Perfect, timing.Graze, timing.MissPressed, timing.MissNoPress, timing.MissLate}),
                  c.Counts);
    }
}

TEST(DodgeTiming, ReportsTheSessionInShort)
{
    DodgeTiming timing;
    timing.Poll(Threatened(-60, false, false), DodgeTiming::Input::Swipe, true, 9);
    EXPECT_THAT(timing.ToJson(), testing::StartsWith("{\"k\":0,\"g\":0,\"m\":1,\"x\":0,\"l\":0,\"lb\":-1,\"ls\":9,"
                                                     "\"lp\":-1,\"o\":-30,\"h\":{\"s1\":[1,0,0,"));
    timing.Clear();
    EXPECT_EQ(timing.ToJson(), R"({"k":0,"g":0,"m":0,"x":0,"l":0,"lb":-1,"ls":-1,"lp":-1,"o":-30,"h":{}})");
}

TEST(DodgeTiming, ClosesTheRingWhenOneIsToPress)
{
    // The contact is 40 ticks after the throw, and one presses 10 before it.
    for (const auto& [now, progress, isGreen] : {std::tuple{95, 0.0f, false},
                                                 {115, 0.5f, false},
                                                 {126, 13 / 15.0f, true},
                                                 {130, 1.0f, true},
                                                 {150, 1.0f, true}})
    {
        EXPECT_FLOAT_EQ(DodgeTiming::RingProgress(140, 100, 10, static_cast<float>(now)), progress) << now;
        EXPECT_EQ(DodgeTiming::RingGreen(140, 10, static_cast<float>(now), 4), isGreen) << now;
    }
    EXPECT_EQ(DodgeTiming::RingProgress(105, 100, 10, 100), 1) << "thrown too near";
}

TEST(DodgeTiming, SaysWhetherItWasEarlyOrLate)
{
    using Hint = DodgeTiming::Hint;
    constexpr std::int32_t PerfectTicks = 4;
    EXPECT_EQ(DodgeTiming::HintFor(true, true, -4, PerfectTicks), Hint::None);
    EXPECT_EQ(DodgeTiming::HintFor(true, false, -4, PerfectTicks), Hint::Early);
    EXPECT_EQ(DodgeTiming::HintFor(true, false, -3, PerfectTicks), Hint::Late);
    EXPECT_EQ(DodgeTiming::HintFor(false, false, -40, PerfectTicks), Hint::Early);
    EXPECT_EQ(DodgeTiming::HintFor(false, false, -41, PerfectTicks), Hint::None);
}
