#pragma once

#include <cstdint>
#include <span>

#include "Core/Meta/Cups/LeagueReply.h"

namespace Tornik::Core::Meta
{
struct MetaState;

// The device guesses what a race does to the rating; the backend knows.
namespace LeagueMirror
{
// Returns the best league of a season that has ended since, or -1.
std::int32_t Apply(MetaState& state, const LeagueCore& core, std::int32_t eliteWindow);
// The points lost for leaving races since the last look; the first look only marks the time.
std::int32_t NewPenalty(MetaState& state, std::span<const LeagueResultInfo> results);
}
}
