#pragma once

#include "Trials/Commands.h"

// Home, the settings, the map and what comes on its own, as a player rarely finds them.
namespace Tornik::UI::MenuTrial
{
[[nodiscard]] CommandList Commands();
}
