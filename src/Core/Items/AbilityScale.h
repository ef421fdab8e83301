#pragma once

#include <algorithm>

#include "Core/Items/ItemTuning.h"

namespace Tornik::Core::AbilityScale
{
// How far before the finish skills stop working.
[[nodiscard]] inline float FinishLockMeters(float trackLength, const ItemTuning& tuning)
{
    return std::min(tuning.AbilityFinishLockMeters, tuning.AbilityFinishLockFraction * trackLength);
}
}
