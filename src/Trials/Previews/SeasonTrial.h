#pragma once

#include "Trials/Commands.h"

// A season made up to look at its road and its goals.
namespace Tornik::UI::SeasonTrial
{
[[nodiscard]] CommandList Commands();
}
