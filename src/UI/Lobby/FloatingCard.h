#pragma once

#include "Engine/Ui/Element.h"

// Cards that come in from the side, below the player's own plate, and lie over everything else. Of the list of friends
// they cover the end.
namespace Tornik::UI::FloatingCard
{
void Place(Ui::Element& card, const Ui::Element& menu); // again, when another sheet may have come
void SlideIn(Ui::Element& card, const Ui::Element& menu);
void SlideOut(Ui::Element& card);
}
