#pragma once

#include "Trials/Commands.h"

// Clans made up to look at their screens. Without further words it is the player's own one, as its leader.
namespace Tornik::UI::ClanTrial
{
[[nodiscard]] CommandList Commands();
}
