#include "Services/Input/GamepadReader.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Base/Text.h"
#include "Engine/Clock.h"
#include "Services/Perf/PerfTelemetry.h"
#include "Services/PlayerSettings.h"

namespace Tornik::Services::GamepadReader
{
namespace
{
constexpr float StickThreshold = 0.5f;
constexpr float TriggerThreshold = 0.5f;

struct State
{
    PadUse Use;
    std::int64_t Frame = -1;
    std::int32_t UsedBefore = -1;
    Event<> Changed;
};

State& Reader()
{
    static State state;
    return state;
}

PadSnapshot Snapshot(const Gamepad& pad)
{
    const float y = pad.Axis(PadAxes::LeftY);
    const bool isStickDown = y < -StickThreshold;
    const auto trigger = [&pad](std::int32_t axis, std::int32_t shoulder)
    { return pad.Axis(axis) > TriggerThreshold || pad.IsDown(shoulder); };
    return {.South = pad.IsDown(PadButtons::South),
            .East = pad.IsDown(PadButtons::East),
            .West = pad.IsDown(PadButtons::West),
            .North = pad.IsDown(PadButtons::North),
            .DpadDown = pad.IsDown(PadButtons::Down),
            .StickDown = isStickDown,
            .DpadUp = pad.IsDown(PadButtons::Up),
            .DpadLeft = pad.IsDown(PadButtons::Left),
            .DpadRight = pad.IsDown(PadButtons::Right),
            .StickX = pad.Axis(PadAxes::LeftX),
            .StickY = y,
            .LeftTrigger = trigger(PadAxes::LeftTrigger, PadButtons::LeftShoulder),
            .RightTrigger = trigger(PadAxes::RightTrigger, PadButtons::RightShoulder),
            .Start = pad.IsDown(PadButtons::Start)};
}

const PadUse& Tick()
{
    State& reader = Reader();
    if (reader.Frame < 0)
        Perf::PerfTelemetry::PadReport = Describe;
    if (std::exchange(reader.Frame, Clock::Frame().Number) == Clock::Frame().Number)
        return reader.Use;
    const InputDevices& devices = InputDevices::Current();
    const bool enabled = Services::ControlSettings::PadEnabled();
    reader.Use.BeginFrame();
    if (enabled)
    {
        for (const Gamepad& pad : devices.Gamepads())
            reader.Use.Observe(pad.Id, Snapshot(pad));
    }
    reader.Use.EndFrame(!enabled || devices.IsTouching());
    if (std::exchange(reader.UsedBefore, reader.Use.UsedId()) != reader.Use.UsedId())
        reader.Changed();
    return reader.Use;
}

bool KeyWentDown(std::int32_t key)
{
    const InputDevices* const keys = Keys();
    return keys && keys->WentDown(key);
}
}

bool Connected()
{
    return Tick().UsedId() >= 0;
}

bool Active()
{
    return Tick().Active();
}

PadLatches Latches()
{
    return Tick().Latches();
}

Event<>& Changed()
{
    return Reader().Changed;
}

const Gamepad* Used()
{
    const std::int32_t id = Tick().UsedId();
    const auto pads = InputDevices::Current().Gamepads();
    const auto found = std::find_if(pads.begin(), pads.end(), [id](const Gamepad& pad) { return pad.Id == id; });
    return found == pads.end() ? nullptr : &*found;
}

std::string CurrentName()
{
    const Gamepad* const pad = Used();
    return pad ? pad->Name : std::string();
}

PadFamily Family()
{
    const Gamepad* const pad = Used();
    if (pad && pad->Family == PadFamily::Generic && Text::ContainsIgnoreCase(pad->Name, "xbox"))
        return PadFamily::Xbox;
    return pad ? pad->Family : PadFamily::Generic;
}

bool KeyboardPresent()
{
    return true; // this is a desktop
}

const InputDevices* Keys()
{
    return Services::ControlSettings::KeyboardEnabled() ? &InputDevices::Current() : nullptr;
}

bool KeysInHand()
{
    return !Active() && Keys() && !InputDevices::Current().HasTouchscreen();
}

bool PresentWhileOff()
{
    return !Services::ControlSettings::PadEnabled() && !InputDevices::Current().Gamepads().empty();
}

bool KeyTabPrev()
{
    return KeyWentDown(Tornik::Keys::Q);
}

bool KeyTabNext()
{
    return KeyWentDown(Tornik::Keys::E);
}

bool KeySubmit()
{
    return KeyWentDown(Tornik::Keys::Enter) || KeyWentDown(Tornik::Keys::KeypadEnter);
}

bool KeyBack()
{
    return KeyWentDown(Tornik::Keys::Escape);
}

NavDir KeyNavHeld()
{
    constexpr std::pair<std::int32_t, NavDir> Arrows[] = {{Tornik::Keys::Up, NavDir::Up},
                                                          {Tornik::Keys::Down, NavDir::Down},
                                                          {Tornik::Keys::Left, NavDir::Left},
                                                          {Tornik::Keys::Right, NavDir::Right}};
    const InputDevices* const keys = Keys();
    for (const auto& [key, direction] : Arrows)
    {
        if (keys && (keys->IsDown(key) || keys->WentDown(key))) // both between two frames is a press, too
            return direction;
    }
    return NavDir::None;
}

std::string Describe()
{
    std::string text;
    for (const Gamepad& pad : InputDevices::Current().Gamepads())
        text +=
            (text.empty() ? "" : ";") + pad.Name + "|" + pad.Layout + "|" + (Reader().Use.WasUsed(pad.Id) ? "1" : "0");
    return text;
}
}
