/*
 * Makes up a gamepad by queueing the events that a real one would cause. Connect announces it and
 * uses it a little later; Remove takes it away and brings touch back. One flag keeps the two in
 * step.
 */
#include "Trials/Previews/SamplePad.h"

#include <SDL2/SDL_gamecontroller.h>
#include <utility>

#include "Engine/Application.h"
#include "Engine/Input/Codes.h"
#include "Engine/Ui/Element.h"

namespace Tornik::UI
{
namespace
{
using Kind = InputEvent::Kind;
constexpr std::int32_t Id = 1 << 21; // far from those that the system gives
constexpr std::int64_t UseMs = 50;
bool s_isThere = false;
}

void SamplePad::Connect(Ui::Element& root)
{
    // A second Connect queues nothing until Remove has cleared the flag.
    if (std::exchange(s_isThere, true))
        return;
    Application::Current().Queue({.What = Kind::PadConnected,
                                  .Pad = Id,
                                  .Code = SDL_CONTROLLER_TYPE_PS5,
                                  .Text = "DualSense Wireless Controller"});
    root.After(UseMs,
               []
               {
                   for (const float value : {1.0f, 0.0f}) // a button that does nothing in menus
                       Application::Current().Queue(
                           {.What = Kind::PadButton, .Pad = Id, .Code = PadButtons::West, .Value = value});
               });
}

void SamplePad::Remove()
{
    // The flag is cleared first, even when no application runs any more to take the events.
    if (!std::exchange(s_isThere, false) || !Application::IsRunning())
        return;
    for (const Kind next : {Kind::PadRemoved, Kind::PointerDown, Kind::PointerUp}) // a finger again, in a corner
        Application::Current().Queue({.What = next, .Pad = Id});
}
}
