#include "Engine/Input/InputDevices.h"

#include <SDL2/SDL.h>
#include <algorithm>

#include "Base/Errors.h"
#include "Engine/Application.h"

namespace Tornik
{
namespace
{
using Kind = InputEvent::Kind;

InputDevices* s_current = nullptr;

struct PadLayout
{
    std::int32_t Type; // SDL_GameControllerType
    const char* Name;
    PadFamily Family;
};
constexpr PadLayout Layouts[] = {
    {SDL_CONTROLLER_TYPE_XBOX360, "Xbox360", PadFamily::Xbox},
    {SDL_CONTROLLER_TYPE_XBOXONE, "XboxOne", PadFamily::Xbox},
    {SDL_CONTROLLER_TYPE_PS3, "PS3", PadFamily::PlayStation},
    {SDL_CONTROLLER_TYPE_PS4, "PS4", PadFamily::PlayStation},
    {SDL_CONTROLLER_TYPE_PS5, "PS5", PadFamily::PlayStation},
    {SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_PRO, "SwitchPro", PadFamily::Generic},
    {SDL_CONTROLLER_TYPE_VIRTUAL, "Virtual", PadFamily::Generic},
};

Gamepad NewPad(const InputEvent& event)
{
    Gamepad pad{.Id = event.Pad, .Name = event.Text, .Layout = "Gamepad"};
    for (const PadLayout& layout : Layouts)
        if (layout.Type == event.Code)
        {
            pad.Layout = layout.Name;
            pad.Family = layout.Family;
        }
    return pad;
}
}

InputDevices::InputDevices()
{
    if (s_current)
        throw InvalidOperationError("the input devices are read already");
    s_current = this;
}

InputDevices::InputDevices(Application& application) : InputDevices()
{
    _application = &application;
    application.AddPart(*this);
}

InputDevices::~InputDevices()
{
    if (_application)
        _application->RemovePart(*this);
    s_current = nullptr;
}

InputDevices& InputDevices::Current()
{
    if (!s_current)
        throw InvalidOperationError("nobody reads the input devices");
    return *s_current;
}

bool InputDevices::IsTouching() const
{
    return std::any_of(_touches.begin(), _touches.end(), [](const Touch& touch) { return touch.IsDown; });
}

bool InputDevices::HasTouchscreen() const
{
    return _hasTouched || SDL_GetNumTouchDevices() > 0;
}

bool InputDevices::IsPrintedDown(char32_t key) const
{
    return _printed.Down.contains(static_cast<std::int32_t>(key));
}
bool InputDevices::PrintedWentDown(char32_t key) const
{
    return _printed.Pressed.contains(static_cast<std::int32_t>(key));
}

bool InputDevices::Rumble(std::int32_t pad, float slow, float fast, float seconds)
{
    SDL_GameController* device = SDL_GameControllerFromInstanceID(pad);
    const auto strength = [](float value) { return static_cast<Uint16>(Clamp01(value) * 65535); };
    return device &&
           SDL_GameControllerRumble(device, strength(slow), strength(fast), Saturate<Uint32>(seconds * 1000)) == 0;
}

void InputDevices::Input(std::span<const InputEvent> events, const FrameTime&)
{
    for (Touch& touch : _touches)
        touch.WentDown = touch.WentUp = false;
    _keys.Pressed.clear();
    _printed.Pressed.clear();
    _pressedButtons.clear();
    for (const auto& [pad, button] : std::exchange(_tappedButtons, {}))
        TakeButton(pad, button, false);
    for (const InputEvent& event : events)
        Take(event);
}

void InputDevices::Take(const InputEvent& event)
{
    switch (event.What)
    {
    case Kind::PointerDown:
    case Kind::PointerMove:
    case Kind::PointerUp:
    case Kind::PointerCancel:
        TakePointer(event);
        break;
    case Kind::KeyDown:
        _keys.Press(event.Key);
        _printed.Press(event.KeyCode);
        break;
    case Kind::KeyUp:
        _keys.Down.erase(event.Key);
        _printed.Down.erase(event.KeyCode);
        break;
    case Kind::PadConnected:
    case Kind::PadRemoved:
    case Kind::PadButton:
    case Kind::PadAxis:
        TakePad(event);
        break;
    default:
        break;
    }
}

void InputDevices::TakePointer(const InputEvent& event)
{
    if (event.Button != 0 || event.Pointer < 0 || event.Pointer >= SystemInput::MaxPointers)
        return;
    _hasTouched |= event.IsTouch;
    Touch& touch = _touches[static_cast<std::size_t>(event.Pointer)];
    if (event.What == Kind::PointerCancel)
    {
        touch.IsDown = false;
        return;
    }
    touch.Position = event.Position;
    if (event.What == Kind::PointerDown)
    {
        touch.Start = event.Position;
        touch.WentDown = touch.IsDown = true;
    }
    else if (event.What == Kind::PointerUp)
        touch.WentUp = std::exchange(touch.IsDown, false);
}

void InputDevices::TakePad(const InputEvent& event)
{
    if (event.What == Kind::PadConnected)
        _pads.push_back(NewPad(event));
    else if (event.What == Kind::PadRemoved)
        std::erase_if(_pads, [&](const Gamepad& pad) { return pad.Id == event.Pad; });
    else if (event.What == Kind::PadButton)
        TakeButton(event.Pad, event.Code, event.Value != 0);
    else if (Gamepad* const pad = FindPad(event.Pad); pad && static_cast<std::size_t>(event.Code) < pad->Axes.size())
        pad->Axes[static_cast<std::size_t>(event.Code)] = event.Value;
}

// A button that was only tapped stays down until the next frame.
void InputDevices::TakeButton(std::int32_t id, std::int32_t button, bool isDown)
{
    Gamepad* const pad = FindPad(id);
    if (!pad || static_cast<std::size_t>(button) >= pad->Buttons.size())
        return;
    const PadButton place{id, button};
    if (isDown)
    {
        _pressedButtons.insert(place);
        _tappedButtons.erase(place);
    }
    else if (_pressedButtons.contains(place))
    {
        _tappedButtons.insert(place);
        return;
    }
    pad->Buttons[static_cast<std::size_t>(button)] = isDown;
}

Gamepad* InputDevices::FindPad(std::int32_t id)
{
    const auto pad = std::ranges::find(_pads, id, &Gamepad::Id);
    return pad == _pads.end() ? nullptr : &*pad;
}
}
