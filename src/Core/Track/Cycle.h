#pragma once

#include <cstdint>

#include "Base/Numbers.h"

// Everything on a course that comes and goes does so by the race's tick alone: a period and a phase, both in ticks. So
// a race that is rolled back has nothing of it to restore.
namespace Tornik::Core
{
inline constexpr float TickSeconds = 1.0f / 60;

// Where in its cycle a periodic thing is: 0 to period - 1, for ticks before the start too.
[[nodiscard]] constexpr std::int32_t CycleTick(std::int32_t tick, std::int32_t phase, std::int32_t period)
{
    return FloorRemainder(tick + phase, period);
}

// Whole ticks in so many seconds. Other rules round; the course truncates.
[[nodiscard]] constexpr std::int32_t WholeTicks(float seconds)
{
    return TruncateToInt(seconds / TickSeconds);
}
}
