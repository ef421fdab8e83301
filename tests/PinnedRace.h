#pragma once

namespace Tornik::Tests
{
// What to do when a pinned number of the race is another one.
constexpr const char* IfMeant =
    "If the rules were meant to change, write the new number here and raise RaceProtocol::ProtocolVersion, so that "
    "versions before and after don't meet. A new piece in the catalogue changes the number, but no race.";
}
