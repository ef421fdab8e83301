#include "Engine/Clock.h"

#include <algorithm>
#include <chrono>

#include "Engine/MainLoop.h"

namespace Tornik
{
namespace
{
using SteadyClock = std::chrono::steady_clock;

// After a long stall the game goes on from where it was instead of racing through the time it missed.
constexpr double LongestGameDelta = 0.25;

struct State
{
    FrameTime Frame;
    SteadyClock::time_point Start = SteadyClock::now();
    bool Exact = false;
    float TimeScale = 1;
    double FixedTime = 0;
};
State s_state;

double Elapsed()
{
    return std::chrono::duration<double>(SteadyClock::now() - s_state.Start).count();
}
}

const FrameTime& Clock::Frame()
{
    return s_state.Frame;
}
double Clock::RealNow()
{
    return s_state.Exact ? s_state.Frame.Real : Elapsed();
}
bool Clock::IsExact()
{
    return s_state.Exact;
}
float Clock::TimeScale()
{
    return s_state.TimeScale;
}
void Clock::SetTimeScale(float scale)
{
    s_state.TimeScale = std::max(scale, 0.0f);
}
double Clock::FixedTime()
{
    return s_state.FixedTime;
}

float Clock::StepFraction()
{
    return Clamp01(static_cast<float>((s_state.Frame.Game - s_state.FixedTime) / static_cast<double>(FixedStep)));
}

void MainLoop::StartClocks(bool exactFrames)
{
    s_state = {};
    s_state.Exact = exactFrames;
}

void MainLoop::AdvanceClocks()
{
    FrameTime& frame = s_state.Frame;
    // Exact frames are counted, not summed: the thousandth is as exact as the first.
    const double now = s_state.Exact ? static_cast<double>(frame.Number + 1) / 60 : Elapsed();
    const double delta = now - frame.Real;
    ++frame.Number;
    frame.Real = now;
    frame.RealDelta = static_cast<float>(delta);
    const double gameDelta = std::min(delta, LongestGameDelta) * static_cast<double>(s_state.TimeScale);
    frame.Game += gameDelta;
    frame.GameDelta = static_cast<float>(gameDelta);
}

bool MainLoop::TakeFixedStep()
{
    // A thousandth of a step is forgiven, so that exact frames have exactly one step each.
    constexpr double step = 1.0 / 60;
    if (s_state.Frame.Game - s_state.FixedTime < step * 0.999)
        return false;
    s_state.FixedTime += step;
    return true;
}
}
