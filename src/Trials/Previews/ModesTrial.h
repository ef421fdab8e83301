#pragma once

#include "Trials/Commands.h"

// Racing with others, with a player, a room and answers made up for it.
namespace Tornik::UI::ModesTrial
{
[[nodiscard]] CommandList Commands();
}
