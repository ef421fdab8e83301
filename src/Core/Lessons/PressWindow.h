#pragma once

#include <cstdint>

#include "Core/Track/ObstacleSpan.h"

namespace Tornik::Core::Lessons
{
// When a press clears an obstacle: seconds before its start, at the cruise speed. Measured by sending runners at one,
// so it stays true whatever becomes of jumps and slides.
struct PressWindow
{
    float First = 0; // sooner is too early
    float Last = 0;  // later is too late

    enum class Press : std::uint8_t
    {
        Tap,  // of the jump
        Hold, // the same, as long as it lifts
        Duck
    };
    [[nodiscard]] static PressWindow Of(const ObstacleSpan& obstacle, Press press);
    // Whether one has to hold the jump: with a tap there's hardly time for it.
    [[nodiscard]] static bool NeedsHold(const ObstacleSpan& wall);
    [[nodiscard]] static float MetersBefore(float seconds); // at the cruise speed

    static constexpr float VaultMeters = 1.1f; // before a bar, from where on a vault is well timed
};
}
