#pragma once

#include <array>

#include "Bots/BotProfile.h"

// The trios of bots that fill a race, the strongest first. Further bots begin again with the first.
namespace Tornik::Bots
{
using Lineup = std::array<BotProfile, 3>;

namespace BotLineup
{
[[nodiscard]] Lineup QuickRace();
[[nodiscard]] Lineup Intro();
[[nodiscard]] Lineup Easy();
[[nodiscard]] Lineup Medium();
[[nodiscard]] Lineup Hard();
[[nodiscard]] Lineup Final();
}
}
