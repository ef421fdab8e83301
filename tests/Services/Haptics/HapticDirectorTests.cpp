/*
 * Checks which requests for a haptic cue are let through, and how strongly they play. The decision
 * rests on priority, on the time since the last starts and on the energy spent lately; a lower
 * number is the more important priority. Requests carry their own time in seconds, so no test has
 * to wait. A motor that only notes its last step shows what reached the device.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Services/Haptics/HapticDirector.h"

namespace Tornik::Services
{
namespace
{
using R = HapticResult;

// Step 0 is the strongest and -1 means stopped. Play and Escalate both write to Step, so only the
// result of Request tells them apart.
struct Motor final : IHapticBackend
{
    bool Supported() const override { return true; }
    bool SupportsEscalation() const override { return Escalates; }
    bool CanPlay(std::int32_t) const override { return true; }
    void Play(std::int32_t, std::int32_t step, bool) override { Step = step; }
    void Escalate(std::int32_t, std::int32_t step) override { Step = step; }
    void Stop() override { Step = -1; }

    bool Escalates = false;
    std::int32_t Step = -1;
};

// Cues of 100 ms: slot n is of priority n, and slot 4 of priority 1 with a cool-down.
struct HapticDirectors : testing::Test
{
    HapticDirectors()
    {
        for (const std::int32_t priority : {0, 1, 2, 3, 1})
            Cues.push_back({.Priority = priority, .LengthMs = 100, .Energy = 0.2f});
        // In seconds this is the 0.4 at which the cue may start again, while one without a
        // cool-down may do so by 0.15.
        Cues[4].CooldownMs = 400;
    }
    std::vector<HapticCue> Cues = {};
    Motor Device;
};

TEST_F(HapticDirectors, LetWhatMattersThrough)
{
    const struct
    {
        const char* Name;
        std::int32_t First;
        std::int32_t Then;
        double After; // seconds
        R Result;
    } cases[] = {
        {"lower rank while one plays", 1, 2, 0.05, R::Priority},
        {"lower rank afterwards", 1, 2, 0.1, R::Played},
        {"same rank", 1, 4, 0.05, R::Played},
        {"higher rank", 2, 0, 0.05, R::Played},
        {"guard of the first rank", 0, 1, 0.29, R::Guard},
        {"guard is over", 0, 1, 0.31, R::Played},
        {"again too soon", 1, 1, 0.12, R::Restart},
        {"again", 1, 1, 0.15, R::Played},
        {"cooling down", 4, 4, 0.39, R::Restart},
        {"cooled down", 4, 4, 0.4, R::Played},
        {"no such cue", 1, 5, 1, R::Unsupported},
    };
    for (const auto& test : cases)
    {
        SCOPED_TRACE(test.Name);
        // Each case gets a director of its own, as starts of an earlier case would otherwise count
        // in the next.
        HapticDirector director(Cues, {}, &Device);
        EXPECT_EQ(director.Request(test.First, 1, 0), R::Played);
        EXPECT_EQ(director.Request(test.Then, 1, test.After), test.Result);
    }
}

TEST_F(HapticDirectors, WeakenWhatIsLessImportantOnceTheBudgetIsSpent)
{
    HapticDirector director(Cues, {}, &Device);
    director.Request(1, 1, 1);
    director.Request(1, 1, 2);
    // Two starts at full scale with 0.2 each. With that spent, the cue of priority 2 drops to step
    // 1, but the one of priority 1 still plays at step 0.
    EXPECT_FLOAT_EQ(director.EnergyInWindow(2), 0.4f);
    director.Request(2, 1, 3);
    EXPECT_EQ(Device.Step, 1);
    director.Request(1, 1, 4);
    EXPECT_EQ(Device.Step, 0);
    director.Request(2, 1, 9.5);
    EXPECT_EQ(Device.Step, 0) << "forgotten after five seconds";
    director.Reset();
    EXPECT_EQ(Device.Step, -1);
    EXPECT_EQ(director.EnergyInWindow(9.5), 0);
    // The last start was at 9.5, only 0.1 seconds before, so the same cue is still too early.
    EXPECT_EQ(director.Request(2, 1, 9.6), R::Restart) << "a reset doesn't forget the last start";
}

TEST_F(HapticDirectors, PlayInFixedSteps)
{
    // Scales are mapped to a few steps, with higher steps for weaker ones. A scale above 1 is
    // treated like full strength.
    const std::pair<float, std::int32_t> steps[] = {{1.2f, 0}, {0.6f, 1}, {0.3f, 3}, {0.15f, 5}};
    for (const auto& [scale, step] : steps)
    {
        HapticDirector director(Cues, {}, &Device);
        EXPECT_EQ(director.Request(1, scale, 0), R::Played);
        EXPECT_EQ(Device.Step, step) << scale;
    }
    HapticDirector director(Cues, {}, &Device);
    EXPECT_EQ(director.Request(1, 0, 0), R::Silent);
    // Set after the director was made, so the director has to ask the device at each request and
    // not just once.
    Device.Escalates = true;
    EXPECT_EQ(director.Request(1, 0.7f, 0), R::Played) << "what is silent doesn't count as started";
    EXPECT_EQ(director.Request(1, 0.7f, 0.01), R::Restart) << "repeating it makes it no stronger";
    EXPECT_EQ(director.Request(1, 1, 0.02), R::Escalated);
    EXPECT_EQ(Device.Step, 0);
    // A weaker request is refused and must leave the stronger step in place.
    EXPECT_EQ(director.Request(1, 0.5f, 0.03), R::Restart);
    EXPECT_EQ(Device.Step, 0);
}
}
}
