#include "UI/Lobby/FloatingCard.h"

#include "Kit/SafeAreaPadding.h"

namespace Tornik::UI::FloatingCard
{
namespace
{
constexpr float Gap = 24;     // panel units, below the plate
constexpr float Beside = 240; // and beside home's small buttons, which it would cover by half
constexpr float Height = 176; // of a card
constexpr std::int64_t EnterMs = 16;
constexpr std::int64_t LeaveMs = 260;
constexpr const char* Away = "invite--off";
}

void Place(Ui::Element& card, const Ui::Element& menu)
{
    if (card.FindClass("ui-active"))
        return; // nothing moves away from under a finger
    if (const auto* const friends = menu.Find("friends-list"); friends && friends->IsShown())
    {
        const Rect list = friends->WorldRect();
        card.Set(&Ui::Style::Left, list.X + Gap);
        card.Set(&Ui::Style::Top, list.Bottom() - Height - Gap);
        return;
    }
    const auto* const plate = menu.Find("profile");
    if (plate && plate->IsShown() && plate->WorldRect().Height > 0)
        card.Set(&Ui::Style::Top, plate->WorldRect().Y + plate->WorldRect().Height - menu.WorldRect().Y + Gap);
    else
        card.Unset(&Ui::Style::Top);
    card.Set(&Ui::Style::Left, SafeAreaPadding::SideMargin(SafeAreaPadding::Insets(card.Panel())) + Beside);
}

void SlideIn(Ui::Element& card, const Ui::Element& menu)
{
    Place(card, menu);
    card.AddClass(Away);
    card.RemoveClass("hidden");
    card.BringToFront();
    card.After(EnterMs, [&card] { card.RemoveClass(Away); });
}

void SlideOut(Ui::Element& card)
{
    card.AddClass(Away);
    card.After(LeaveMs,
               [&card]
               {
                   if (card.HasClass(Away)) // nobody has called it back
                       card.AddClass("hidden");
               });
}
}
