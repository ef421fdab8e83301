#pragma once

#include <cstdint>

#include "Engine/Application.h"

namespace Tornik::UI
{
// A gamepad that isn't there: the game can't tell it from one that is.
class TrialPad
{
public:
    TrialPad() { Queue({.What = InputEvent::Kind::PadConnected, .Pad = Id, .Text = "Trial"}); }
    ~TrialPad() { Queue({.What = InputEvent::Kind::PadRemoved, .Pad = Id}); }
    TrialPad(const TrialPad&) = delete;
    TrialPad& operator=(const TrialPad&) = delete;

    void Press(std::int32_t button) const // and lets go
    {
        for (const float value : {1.0f, 0.0f})
            Queue({.What = InputEvent::Kind::PadButton, .Pad = Id, .Code = button, .Value = value});
    }

private:
    static constexpr std::int32_t Id = 90'000; // beyond all real ones

    static void Queue(const InputEvent& event)
    {
        if (Application::IsRunning())
            Application::Current().Queue(event);
    }
};
}
