#pragma once

#include "Trials/Commands.h"

namespace Tornik::UI
{
// Tours on an account of their own, against a backend: whether a new start finds the player's progress again, whether
// money is what both sides say it is, and whether a deleted account is gone. What they change there stays changed.
[[nodiscard]] CommandList AccountCommands();
}
