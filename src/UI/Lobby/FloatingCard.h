#pragma once

#include "Engine/Ui/Element.h"

// Cards that come in from the side, below the player's own plate, and lie over everything else.
namespace Tornik::UI::FloatingCard
{
void SlideIn(Ui::Element& card, const Ui::Element& menu);
void SlideOut(Ui::Element& card);
}
