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
#include "Trials/Tours/TourEnd.h"

namespace Tornik::UI
{
using Services::ControlScheme;
using Services::GamepadReader::Active;
using Kind = InputEvent::Kind;
namespace ControlSettings = Services::ControlSettings;

namespace
{
constexpr std::int32_t PadId = 1 << 20; // far from those that the system gives
constexpr std::int32_t Finger = 7;

bool s_hasRun = false;
std::optional<ControlScheme> s_schemeBefore;

std::int32_t FirstPad()
{
    const auto pads = InputDevices::Current().Gamepads();
    return pads.empty() ? PadId : pads.front().Id;
}

void PressPad(bool isDown)
{
    Application::Current().Queue(
        {.What = Kind::PadButton, .Pad = FirstPad(), .Code = PadButtons::South, .Value = isDown ? 1.0f : 0.0f});
}

void Touch(Kind what)
{
    const Window& window = Application::Current().Window();
    const Vec2 place{static_cast<float>(window.Width()) * 0.5f, static_cast<float>(window.Height()) * 0.8f};
    Application::Current().Queue({.What = what, .Pointer = Finger, .IsTouch = true, .Position = place});
}
}

bool PhantomTour::Prepare()
{
    if (s_hasRun)
        return false;
    if (InputDevices::Current().Gamepads().empty())
        Application::Current().Queue({.What = Kind::PadConnected, .Pad = PadId, .Text = "PhantomPad"});
    if (!s_schemeBefore)
        s_schemeBefore = ControlSettings::Scheme();
    ControlSettings::SetScheme(ControlScheme::Buttons);
    TourEnd::Expect();
    return true;
}

bool PhantomTour::IsPrepared()
{
    return s_schemeBefore.has_value();
}

void PhantomTour::Started()
{
    if (_race.Race())
        Run().Forget();
}

void PhantomTour::Destroyed()
{
    if (const auto before = std::exchange(s_schemeBefore, {}))
        ControlSettings::SetScheme(*before);
}

Task<> PhantomTour::Run()
{
    while (_race.Race()->ElapsedRaceTime() < 1.5f)
        co_await NextFrame(Waits);
    Look("01-basilmadi", true);
    co_await RealSeconds(1, Waits);
    PressPad(true);
    co_await RealSeconds(0.2, Waits);
    PressPad(false);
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
    Files::Replace(Files::Join(Device::PersistentDataFolder(), "phantom-done.txt"), _log);
    s_hasRun = true;
    TourEnd::Tell(_faults);
    _race.ExitRace();
}

void PhantomTour::Look(std::string_view step, bool needsButtons)
{
    const Ui::Element* const controls = _hud.Document()->Find("controls-right");
    const bool hasButtons = controls && !controls->HasClass("hidden");
    _log += Format("{0}: ZIPLA/EGIL {1}, kumanda kipi {2}, kullanilmis kumanda {3}, bagli cihaz {4}\n", step,
                   hasButtons ? "gorunur" : "GIZLI", Active() ? "acik" : "kapali",
                   Services::GamepadReader::Connected() ? "var" : "yok", InputDevices::Current().Gamepads().size());
    if (hasButtons != needsButtons)
        _faults.push_back(Format("phantom-{0}: the buttons are {1}", step, hasButtons ? "still there" : "gone"));
    Services::SaveShot(Format("phantom-{0}.png", step)).Forget();
}
}
