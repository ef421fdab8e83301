#include "UI/Menu/MascotTurner.h"

#include <cmath>

#include "Base/Numbers.h"
#include "Engine/Clock.h"
#include "Runner/Menu/MenuMascot.h"

namespace Tornik::UI
{
namespace
{
constexpr float DegreesPerUnit = 0.6f; // of the panel
constexpr float TapSlop = 2;
constexpr float EasePerSecond = 3; // of the way
constexpr float Whole = 360;
constexpr float Close = 0.05f; // degrees
}

MascotTurner::MascotTurner(Ui::Element& surface, Ref<Runner::MenuMascot> mascot)
    : _surface(surface), _mascot(std::move(mascot))
{
    surface.On(Ui::EventKind::PointerDown,
               [this](const Ui::UiEvent& event)
               {
                   _isHeld = true;
                   _hasTurned = false;
                   _x = event.Position.X;
                   _surface.Capture(event.Pointer);
               });
    surface.On(Ui::EventKind::PointerMove,
               [this](const Ui::UiEvent& event)
               {
                   if (_isHeld)
                       Drag(event.Position.X - std::exchange(_x, event.Position.X));
               });
    surface.On(Ui::EventKind::PointerUp,
               [this](const Ui::UiEvent&)
               {
                   if (std::exchange(_isHeld, false) && !_hasTurned && _mascot)
                       _mascot->Cheer();
               });
    for (const auto end : {Ui::EventKind::PointerCancel, Ui::EventKind::CaptureLost})
        surface.On(end, [this](const Ui::UiEvent&) { _isHeld = false; });
    surface.Every(0, [this] { Ease(); });
}

void MascotTurner::Drag(float distance)
{
    _hasTurned = _hasTurned || std::abs(distance) > TapSlop;
    if (_mascot)
        _mascot->TurnOffset += distance * DegreesPerUnit;
}

void MascotTurner::Ease()
{
    if (!_surface.IsShown())
        _isHeld = false; // the sheet went away under the finger
    if (_isHeld || !_mascot || !_surface.IsShown())
        return;
    float& turn = _mascot->TurnOffset;
    const float way = RoundHalfEven(turn / Whole) * Whole - turn;
    if (std::abs(way) >= Close)
        turn += way * (1 - std::exp(-EasePerSecond * static_cast<float>(Clock::Frame().RealDelta)));
}
}
