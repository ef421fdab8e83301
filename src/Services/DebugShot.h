#pragma once

#include <string>

#include "Base/Task.h"

namespace Tornik::Services
{
// Writes the picture of this frame into the game's own folder. What fails is told in the log.
Task<> SaveShot(std::string file);
}
