#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "Engine/Input/Codes.h"

// What a gamepad says, without the gamepad: pure rules that a test can feed.
namespace Tornik::Services
{
enum class PadAction : std::uint8_t
{
    Jump,
    Duck,
    Item,
    Skill,
    Pause,
    Submit,
    Back,
    Count
};
enum class NavDir : std::uint8_t
{
    None,
    Up,
    Down,
    Left,
    Right
};

// One pad in one frame.
struct PadSnapshot
{
    bool South = false;
    bool East = false;
    bool West = false;
    bool North = false;
    bool DpadDown = false;
    bool StickDown = false;
    bool DpadUp = false;
    bool DpadLeft = false;
    bool DpadRight = false;
    float StickX = 0;         // -1..1
    float StickY = 0;         // up is positive
    bool LeftTrigger = false; // or the shoulder button over it
    bool RightTrigger = false;
    bool Start = false;
};

// What the player wants in one frame.
struct PadLatches
{
    bool JumpPressed = false;
    bool JumpHeld = false;
    bool DuckPressed = false;
    bool ItemPressed = false;
    bool SkillPressed = false;
    bool PausePressed = false;
    bool SubmitPressed = false;
    bool BackPressed = false;
    bool TabPrevPressed = false;
    bool TabNextPressed = false;
    NavDir Nav = NavDir::None; // held

    [[nodiscard]] bool Any() const
    {
        return JumpPressed || JumpHeld || DuckPressed || ItemPressed || SkillPressed || PausePressed || SubmitPressed ||
               BackPressed || Nav != NavDir::None;
    }
};

namespace PadMap
{
[[nodiscard]] PadLatches Edge(const PadSnapshot& now, const PadSnapshot& before); // without Nav
// A direction once taken is kept until the stick is well back.
[[nodiscard]] NavDir NavHeld(const PadSnapshot& now, NavDir previous);
[[nodiscard]] float Along(const PadSnapshot& pad, NavDir direction);
}

// Of all pads, the one that was pressed last speaks for the player, until a finger or the mouse does. What was held
// when a pad came isn't a press.
class PadUse
{
public:
    static constexpr int Slots = 8;

    void BeginFrame();
    bool Observe(std::int32_t id, const PadSnapshot& now); // whether the player used this pad
    void EndFrame(bool touching);

    [[nodiscard]] PadLatches Latches() const { return _active ? _latches : PadLatches{}; }
    [[nodiscard]] std::int32_t UsedId() const { return _usedId; } // -1 = none
    [[nodiscard]] bool Active() const { return _active; }
    [[nodiscard]] bool WasUsed(std::int32_t id) const;
    [[nodiscard]] int SlotOf(std::int32_t id) const; // -1 without one

private:
    struct Slot
    {
        std::int32_t Id = -1; // free
        PadSnapshot Previous;
        NavDir Nav = NavDir::None;
        bool Seen = false;
        bool Used = false;
    };
    std::array<Slot, Slots> _slots;
    PadLatches _latches;
    std::int32_t _usedId = -1;
    bool _active = false;
};

// What is printed on the buttons, and what the keys are called.
namespace PadGlyphs
{
[[nodiscard]] std::string_view Button(PadFamily family, int index); // south, east, west, north, triggers, start
[[nodiscard]] std::string_view FamilyName(PadFamily family);
[[nodiscard]] std::string Pad(PadFamily family, PadAction action);
[[nodiscard]] std::string_view Keyboard(PadAction action);
[[nodiscard]] std::string_view Name(PadAction action); // in Turkish
}
}
