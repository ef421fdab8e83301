#include "Kit/DoubleTaps.h"

#include <cmath>

#include "Kit/Kit.h"
#include "Kit/QuickTaps.h"
#include "Kit/SheetFx.h"

namespace Tornik::UI::DoubleTaps
{
namespace
{
constexpr float Reach = 40; // panel units between the two taps
constexpr float Slack = 8;  // panel units; a pressed button shrinks a little

Ui::Element* PressedBy(const Ui::UiEvent& event)
{
    Ui::Element* pressed = event.Target;
    while (pressed && !dynamic_cast<Ui::Button*>(pressed) && !pressed->HasClass(Kit::FocusTarget))
        pressed = pressed->Parent();
    return pressed ? pressed : event.Target;
}

// It closes, or is put away but still drawn until the frame ends.
bool IsGoing(const Ui::Element* element)
{
    while (element && !element->HasClass("hidden") && !element->HasClass(SheetFx::Leaving))
        element = element->Parent();
    return element != nullptr;
}

// Two thumbs are quicker than that, and keys stay in their places.
bool IsTyping(const Ui::Element* last, const Ui::Element* key)
{
    const auto keyboardOf = [](const Ui::Element* element)
    {
        while (element && !element->HasClass("kb"))
            element = element->Parent();
        return element;
    };
    const Ui::Element* const keyboard = keyboardOf(key);
    return keyboard && keyboard == keyboardOf(last);
}

bool IsSamePlace(const Rect& a, const Rect& b)
{
    return std::abs(a.X - b.X) < Slack && std::abs(a.Y - b.Y) < Slack && std::abs(a.Right() - b.Right()) < Slack &&
           std::abs(a.Bottom() - b.Bottom()) < Slack;
}
}

void Guard(Ui::Element& root)
{
    struct Tap
    {
        QuickTaps Taps;
        Vec2 At;
        Ref<Ui::Element> Pressed;
        Rect Place;
    };
    root.On(
        Ui::EventKind::Click,
        [last = Tap()](Ui::UiEvent& event) mutable
        {
            if (IsGoing(event.Target))
                return event.StopNow();
            Ui::Element* const pressed = PressedBy(event);
            const Rect place = pressed->WorldRect();
            // Where one sheet closes over another, both may have their cross in the same place.
            const bool isElse =
                !(last.Pressed == pressed) && (!IsSamePlace(place, last.Place) || IsGoing(last.Pressed.Get()));
            if (isElse && last.Taps.IsSecond() && Length(event.Position - last.At) < Reach &&
                !IsTyping(last.Pressed.Get(), pressed))
                return event.StopNow();
            last = {{}, event.Position, Ref<Ui::Element>(pressed), place};
            last.Taps.Begin();
        },
        Ui::Phase::Trickle);
}
}
