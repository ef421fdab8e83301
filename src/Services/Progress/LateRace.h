#pragma once

#include <string>

namespace Tornik::Core::Meta
{
struct LeagueReply;
}

// A race of the league or the cup whose end this device didn't see, because the line broke. The backend pays for it by
// itself; what only the device counts, such as season points and goals, is booked once the backend tells how the player
// came in.
namespace Tornik::Services::Progress::LateRace
{
void Remember(const std::string& race);
// Before the backend's view of the league takes the place of the device's, which doesn't know the race yet.
void Book(const Core::Meta::LeagueReply& league);
}
