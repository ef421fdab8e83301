#pragma once

#include <cstdint>

namespace Tornik
{
// The step from one random number to the next that every generator of the game takes. The state is never 0, which would
// repeat for ever.
constexpr std::uint32_t NextXorshift(std::uint32_t& state)
{
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 5;
    return state;
}
}
