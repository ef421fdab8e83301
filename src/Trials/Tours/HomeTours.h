#pragma once

#include "Trials/Commands.h"

namespace Tornik::UI
{
// Pictures of home, the map and the wheel for whoever wants to look at them or show them around: home-….png, map-….png
// and wheel-….png in the game's data folder.
[[nodiscard]] CommandList HomeCommands();
}
