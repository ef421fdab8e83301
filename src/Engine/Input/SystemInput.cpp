#include "Engine/Input/SystemInput.h"

#include <SDL2/SDL.h>
#include <algorithm>
#include <utility>

#include "Engine/Input/Codes.h"

namespace Tornik
{
namespace
{
using Kind = InputEvent::Kind;

static_assert(Keys::A == SDL_SCANCODE_A && Keys::Z == SDL_SCANCODE_Z && Keys::Enter == SDL_SCANCODE_RETURN &&
              Keys::Space == SDL_SCANCODE_SPACE && Keys::Home == SDL_SCANCODE_HOME &&
              Keys::PageDown == SDL_SCANCODE_PAGEDOWN && Keys::Right == SDL_SCANCODE_RIGHT &&
              Keys::Up == SDL_SCANCODE_UP && Keys::KeypadEnter == SDL_SCANCODE_KP_ENTER);
static_assert(int{PadButtons::South} == SDL_CONTROLLER_BUTTON_A && int{PadButtons::North} == SDL_CONTROLLER_BUTTON_Y &&
              int{PadButtons::RightShoulder} == SDL_CONTROLLER_BUTTON_RIGHTSHOULDER &&
              int{PadButtons::Right} == SDL_CONTROLLER_BUTTON_DPAD_RIGHT &&
              int{PadButtons::Count} == SDL_CONTROLLER_BUTTON_MAX && int{PadAxes::Count} == SDL_CONTROLLER_AXIS_MAX);

// SDL counts mouse buttons left, middle, right.
std::int32_t ButtonOf(Uint8 button)
{
    return button == SDL_BUTTON_RIGHT ? 1 : button == SDL_BUTTON_MIDDLE ? 2 : button - 1;
}

Vec2 PixelsOf(const SystemInput::Screen& screen, Sint32 x, Sint32 y)
{
    return Vec2{static_cast<float>(x), static_cast<float>(y)} * screen.PixelsPerPoint;
}

InputEvent KeyEvent(const SDL_KeyboardEvent& key)
{
    InputEvent event{.What = key.type == SDL_KEYDOWN ? Kind::KeyDown : Kind::KeyUp};
    const SDL_Scancode code = key.keysym.scancode;
    event.Key = code == SDL_SCANCODE_AC_BACK ? Keys::Escape : code; // which is a phone's way back
    event.KeyCode = key.keysym.sym;
    event.Modifiers = key.keysym.mod;
    event.Repeat = key.repeat != 0;
    return event;
}

InputEvent WheelEvent(const SDL_MouseWheelEvent& wheel, const SystemInput::Screen& screen)
{
    const float direction = wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -1.0f : 1.0f;
    InputEvent event{.What = Kind::Wheel, .Position = PixelsOf(screen, wheel.mouseX, wheel.mouseY)};
    event.Scroll = Vec2{wheel.preciseX, wheel.preciseY} * direction;
    return event;
}

InputEvent AxisEvent(const SDL_ControllerAxisEvent& axis)
{
    const bool isUpright = axis.axis == SDL_CONTROLLER_AXIS_LEFTY || axis.axis == SDL_CONTROLLER_AXIS_RIGHTY;
    const float value = std::max(static_cast<float>(axis.value) / 32767, -1.0f);
    return {.What = Kind::PadAxis, .Pad = axis.which, .Code = axis.axis, .Value = isUpright ? -value : value};
}
}

SystemInput::SystemInput()
{
    SDL_SetHint(SDL_HINT_GAMECONTROLLER_USE_BUTTON_LABELS, "0"); // buttons go by their place
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");         // else it leaves the game
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);                  // without it the game goes on without pads
}

SystemInput::~SystemInput()
{
    for (int i = 0; i < SDL_NumJoysticks(); ++i)
        if (SDL_GameController* pad = SDL_GameControllerFromInstanceID(SDL_JoystickGetDeviceInstanceID(i)))
            SDL_GameControllerClose(pad);
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

void SystemInput::Translate(const SDL_Event& event, const Screen& screen, std::vector<InputEvent>& into)
{
    switch (event.type)
    {
    case SDL_MOUSEMOTION:
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        TranslateMouse(event, screen, into);
        break;
    case SDL_MOUSEWHEEL:
        into.push_back(WheelEvent(event.wheel, screen));
        break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        TranslateFinger(event, screen, into);
        break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        into.push_back(KeyEvent(event.key));
        break;
    case SDL_TEXTINPUT:
        into.push_back({.What = Kind::TextTyped, .Text = event.text.text});
        break;
    case SDL_TEXTEDITING:
        into.push_back({.What = Kind::TextEditing, .Text = event.edit.text});
        break;
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
            CancelPointers(into);
        break;
    default:
        TranslatePad(event, into);
        break;
    }
}

// While a finger holds the mouse's number, the mouse neither moves it nor presses. Other buttons than the main one take
// no number.
void SystemInput::TranslateMouse(const SDL_Event& event, const Screen& screen, std::vector<InputEvent>& into)
{
    constexpr Finger mouse{-1, -1};
    if (event.motion.which == SDL_TOUCH_MOUSEID) // the same place in all three: a finger comes as itself
        return;
    auto& holder = _pointers[0];
    if (event.type == SDL_MOUSEMOTION)
    {
        if (holder.value_or(mouse) != mouse)
            return;
        into.push_back({.What = Kind::PointerMove, .Position = PixelsOf(screen, event.motion.x, event.motion.y)});
        return;
    }
    const bool isDown = event.type == SDL_MOUSEBUTTONDOWN;
    const std::int32_t button = ButtonOf(event.button.button);
    if (button == 0)
    {
        if (isDown ? holder.has_value() : holder != mouse)
            return;
        holder = isDown ? std::optional(mouse) : std::nullopt;
    }
    into.push_back({.What = isDown ? Kind::PointerDown : Kind::PointerUp,
                    .Button = button,
                    .Position = PixelsOf(screen, event.button.x, event.button.y)});
}

void SystemInput::TranslateFinger(const SDL_Event& event, const Screen& screen, std::vector<InputEvent>& into)
{
    const SDL_TouchFingerEvent& touch = event.tfinger;
    const Finger finger{touch.touchId, touch.fingerId};
    auto place = std::find(_pointers.begin(), _pointers.end(), finger);
    if (event.type == SDL_FINGERDOWN && place == _pointers.end())
    {
        place = std::find(_pointers.begin(), _pointers.end(), std::nullopt);
        if (place != _pointers.end())
            *place = finger;
    }
    if (place == _pointers.end())
        return;

    const Kind what = event.type == SDL_FINGERDOWN ? Kind::PointerDown
                      : event.type == SDL_FINGERUP ? Kind::PointerUp
                                                   : Kind::PointerMove;
    into.push_back(
        {.What = what,
         .Pointer = static_cast<std::int32_t>(place - _pointers.begin()),
         .IsTouch = true,
         .Position = {touch.x * static_cast<float>(screen.Width), touch.y * static_cast<float>(screen.Height)}});
    if (what == Kind::PointerUp)
        place->reset();
}

void SystemInput::TranslatePad(const SDL_Event& event, std::vector<InputEvent>& into)
{
    switch (event.type)
    {
    case SDL_CONTROLLERDEVICEADDED:
        if (SDL_GameControllerFromInstanceID(SDL_JoystickGetDeviceInstanceID(event.cdevice.which)))
            break;
        if (SDL_GameController* pad = SDL_GameControllerOpen(event.cdevice.which))
        {
            const char* name = SDL_GameControllerName(pad);
            into.push_back({.What = Kind::PadConnected,
                            .Pad = SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(pad)),
                            .Code = SDL_GameControllerGetType(pad),
                            .Text = name ? name : ""});
        }
        break;
    case SDL_CONTROLLERDEVICEREMOVED:
        if (SDL_GameController* pad = SDL_GameControllerFromInstanceID(event.cdevice.which))
            SDL_GameControllerClose(pad);
        into.push_back({.What = Kind::PadRemoved, .Pad = event.cdevice.which});
        break;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
        into.push_back({.What = Kind::PadButton,
                        .Pad = event.cbutton.which,
                        .Code = event.cbutton.button,
                        .Value = event.type == SDL_CONTROLLERBUTTONDOWN ? 1.0f : 0.0f});
        break;
    case SDL_CONTROLLERAXISMOTION:
        into.push_back(AxisEvent(event.caxis));
        break;
    default:
        break;
    }
}

// Whoever leaves the window with a finger or a button down may let go where nobody tells us.
void SystemInput::CancelPointers(std::vector<InputEvent>& into)
{
    for (std::size_t i = 0; i < _pointers.size(); ++i)
        if (const auto holder = std::exchange(_pointers[i], std::nullopt))
            into.push_back(
                {.What = Kind::PointerCancel, .Pointer = static_cast<std::int32_t>(i), .IsTouch = holder->Device >= 0});
}
}
