#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace Tornik
{
class Scene;
}

namespace Tornik::UI
{
struct MenuContext;

// What a line of words after --autotest starts. Each module here adds its own, and --help prints them all.
struct Command
{
    // As it's typed: "map WORLD LEVEL [place]". Words in small letters stand for themselves, CAPITALS for a value, and
    // [brackets] for more that may follow. With nothing but small letters it is that and nothing else.
    std::string_view Words;
    std::string_view Does;

    // False lets the game go on as without a command.
    std::function<bool(Scene&, const std::string&)> Build{};      // before there is a menu, or in its place
    std::function<bool(MenuContext&, const std::string&)> Open{}; // in a menu that stands

    [[nodiscard]] bool IsMeantBy(std::string_view line) const;
};
using CommandList = std::vector<Command>;

namespace Commands
{
[[nodiscard]] const CommandList& All();
[[nodiscard]] const Command* Find(std::string_view line); // the one that says most of it; null without one
bool Open(MenuContext& menu, const std::string& line);    // false when the menu goes on as without it
[[nodiscard]] std::string Help();
}
}
