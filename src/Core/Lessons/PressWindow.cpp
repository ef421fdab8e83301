#include "Core/Lessons/PressWindow.h"

#include <algorithm>
#include <map>
#include <memory>
#include <tuple>
#include <vector>

#include "Core/Race/RunnerSim.h"
#include "Core/Track/TrackProfile.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Core::Lessons
{
namespace
{
constexpr float RunUp = 40;          // metres
constexpr std::int32_t TapTicks = 4; // that a quick finger is down
constexpr MovementParams Usual;

SegmentSpec SegmentOf(const ObstacleSpan& obstacle)
{
    constexpr float Length = 16; // metres
    switch (obstacle.Kind)
    {
    case ObstacleKind::Wall:
        return SegmentSpec::Wall(Length, obstacle.Top);
    case ObstacleKind::Tunnel:
        return SegmentSpec::Tunnel(Length, obstacle.Top);
    default:
        return SegmentSpec::LowObstacle(Length, 1);
    }
}

// Of a runner who presses so many ticks before the obstacle.
bool Clears(const std::shared_ptr<const TrackProfile>& track, PressWindow::Press press, std::int32_t ticks)
{
    const ObstacleSpan& obstacle = track->Obstacles().front();
    RunnerSim runner(Usual, track);
    RunnerState& s = runner.State();
    s.Speed = Usual.BaseSpeed;
    s.X = obstacle.Start - s.Speed * static_cast<float>(ticks) * TickSeconds;
    const bool isDuck = press == PressWindow::Press::Duck;
    for (std::int32_t tick = 0; s.X <= obstacle.End && s.ObstacleHits == 0; ++tick)
        runner.Step({.JumpPressed = !isDuck && tick == 0,
                     .JumpHeld = press == PressWindow::Press::Hold || (!isDuck && tick < TapTicks),
                     .SlidePressed = isDuck && tick == 0},
                    tick);
    return s.ObstacleHits == 0;
}

PressWindow Measure(const ObstacleSpan& obstacle, PressWindow::Press press)
{
    constexpr std::int32_t Most = 60; // ticks
    const std::vector<SegmentSpec> course = {SegmentSpec::Flat(RunUp), SegmentOf(obstacle), SegmentSpec::Flat(RunUp)};
    const auto track = std::make_shared<const TrackProfile>(TrackProfile::Build(course));
    std::int32_t first = Most;
    while (first > 0 && !Clears(track, press, first))
        --first;
    std::int32_t last = first;
    while (last > 0 && Clears(track, press, last - 1))
        --last;
    return {static_cast<float>(first) * TickSeconds, static_cast<float>(last) * TickSeconds};
}
}

PressWindow PressWindow::Of(const ObstacleSpan& obstacle, Press press)
{
    // There are few kinds of obstacles, and many questions.
    static thread_local std::map<std::tuple<ObstacleKind, float, Press>, PressWindow> known;
    const auto [found, isNew] = known.try_emplace({obstacle.Kind, obstacle.Top, press});
    if (isNew)
        found->second = Measure(obstacle, press);
    return found->second;
}

bool PressWindow::NeedsHold(const ObstacleSpan& wall)
{
    constexpr float Enough = 0.3f; // seconds
    const PressWindow window = Of(wall, Press::Tap);
    return window.First - window.Last < Enough;
}

float PressWindow::MetersBefore(float seconds)
{
    return seconds * Usual.BaseSpeed;
}
}
