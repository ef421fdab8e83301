#pragma once

#include <cstdint>
#include <span>

#include "Core/Meta/Season/WeeklyGoals.h"

namespace Tornik::Core::Meta
{
struct AdView;

// For an ad, an unfinished goal becomes another one. Which goals were swapped is all that is saved; the rest follows.
namespace GoalSwaps
{
[[nodiscard]] WeeklyGoals::List ForPlayer(const MetaState& state, std::int32_t season);
[[nodiscard]] GoalDef Swapped(const WeeklyGoals::List& goals, std::int32_t goal);
[[nodiscard]] std::span<const GoalKind> Candidates(std::int32_t slot, GoalKind kind);
[[nodiscard]] bool CanSwap(const MetaState& state, const WeeklyGoals::List& goals, std::int32_t goal,
                           std::int32_t currentWeek);
bool Apply(MetaState& state, const AdView& view); // true when the backend knows of new swaps
}
}
