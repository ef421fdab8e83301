#pragma once

#include <cstdint>

#include "Core/Meta/Story/DodgeTiming.h"

namespace Tornik::Race
{
class RaceController;

// By how much the player is shown the moment to duck before it comes: whoever presses then, ducks in time.
namespace DodgeAim
{
[[nodiscard]] Core::Meta::DodgeTiming::Input Input(); // what the player ducks with
[[nodiscard]] std::int32_t LeadTicks(const RaceController& race);
[[nodiscard]] float Lead(const RaceController& race); // ticks; shorter in slow motion, in which one reacts as fast
}
}
