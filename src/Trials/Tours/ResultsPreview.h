#pragma once

#include <array>
#include <string_view>

#include "Trials/Shows/MadeUpRace.h"

namespace Tornik::UI::ResultsPreview
{
// The kinds of results that the tour shows, in this order.
inline constexpr std::array<std::string_view, 14> Scenarios = {
    "four",        "eight",         "story", "win",  "league", "league-up",  "league-tahta",
    "league-half", "league-double", "cup",   "tour", "champ",  "champ-lose", "clan"};
[[nodiscard]] MadeUpRace RaceOf(std::string_view scenario); // another name is "four"
}
