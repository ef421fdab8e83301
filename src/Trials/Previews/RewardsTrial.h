#pragma once

#include "Trials/Commands.h"

// What is new each day, with a player, a date and answers made up for it.
namespace Tornik::UI::RewardsTrial
{
[[nodiscard]] CommandList Commands();
}
