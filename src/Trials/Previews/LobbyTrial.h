#pragma once

#include "Trials/Commands.h"

// Rooms that don't exist, to look at the lobby.
namespace Tornik::UI::LobbyTrial
{
[[nodiscard]] CommandList Commands();
}
