#pragma once

#include <cstdint>

namespace Tornik::Core
{
// All that a runner is told to do in one tick. Packed it's one byte, the unit of recordings and of the network.
struct RunnerInputFrame
{
    bool JumpPressed = false; // since the last tick, as the other presses
    bool JumpHeld = false;
    bool SlamPressed = false;
    bool SlidePressed = false;
    bool ItemPressed = false;
    bool AbilityPressed = false;
    bool DuckHeld = false;

    static const RunnerInputFrame None;

    // What either of the two says: presses between two ticks belong to the next one.
    [[nodiscard]] constexpr RunnerInputFrame Or(const RunnerInputFrame& other) const
    {
        return Unpack(static_cast<std::uint8_t>(Pack() | other.Pack()));
    }

    [[nodiscard]] constexpr std::uint8_t Pack() const
    {
        return static_cast<std::uint8_t>(JumpPressed | JumpHeld << 1 | SlamPressed << 2 | SlidePressed << 3 |
                                         ItemPressed << 4 | AbilityPressed << 5 | DuckHeld << 7);
    }
    [[nodiscard]] static constexpr RunnerInputFrame Unpack(std::uint8_t packed)
    {
        const auto bit = [packed](int index) { return (packed >> index & 1) != 0; };
        return {bit(0), bit(1), bit(2), bit(3), bit(4), bit(5), bit(7)};
    }

    bool operator==(const RunnerInputFrame&) const = default;
};
inline constexpr RunnerInputFrame RunnerInputFrame::None = {};
}
