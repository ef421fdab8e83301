/*
 * Lets a test step a single RunnerSim without a race around it, on a course made from a list of
 * segments or on a TrackQuery the test goes on using itself. Run and RunUntil both count Tick on,
 * so successive calls continue the same run.
 */
#pragma once

#include <memory>
#include <utility>
#include <vector>

#include <gtest/gtest.h>

#include "Core/Race/RunnerSim.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Core
{
using Segment = SegmentSpec;

inline std::shared_ptr<const TrackProfile> CourseOf(std::vector<Segment> segments)
{
    return std::make_shared<const TrackProfile>(TrackProfile::Build(segments));
}

// One runner by itself.
struct Runner : RunnerSim
{
    explicit Runner(std::vector<Segment> segments) : RunnerSim(MovementParams{}, CourseOf(std::move(segments))) {}
    explicit Runner(std::shared_ptr<TrackQuery> track) : RunnerSim(MovementParams{}, std::move(track)) {}

    // The input is given anew at each tick, so a single press takes a Run(1, Jump).
    void Run(int ticks, const RunnerInputFrame& input = {})
    {
        for (int i = 0; i < ticks; ++i)
            Step(input, Tick++);
    }
    template <typename Condition>
    void RunUntil(const Condition& condition)
    {
        // The condition is tested before each step, so it may take no tick at all. After 6000
        // ticks, 100 seconds, it gives up.
        for (int i = 0; i < 6000 && !condition(); ++i)
            Run(1);
        // A failure leaves only this function; the test that called it goes on.
        ASSERT_TRUE(condition());
    }

    std::int32_t Tick = 0;
};

constexpr RunnerInputFrame Jump = {.JumpPressed = true};
constexpr RunnerInputFrame Slide = {.SlidePressed = true};
constexpr RunnerInputFrame Slam = {.SlamPressed = true};
}
