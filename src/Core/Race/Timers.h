#pragma once

#include <algorithm>

#include "Core/Track/Cycle.h"

namespace Tornik::Core
{
// One tick less, but not below 0. Answers whether that ended it.
constexpr bool CountDown(float& seconds)
{
    if (seconds <= 0)
        return false;
    seconds = std::max(0.0f, seconds - TickSeconds);
    return seconds == 0;
}
}
