#pragma once

#include <string>

namespace Tornik::UI
{
struct MenuContext;

// Friends who don't exist, to look at the screens about them in a development build: "friends" with one of "requests",
// "recent", "nobody", "many", "code", "found", "name" and "card"; "bring" with "guest", "nobody", "error" or "how";
// "code" with "two" or "first"; "profile" with "new", "badges" or "titles".
namespace PeopleTrial
{
void Prepare(const std::string& command); // before the menu makes its sheets
bool Show(MenuContext& context, const std::string& command);
}
}
