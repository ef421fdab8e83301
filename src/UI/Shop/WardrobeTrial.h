#pragma once

#include <string>

namespace Tornik::UI
{
struct MenuContext;
}

// The shop, the characters' room, the album and the crown shop, as a player has them who raced for a while:
//
//   "shop"              the showcase; "shop 0" the hats, to "shop 5" the flyers, "shop 6" the characters
//   "shop try Cowboy_Brown", "shop paint Cap_Red"
//   "characters room as Stone"; "drawer 4" opens a drawer in it, "try" lets one try its skills
//   "characters room tour" shows all of that by itself, and "… tour skills", "… tour try", "… tour invite"
//   "album Magnet", "crowns"
//
// With "rich" there are six digits in each purse.
namespace Tornik::UI::WardrobeTrial
{
bool Show(MenuContext& context, const std::string& command); // false when it asks for none of them
}
