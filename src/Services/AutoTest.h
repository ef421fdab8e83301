#pragma once

#include <string>
#include <string_view>

// A line of words that steers a development build for a trial: "level 0 2 pilot strip". It comes from the file
// online-autotest.txt in the game's data folder, or from the program's start. Release builds read none. What each word
// starts is told in Trials/Commands.
namespace Tornik::AutoTest
{
[[nodiscard]] std::string Command();  // read anew at every call; empty without one
void SetCommand(std::string command); // the program's own; the file goes before it
[[nodiscard]] bool HasFile();         // whatever stands in it; never in release builds

// Words are whatever stands between single blanks.
[[nodiscard]] bool HasWord(std::string_view command, std::string_view word);
[[nodiscard]] std::string WordAfter(std::string_view command, std::string_view word); // empty without one
[[nodiscard]] double NumberAfter(std::string_view command, std::string_view word);    // 0 without one
}
