#pragma once

#include "Trials/Commands.h"

namespace Tornik::UI
{
// Scenes that a development build shows in the menu's place: what is otherwise seen for a moment, in small, or after a
// race, side by side.
[[nodiscard]] CommandList ShowCommands();
}
