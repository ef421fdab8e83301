#pragma once

#include "Trials/Commands.h"

// Whoever learns the game: the first launch, the training, lessons, item demonstrations. Screens tell of the moments
// (Services/Moments.h); this photographs and judges them, and presses what the newcomer would. Pictures are
// tutorial-….png, the report is camp-audit.txt, and tutorial-done.txt says how many pictures there are.
namespace Tornik::UI::TutorialTour
{
void Listen(); // from now on
[[nodiscard]] CommandList Commands();
}
