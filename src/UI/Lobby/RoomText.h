#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// What players are told about a room that refused them, and about a race that they left.
namespace Tornik::UI::RoomText
{
[[nodiscard]] std::string For(std::string_view code); // of the online service; empty for what needs no word
// The notice may be empty and the penalty 0; both together say nothing.
[[nodiscard]] std::string RaceExit(std::string_view notice, std::int32_t penalty);
}
