#pragma once

#include <cstdint>
#include <string>

#include "Engine/Math/Vectors.h"

namespace Tornik
{
// One thing that a person did, in the order it happened. The window makes them from what the system reports; tests and
// tours make them by hand, and nothing behind this line can tell the difference. Engine/Input/Codes.h names the
// numbers.
struct InputEvent
{
    enum class Kind : std::uint8_t
    {
        PointerDown,   // Pointer, Position
        PointerMove,   // Pointer, Position
        PointerUp,     // Pointer, Position
        PointerCancel, // Pointer
        Wheel,         // Position, Scroll
        KeyDown,       // Key, Position of the key on the board, Repeat
        KeyUp,
        TextTyped,    // Text: finished characters
        TextEditing,  // Text: what an input method is still composing
        PadConnected, // Pad, Code: SDL_GameControllerType, Text: its name
        PadRemoved,
        PadButton, // Pad, Code, Value 0 or 1
        PadAxis,   // Pad, Code, Value -1..1, sticks with y up; triggers 0..1
    };

    Kind What = Kind::PointerMove;
    std::int32_t Pointer = 0; // 0 is the mouse or the first finger; fingers keep their number, 0..9, while they touch
    bool IsTouch = false;
    std::int32_t Button = 0;    // of the mouse: 0 left, 1 right, 2 middle
    Vec2 Position{};            // pixels of the window, from its top left, y down
    Vec2 Scroll{};              // lines, y up
    std::int32_t Key = 0;       // by position on the board: SDL_Scancode
    std::int32_t KeyCode = 0;   // by what is printed on it: SDL_Keycode
    std::int32_t Modifiers = 0; // SDL_Keymod
    bool Repeat = false;
    std::int32_t Pad = 0;  // device id
    std::int32_t Code = 0; // SDL_GameControllerButton or SDL_GameControllerAxis
    float Value = 0;
    std::string Text{};
};
}
