#pragma once

#include "Trials/Commands.h"

// Friends who don't exist, to look at the screens about them.
namespace Tornik::UI::PeopleTrial
{
[[nodiscard]] CommandList Commands();
}
