/*
 * Checks that the on-screen buttons give way to a gamepad and return on a touch. Prepare sets up a
 * test pad and the button controls; Run then presses the pad, touches the screen, and after each
 * has Look log, judge and photograph the buttons. Destroyed takes the pad away and restores the
 * player's control scheme.
 */
#include "Trials/Race/PhantomTour.h"

#include <optional>
#include <utility>

#include "Base/Files.h"
#include "Base/Format.h"
#include "Engine/Application.h"
#include "Engine/Device/Device.h"
#include "Engine/Input/InputDevices.h"
#include "Race/Hud/RaceHud.h"
#include "Race/RaceController.h"
#include "Services/DebugShot.h"
#include "Services/Input/GamepadReader.h"
#include "Services/PlayerSettings.h"
#include "Trials/Tours/TourEnd.h"
#include "Trials/TrialPad.h"

namespace Tornik::UI
{
using Services::ControlScheme;
using Services::GamepadReader::Active;
using Kind = InputEvent::Kind;
namespace ControlSettings = Services::ControlSettings;

namespace
{
constexpr std::int32_t Finger = 7;

// Kept outside the component, so it outlasts one: after a completed run Prepare refuses another.
bool s_hasRun = false;
std::optional<ControlScheme> s_schemeBefore;
std::optional<TrialPad> s_pad;

void Touch(Kind what)
{
    const Window& window = Application::Current().Window();
    // In the middle and four fifths down: 960, 864 in a window of 1920 by 1080.
    const Vec2 place{static_cast<float>(window.Width()) * 0.5f, static_cast<float>(window.Height()) * 0.8f};
    Application::Current().Queue({.What = what, .Pointer = Finger, .IsTouch = true, .Position = place});
}
}

bool PhantomTour::Prepare()
{
    if (s_hasRun)
        return false;
    if (!s_pad)
        s_pad.emplace("PhantomPad");
    // Saved only once. A second call would otherwise keep the test's own scheme as the player's.
    if (!s_schemeBefore)
        s_schemeBefore = ControlSettings::Scheme();
    ControlSettings::SetScheme(ControlScheme::Buttons);
    return true;
}

bool PhantomTour::IsPrepared()
{
    return s_schemeBefore.has_value();
}

void PhantomTour::Started()
{
    TourEnd::Of(Run());
}

void PhantomTour::Destroyed()
{
    s_pad.reset();
    // Emptying the saved scheme makes IsPrepared false again and keeps a second call from setting
    // anything.
    if (const auto before = std::exchange(s_schemeBefore, {}))
        ControlSettings::SetScheme(*before);
}

// Needs Prepare to have been called, since it uses the pad without checking for it.
Task<TourEnd::Faults> PhantomTour::Run()
{
    while (_race.Race()->ElapsedRaceTime() < 1.5f)
        co_await NextFrame(Waits);
    Look("01-basilmadi", true);
    co_await RealSeconds(1, Waits);
    // Held for 0.2 s and then let go; the look follows 0.6 s later and expects the buttons gone.
    s_pad->Hold(PadButtons::South, true);
    co_await RealSeconds(0.2, Waits);
    s_pad->Hold(PadButtons::South, false);
    co_await RealSeconds(0.6, Waits);
    Look("02-kumanda", false);
    co_await RealSeconds(0.8, Waits);
    Touch(Kind::PointerDown);
    co_await RealSeconds(0.15, Waits);
    Touch(Kind::PointerUp);
    co_await RealSeconds(0.65, Waits);
    Look("03-dokunus", true);
    co_await RealSeconds(0.8, Waits);
    _log += "pads: " + Services::GamepadReader::Describe() + "\n";
    Files::Replace(Device::DataFile("phantom-done.txt"), _log);
    // Set after the log is written, so a run that fails before this point doesn't count as done.
    s_hasRun = true;
    _race.ExitRace();
    co_return _faults;
}

// Adds a fault when the buttons' visibility differs from what the step needs, but goes on, so that
// the later steps are still logged and photographed.
void PhantomTour::Look(std::string_view step, bool needsButtons)
{
    const Ui::Element* const controls = _hud.Document()->Find("controls-right");
    // A missing element counts as hidden buttons.
    const bool hasButtons = controls && !controls->HasClass("hidden");
    _log += Format("{0}: ZIPLA/EGIL {1}, kumanda kipi {2}, kullanilmis kumanda {3}, bagli cihaz {4}\n", step,
                   hasButtons ? "gorunur" : "GIZLI", Active() ? "acik" : "kapali",
                   Services::GamepadReader::Connected() ? "var" : "yok", InputDevices::Current().Gamepads().size());
    if (hasButtons != needsButtons)
        _faults.push_back(Format("phantom-{0}: the buttons are {1}", step, hasButtons ? "still there" : "gone"));
    Services::SaveShot(Format("phantom-{0}.png", step)).Forget();
}
}
