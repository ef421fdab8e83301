#pragma once

#include <string>

namespace Tornik::UI
{
struct MenuContext;

// Opens the clan's screens in a development build, over clans made up for it. "clan" is the player's own one, as its
// leader; more words change it: "member", "wide" with the widest names, "quiet" for a new one, "chest" with one to
// open, "meet" and "now" with a date ahead and at its time, "out" for who is in none, "offline" when nobody answers;
// "members", "rank" and "find" turn to the other pages, "listed" ranks the clan among the first. "clan flag 2" is the
// third page of the flag editor, "similar" has another clan wear every flag.
namespace ClanTrial
{
bool Show(MenuContext& context, const std::string& command); // false for another word
}
}
