#pragma once

#include <string>

namespace Tornik::UI
{
// Sets the next race up, whether the command was for one: "level WORLD LEVEL", "camp LESSON" or "demo ITEM", and what
// may follow.
bool RequestRace(const std::string& command);
}
