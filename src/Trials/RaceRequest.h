#pragma once

#include <string>

namespace Tornik::UI
{
// What races of a development build are to do, all of it anew with every command.
void SetSwitches(const std::string& command);

// Sets the next race up, whether the command was for one: "level WORLD LEVEL", "camp LESSON" or "demo ITEM", and what
// may follow.
bool RequestRace(const std::string& command);
}
