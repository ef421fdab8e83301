#pragma once

#include <string>

namespace Tornik::Race
{
struct RaceParts;
}

namespace Tornik::UI
{
// Puts into a race what the line of words asks for: probes that measure it, tours that photograph it.
void JoinRace(Race::RaceParts& race, const std::string& line);
}
