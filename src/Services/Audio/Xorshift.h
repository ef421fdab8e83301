#pragma once

#include <cstdint>

namespace Tornik::Services::Audio
{
// Chance for sounds: cheap, and nobody else's draws depend on it.
struct Xorshift
{
    std::uint32_t State; // not 0

    std::uint32_t Next()
    {
        State ^= State << 13;
        State ^= State >> 17;
        State ^= State << 5;
        return State;
    }
};
}
