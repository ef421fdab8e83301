#pragma once

#include <string>

namespace Tornik::UI
{
struct MenuContext;

// Opens what is new each day in a development build, with a player, a date and answers made up for it: "wheel",
// "wheel item", "wheel dup", "wheel offline", "wheel next", "wheel locked", "gifts", "gifts road", "gifts taken",
// "pass", "pass last", "pass full", "pass plain", "pass new", "music", "music race", "news", "news long". False for
// another word.
namespace RewardsTrial
{
bool Show(MenuContext& context, const std::string& command);
}
}
