#pragma once

#include <span>
#include <string_view>

#include "Base/Task.h"

namespace Tornik::UI
{
struct MenuContext;

// One state of the menu that is worth a look. The tours go through all of them, in this order.
struct MenuStep
{
    std::string_view Name;      // of its picture and its part of the report
    std::string_view Words;     // which open it, as after --autotest; none for home as it is
    std::string_view Presses{}; // the names of buttons that are pressed then, one after the other
    int MoreMs = 0;             // that it takes longer than others to stand still
};
[[nodiscard]] std::span<const MenuStep> MenuSteps();
// The same screens where they look otherwise: with wide names, much money, nobody there.
[[nodiscard]] std::span<const MenuStep> OtherSteps();

// Shows it in the menu as it stands, and is done when it can be looked at; fails when something isn't there. It changes
// the player, the services and more: a tour keeps them (KeptGame) first.
Task<> OpenStep(MenuContext& menu, const MenuStep& step);
// Home again, with nothing open. What was made up for the step is still there.
void CloseStep(MenuContext& menu);
}
