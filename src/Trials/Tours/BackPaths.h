#pragma once

#include <functional>
#include <string_view>
#include <vector>

namespace Tornik::UI
{
struct MenuContext;

// A way into the menu that the player has to find back from: what is open at first, and what is opened over it.
struct BackPath
{
    using Act = std::function<void(MenuContext&)>; // raises when something isn't there

    std::string_view Name; // of its pictures and its part of the report
    std::vector<Act> Base;
    std::vector<Act> Push;
    Act Back{}; // in place of pressing back
};
[[nodiscard]] const std::vector<BackPath>& BackPaths();
}
