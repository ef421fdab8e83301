#pragma once

#include <string>

namespace Tornik::UI
{
struct MenuContext;

// Rooms that don't exist, to look at the lobby in a development build: "lobby" with one of "friends", "ready", "alone",
// "calls", "card", "series", "wait", "vote", "result", "clan", "cup", "offline"; "room" with "tour", "world" or "hand";
// "standings", "podium"; "called" by a friend.
namespace LobbyTrial
{
bool Show(MenuContext& context, const std::string& command);
}
}
