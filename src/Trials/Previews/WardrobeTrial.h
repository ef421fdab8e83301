#pragma once

#include "Trials/Commands.h"

// The shop, the characters' room, the album and the crown shop, as a player has them who raced for a while.
namespace Tornik::UI::WardrobeTrial
{
[[nodiscard]] CommandList Commands();
}
