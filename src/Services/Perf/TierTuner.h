#pragma once

#include "Services/Perf/DeviceTier.h"

namespace Tornik::Services::Perf
{
// Lowers what the game has chosen for a device that turns out too slow for it.
namespace TierTuner
{
constexpr float SlowFrameMs = 20;
constexpr float MostSlow = 0.1f;     // of a race's frames; with more the race is slow
constexpr std::int32_t Patience = 2; // slow races in a row before a change
constexpr std::int32_t Fewest = 600; // frames; a shorter race says nothing

// A hot race is never held against the device.
[[nodiscard]] inline AutoTier AfterRace(AutoTier found, float slowShare, std::int32_t frames, std::int32_t hottestStep)
{
    if (frames < Fewest || hottestStep > 0)
        return found;
    const bool isSmooth = slowShare <= MostSlow;
    found.SlowStreak = isSmooth ? 0 : found.SlowStreak + 1;
    if (found.SlowStreak < Patience)
        return found;
    found.SlowStreak = 0;
    if (found.Tier == QualityTier::Saver)
        found.IsLowRate = true;
    else
        found.Tier = TierOf(static_cast<std::int32_t>(found.Tier) - 1);
    return found;
}
}
}
