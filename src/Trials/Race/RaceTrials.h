#pragma once

namespace Tornik::Race
{
struct RaceParts;
}

namespace Tornik::UI
{
// Puts into a race what looks on while it runs: probes that measure it, tours that photograph it. Each finds out by
// itself whether it is meant.
void JoinRace(Race::RaceParts& race);
}
