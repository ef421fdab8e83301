/*
 * Turns positions into speeds and gathers two measures from them: sudden jumps between
 * neighbouring frames, and the spread within a sliding window. NaN stands for a value that isn't
 * known yet.
 */
#include "Trials/Race/JudderStats.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Tornik::UI
{
void JudderStats::Add(float x, float dt)
{
    constexpr float JumpRatio = 1.25f;
    constexpr float MinSpeed = 0.5f; // metres a second
    if (dt <= 0)
        return;
    const float before = std::exchange(_lastX, x);
    if (std::isnan(before))
        return;
    const float speed = (x - before) / dt;
    if (std::abs(speed) < MinSpeed)
    {
        Rest();
        return;
    }
    ++_frames;
    const float last = std::exchange(_lastSpeed, speed);
    if (!std::isnan(last))
    {
        ++_pairs;
        // From 10 to 13 m/s is 1.3 times and counts; so does 10 to 7, as 0.7 is below 0.8. A turn
        // back gives a negative ratio and counts too.
        _jumps += speed / last > JumpRatio || speed / last < 1 / JumpRatio;
    }
    _speeds[_next] = speed;
    _next = (_next + 1) % Window;
    _known += _known < Window;
    // Once full, the window yields a value in every frame, so neighbouring windows share seven
    // speeds.
    if (_known == Window)
    {
        ++_windows;
        _variation += Variation();
    }
}

double JudderStats::Variation() const
{
    double sum = 0;
    double squares = 0;
    for (const float speed : _speeds)
    {
        sum += static_cast<double>(speed);
        squares += static_cast<double>(speed) * static_cast<double>(speed);
    }
    const double mean = sum / Window;
    // Rounding can push the variance just below 0, where the root would be NaN.
    return std::sqrt(std::max(0.0, squares / Window - mean * mean)) / std::abs(mean);
}

void JudderStats::Rest()
{
    _lastSpeed = Unknown;
    _next = _known = 0;
}

void JudderStats::Break()
{
    _lastX = Unknown;
    Rest();
}
}
