#pragma once

#include "Trials/Commands.h"

namespace Tornik::UI
{
// Players who find each other without anybody touching their devices.
[[nodiscard]] CommandList OnlineCommands();
}
