#pragma once

#include <cstdint>

namespace Tornik::Core
{
// What the authors of a course chose for an item box, as stored with its segment.
struct BoxTags
{
    static constexpr std::uint8_t Auto = 0; // decided by where the box stands
    static constexpr std::uint8_t Mixed = 1;
    static constexpr std::uint8_t Attack = 2;
    static constexpr std::uint8_t Defense = 3;
    static constexpr std::uint8_t Fork = 4; // two boxes: defense on the ground, attack in the air
    static constexpr std::uint8_t ForkReversed = 5;

    [[nodiscard]] static constexpr bool IsFork(std::uint8_t tag) { return tag == Fork || tag == ForkReversed; }
};
}
