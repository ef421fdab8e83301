#pragma once

#include <string_view>

// What races come to by the rules of this build. Whoever changes a rule, and means it, writes the new numbers here.
// Builds that race by other rules must not meet: the tag that parts them (RoomWire::DataLock) is made of these numbers
// too, and its test says what it is now.
namespace Tornik::Tests::PinnedRace
{
constexpr std::string_view Course = "BE51324E861575D6"; // every piece of the catalogue
constexpr std::string_view Items = "4BE8E0ECBE4CF9AE";  // runners that press by chance, with all items
constexpr std::string_view Bots = "C201B5CBEE2AFD78";

constexpr const char* IfMeant = "If the rules were meant to change, write the new number into PinnedRace.h, and then "
                                "the tag that the test DataLock names into RoomWire::DataLock.";
}
