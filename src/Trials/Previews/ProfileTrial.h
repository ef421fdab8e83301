#pragma once

#include "Trials/Commands.h"

// The player's own page, and cards of players who don't exist.
namespace Tornik::UI::ProfileTrial
{
[[nodiscard]] CommandList Commands();
}
