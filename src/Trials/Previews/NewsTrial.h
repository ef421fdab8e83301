#pragma once

#include "Trials/Commands.h"

// News that nobody has published.
namespace Tornik::UI::NewsTrial
{
[[nodiscard]] CommandList Commands();
}
