#pragma once

#include <cstdint>

// The numbers in InputEvent, for whoever reads the devices or makes events by hand.

// Keys by their place on the board, named after what an American board prints there.
namespace Tornik::Keys
{
constexpr std::int32_t A = 4, B = 5, C = 6, D = 7, E = 8, F = 9, G = 10, H = 11, I = 12, J = 13, K = 14, L = 15, M = 16,
                       N = 17, O = 18, P = 19, Q = 20, R = 21, S = 22, T = 23, U = 24, V = 25, W = 26, X = 27, Y = 28,
                       Z = 29;
constexpr std::int32_t Enter = 40, Escape = 41, Backspace = 42, Tab = 43, Space = 44;
constexpr std::int32_t Home = 74, PageUp = 75, Delete = 76, End = 77, PageDown = 78;
constexpr std::int32_t Right = 79, Left = 80, Down = 81, Up = 82, KeypadEnter = 88;
}

// Buttons of a gamepad by their place, whatever is printed on them.
namespace Tornik::PadButtons
{
constexpr std::int32_t South = 0, East = 1, West = 2, North = 3, Select = 4, Guide = 5, Start = 6;
constexpr std::int32_t LeftStick = 7, RightStick = 8, LeftShoulder = 9, RightShoulder = 10;
constexpr std::int32_t Up = 11, Down = 12, Left = 13, Right = 14;
constexpr std::int32_t Count = 21; // with those that only some pads have
}

namespace Tornik::PadAxes
{
constexpr std::int32_t LeftX = 0, LeftY = 1, RightX = 2, RightY = 3, LeftTrigger = 4, RightTrigger = 5, Count = 6;
}

namespace Tornik
{
// Whose layout a pad follows.
enum class PadFamily : std::uint8_t
{
    Generic,
    PlayStation,
    Xbox
};
}
