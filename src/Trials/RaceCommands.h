/*
 * Declares the commands that start races, lessons and demos.
 */
#pragma once

#include "Trials/Commands.h"

namespace Tornik::UI
{
[[nodiscard]] CommandList RaceCommands();
}
