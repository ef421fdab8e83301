#pragma once

#include <array>
#include <cstdint>
#include <set>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "Engine/FrameParts.h"
#include "Engine/Input/Codes.h"
#include "Engine/Input/SystemInput.h"

namespace Tornik
{
class Application;

// A finger on the screen, or the mouse with its main button. All three flags can be set in one frame.
struct Touch
{
    Vec2 Position; // pixels of the window, from its top left, y down
    Vec2 Start;    // where it went down; a quick one is elsewhere by the end of that frame
    bool WentDown = false;
    bool IsDown = false;
    bool WentUp = false; // a touch that the system took back just ends
};

struct Gamepad
{
    std::int32_t Id = 0; // never used again for another
    std::string Name;
    std::string Layout; // "PS5", "XboxOne"
    PadFamily Family = PadFamily::Generic;
    std::array<bool, PadButtons::Count> Buttons{};
    std::array<float, PadAxes::Count> Axes{}; // sticks -1..1 with y up, triggers 0..1

    [[nodiscard]] bool IsDown(std::int32_t button) const { return Buttons[static_cast<std::size_t>(button)]; }
    [[nodiscard]] float Axis(std::int32_t axis) const { return Axes[static_cast<std::size_t>(axis)]; }
};

// What the devices are doing in this frame, for game code that asks instead of listening. Whatever an event says is
// seen for one frame at least: a key that was pressed and let go between two frames went down all the same.
class InputDevices final : public IFramePart
{
public:
    InputDevices();                                  // reads nothing by itself: for tests
    explicit InputDevices(Application& application); // takes part in its frames
    ~InputDevices() override;

    [[nodiscard]] static InputDevices& Current(); // raises InvalidOperationError when there is none

    // One place for each finger: it stays the same for as long as the finger touches.
    [[nodiscard]] std::span<const Touch, SystemInput::MaxPointers> Touches() const { return _touches; }
    [[nodiscard]] bool IsTouching() const; // a finger or the mouse, wherever
    [[nodiscard]] bool HasTouchscreen() const;

    // By place on the board (Keys::Space), or by what is printed there: the lower-case character.
    [[nodiscard]] bool IsDown(std::int32_t key) const { return _keys.Down.contains(key); }
    [[nodiscard]] bool WentDown(std::int32_t key) const { return _keys.Pressed.contains(key); }
    [[nodiscard]] bool IsPrintedDown(char32_t key) const;
    [[nodiscard]] bool PrintedWentDown(char32_t key) const;

    [[nodiscard]] std::span<const Gamepad> Gamepads() const { return _pads; } // in the order in which they came
    // 0..1 for the slow and the fast motor. False when the pad is gone or has none.
    static bool Rumble(std::int32_t pad, float slow, float fast, float seconds);

    void Input(std::span<const InputEvent> events, const FrameTime& time) override;

private:
    using PadButton = std::pair<std::int32_t, std::int32_t>; // the pad's id and the button
    struct KeySet
    {
        std::set<std::int32_t> Down;
        std::set<std::int32_t> Pressed; // in this frame

        void Press(std::int32_t key)
        {
            if (Down.insert(key).second) // what a held key repeats is no new press
                Pressed.insert(key);
        }
    };

    void Take(const InputEvent& event);
    void TakePointer(const InputEvent& event);
    void TakePad(const InputEvent& event);
    void TakeButton(std::int32_t id, std::int32_t button, bool isDown);
    [[nodiscard]] Gamepad* FindPad(std::int32_t id); // null without it

    Application* _application = nullptr;
    std::array<Touch, SystemInput::MaxPointers> _touches{};
    bool _hasTouched = false;
    KeySet _keys;
    KeySet _printed;
    std::vector<Gamepad> _pads;
    std::set<PadButton> _pressedButtons; // in this frame
    std::set<PadButton> _tappedButtons;  // and let go in it, too
};
}
