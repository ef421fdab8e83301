#pragma once

#include "Engine/Ui/Events.h"

namespace Tornik::Ui
{
// The letter that is pressed together with Ctrl, wherever it lies on this keyboard: 'v' wants to paste. 0 without.
[[nodiscard]] char CommandOf(const UiEvent& event);
}
