#pragma once

#include "Trials/Commands.h"

// Home, as players find it at other times.
namespace Tornik::UI::HomeTrial
{
[[nodiscard]] CommandList Commands();
}
