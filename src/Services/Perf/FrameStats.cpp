#include "Services/Perf/FrameStats.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "Base/Numbers.h"

namespace Tornik::Services::Perf
{
void FrameStats::Add(float ms)
{
    if (!(ms >= 0))
        return;
    ms = std::min(ms, LongestMs);
    ++_steps[std::min(static_cast<std::size_t>(ms / StepMs), Steps - 1)];
    ++_count;
    _sumMs += static_cast<double>(ms);
    _mostMs = std::max(_mostMs, ms);
}

float FrameStats::Percentile(float share) const
{
    // In single precision: 0.99 of 100 frames is the 99th, and not a little more.
    const auto wanted = std::max(CeilToInt(std::clamp(share, 0.0f, 1.0f) * static_cast<float>(_count)), 1);
    std::int32_t sum = 0;
    for (std::size_t i = 0; i + 1 < Steps; ++i)
        if ((sum += _steps[i]) >= wanted)
            return static_cast<float>(i + 1) * StepMs;
    return _mostMs;
}

float FrameStats::ShareFrom(float ms) const
{
    const auto first = static_cast<std::ptrdiff_t>(std::max(ms / StepMs, 0.0f));
    if (_count == 0 || first >= static_cast<std::ptrdiff_t>(Steps))
        return 0;
    return static_cast<float>(std::accumulate(_steps.begin() + first, _steps.end(), 0)) / static_cast<float>(_count);
}
}
