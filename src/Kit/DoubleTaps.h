#pragma once

#include "Engine/Ui/Element.h"

namespace Tornik::UI::DoubleTaps
{
// From now on the second of two quick taps below `root` is lost when something else has come to lie under the finger:
// it was meant for what the first one pressed. What was only built anew in its place may be pressed. Nothing is pressed
// that is on its way out.
void Guard(Ui::Element& root);
}
