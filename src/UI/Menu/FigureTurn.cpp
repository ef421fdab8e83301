#include "UI/Menu/FigureTurn.h"

#include <cmath>
#include <utility>

#include "Base/Numbers.h"
#include "Engine/Clock.h"
#include "Engine/Ui/Panel.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/PlayerSettings.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
namespace
{
constexpr float DegreesPerUnit = 0.6f;
constexpr float EaseRate = 3;    // of the way, a second
constexpr float Arrived = 0.05f; // degrees
}

FigureTurn::FigureTurn(MenuContext& context, Ui::Element* area) : _context(context), _area(area)
{
    if (!area)
        return;
    area->On(Ui::EventKind::PointerDown,
             [this](Ui::UiEvent& event)
             {
                 if (_finger >= 0)
                     return;
                 _finger = event.Pointer;
                 _moved = 0;
                 _area->Capture(_finger);
             });
    area->On(Ui::EventKind::PointerMove, [this](Ui::UiEvent& event) { Drag(event); });
    area->On(Ui::EventKind::PointerUp,
             [this](Ui::UiEvent& event)
             {
                 if (event.Pointer == _finger)
                     Drop(_moved < Ui::Panel::ThumbRoll);
             });
    for (const auto lost : {Ui::EventKind::PointerCancel, Ui::EventKind::CaptureLost})
        area->On(lost, [this](Ui::UiEvent&) { Drop(false); });
}

void FigureTurn::Begin()
{
    _easing.Cancel();
    if (_area)
        _easing = _area->Every(0, [this] { Ease(); });
}

void FigureTurn::End()
{
    _easing.Cancel();
    Drop(false);
}

void FigureTurn::Drag(const Ui::UiEvent& event)
{
    if (event.Pointer != _finger || !_context.Mascot)
        return;
    _moved += std::abs(event.Delta.X);
    _context.Mascot->TurnOffset += event.Delta.X * DegreesPerUnit;
}

void FigureTurn::Drop(bool isTap)
{
    const int finger = std::exchange(_finger, -1);
    if (finger < 0)
        return;
    if (_area->HasCapture(finger))
        _area->Release(finger);
    if (isTap && Tapped)
        Tapped();
}

void FigureTurn::Ease()
{
    auto* const mascot = _context.Mascot.Get();
    if (!mascot || _finger >= 0 || !_area->IsShown())
        return;
    const float facing = Facing ? Facing() : 0;
    const float target = facing + 360 * static_cast<float>(RoundHalfEven((mascot->TurnOffset - facing) / 360));
    const float left = target - mascot->TurnOffset;
    if (std::abs(left) < Arrived || Services::MotionSettings::Reduced())
        mascot->TurnOffset = target;
    else
        mascot->TurnOffset += left * (1 - std::exp(-EaseRate * Clock::Frame().RealDelta));
}
}
