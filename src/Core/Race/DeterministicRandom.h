#pragma once

#include <cstdint>

#include "Base/Xorshift.h"

namespace Tornik::Core
{
// The game's seeded chance: the same seed gives the same draws on every device. Each owner has its own, and its whole
// state is one word, so saving State rewinds it.
class DeterministicRandom
{
public:
    explicit constexpr DeterministicRandom(std::uint32_t seed) : State(Scramble(seed)) {}

    constexpr std::uint32_t NextUInt() { return NextXorshift(State); }
    // From 0 up to 1, without 1.
    constexpr float NextFloat() { return static_cast<float>(NextUInt() >> 8) * 0x1p-24f; }
    // From 0 up to maxExclusive, without it. Nothing is drawn where there is no choice to make: below 1 it's 0.
    constexpr std::int32_t NextInt(std::int32_t maxExclusive)
    {
        return maxExclusive < 1 ? 0 : static_cast<std::int32_t>(NextUInt() % static_cast<std::uint32_t>(maxExclusive));
    }

    bool operator==(const DeterministicRandom&) const = default;

    std::uint32_t State; // never 0, which would repeat for ever

private:
    // Neighbouring seeds must not start alike.
    [[nodiscard]] static constexpr std::uint32_t Scramble(std::uint32_t seed)
    {
        constexpr std::uint32_t Golden = 0x9E3779B9;
        std::uint32_t s = seed + Golden;
        s ^= s >> 16;
        s *= 0x85EBCA6B;
        s ^= s >> 13;
        s *= 0xC2B2AE35;
        s ^= s >> 16;
        return s == 0 ? Golden : s;
    }
};
}
