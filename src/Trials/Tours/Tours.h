#pragma once

#include "Trials/Commands.h"

namespace Tornik::UI
{
// What runs by itself once it has begun: races, tours of the menu, meetings of two players.
[[nodiscard]] CommandList TourCommands();
}
