#pragma once

#include <cstdint>

#include "Core/Meta/Save/MetaState.h"

namespace Tornik::Core::Meta
{
// Who comes back after a long time is reminded of what the game once taught.
namespace Reminders
{
constexpr std::int64_t AwaySeconds = 1'209'600; // 14 days
constexpr std::int32_t Lessons = 0b11111101;    // all but the jump from a crest and the skill for everyone

// Whether the reminders were switched on.
inline bool OnSessionStart(MetaState& state, std::int64_t nowUnix)
{
    const bool away = state.LastSessionUnix > 0 && nowUnix - state.LastSessionUnix >= AwaySeconds;
    if (away)
        state.RemindMask |= Lessons;
    state.LastSessionUnix = nowUnix;
    return away;
}

[[nodiscard]] inline bool Due(const MetaState& state, std::int32_t lesson)
{
    return (state.RemindMask >> lesson & 1) != 0;
}
inline void Done(MetaState& state, std::int32_t lesson)
{
    state.RemindMask &= ~(1 << lesson);
}
}
}
