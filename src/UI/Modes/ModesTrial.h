#pragma once

#include <string>

namespace Tornik::UI
{
struct MenuContext;

// Opens a screen about racing with others in a development build, with a player, a room and answers made up for it:
// "modes new", "league", "cup", "elite", "season", "room tour", "lobby friends", "lobby vote". False for another word.
namespace ModesTrial
{
bool Show(MenuContext& context, const std::string& command);
}
}
