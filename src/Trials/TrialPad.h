#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>

#include "Engine/Application.h"

namespace Tornik::UI
{
// A gamepad that nobody holds: the game can't tell it from one that is there. With its end the player has a finger
// again.
class TrialPad
{
public:
    explicit TrialPad(std::string name = "Trial", std::int32_t type = 0) // SDL_GameControllerType
    {
        Queue({.What = Kind::PadConnected, .Pad = _id, .Code = type, .Text = std::move(name)});
    }
    ~TrialPad()
    {
        for (const Kind next : {Kind::PadRemoved, Kind::PointerDown, Kind::PointerUp}) // in a corner
            Queue({.What = next, .Pad = _id});
    }
    TrialPad(const TrialPad&) = delete;
    TrialPad& operator=(const TrialPad&) = delete;

    void Hold(std::int32_t button, bool isDown) const
    {
        Queue({.What = Kind::PadButton, .Pad = _id, .Code = button, .Value = isDown ? 1.0f : 0.0f});
    }
    void Press(std::int32_t button) const // and lets go
    {
        Hold(button, true);
        Hold(button, false);
    }

private:
    using Kind = InputEvent::Kind;
    static inline std::int32_t s_nextId = 1 << 20; // far from those that the system gives

    static void Queue(const InputEvent& event)
    {
        if (Application::IsRunning())
            Application::Current().Queue(event);
    }

    const std::int32_t _id = s_nextId++;
};

// One that a preview connects. It goes with whatever else a trial makes up (KeptGame).
inline std::optional<TrialPad> SamplePad;
}
