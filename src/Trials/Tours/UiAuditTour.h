#pragma once

#include <string>

#include "Base/Task.h"
#include "Engine/Ui/Element.h"

namespace Tornik::UI
{
struct MenuContext;

// Goes through all steps of the menu and then into a race, photographs and judges what it sees, and leaves a report in
// ui-audit.txt beside the pictures. It is one tour over several scenes: the menu starts it, the race records its own
// part, and the next menu ends it.
namespace UiAuditTour
{
// `only`, by commas, are beginnings of steps' names: the others are left out, and so is the race. The file
// audit-only.txt in the game's data folder says the same. "menu" is all but the race, "race" is nothing else.
void Run(MenuContext& menu, const std::string& only);

// Whether the race that begins is the tour's, once: it records what it shows, then goes home.
[[nodiscard]] bool TakeRaceStep();

// Puts this frame into the report.
Task<> Record(Ref<Ui::Element> root, std::string name);

// What is free of notches and bars, in panel units; of no size without a panel.
[[nodiscard]] Rect SafeArea(const Ui::Element& root);
}
}
