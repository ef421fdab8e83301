#pragma once

#include <string>

namespace Tornik::UI
{
// Who plays for the player, anew with every command: a bot ("pilot"), the coach ("coachpilot") or nobody.
void ChoosePilot(const std::string& command);

// Sets the next race up, whether the command was for one: "level WORLD LEVEL", "camp LESSON" or "demo ITEM", and what
// may follow.
bool RequestRace(const std::string& command);
}
