#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "Engine/Math/Vectors.h"

namespace Tornik::Ui
{
class Element;

enum class EventKind : std::uint8_t
{
    // These go to the element under the pointer, or to the one that captured it.
    PointerDown,
    PointerMove,
    PointerUp,
    PointerCancel, // the system took the finger away: no PointerUp follows
    Wheel,
    Click, // down and up on the same element, and nobody else captured the pointer in between

    // These reach the focused element.
    KeyDown,
    KeyUp,
    // The element's own affairs: they reach the handlers of that element alone.
    PointerEnter, // the pointer is over the element or what it holds
    PointerLeave, // also when somebody else captured it
    CaptureLost,
    Focused,
    Blurred,
    Changed,         // a slider's or text field's value, the offset of a scroll view
    Submitted,       // a text field's Enter
    GeometryChanged, // after a layout, when place or size in the parent are other than before
    StyleResolved,   // a style sheet or an element above gave it other values: read custom properties here
    Attached,        // it is part of a panel now
    Detached,        // it has just left its panel
};

// Handlers for Trickle run from the root down to the target, those for Bubble from the target back up.
enum class Phase : std::uint8_t
{
    Bubble,
    Trickle
};

struct UiEvent
{
    EventKind Kind = EventKind::Click;
    Element* Target = nullptr;
    Element* Current = nullptr; // whose handler is running

    std::int32_t Pointer = 0; // the mouse or the first finger is 0
    bool IsTouch = false;
    std::int32_t Button = 0; // of the mouse: 0 left, 1 right, 2 middle
    Vec2 Position{};         // panel units
    Vec2 Delta{};            // since this pointer's last event
    Vec2 Scroll{};           // Wheel: lines, y up
    std::int32_t Key = 0;    // SDL_Scancode
    std::int32_t KeyCode = 0;
    std::int32_t Modifiers = 0;
    bool Repeat = false;

    // The other handlers of this element still run, those of further elements don't.
    void Stop() { Stopped = true; }
    // No further handler runs.
    void StopNow() { Stopped = StoppedNow = true; }
    [[nodiscard]] Vec2 LocalPosition() const; // from the top left of Current

    bool Stopped = false;
    bool StoppedNow = false;
};

using EventHandler = std::function<void(UiEvent&)>;
}
