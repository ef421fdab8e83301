/*
 * Works out which weekly goals a player sees once some were swapped, from a bit mask with one bit
 * per goal. ForPlayer rebuilds the list on each call, and Swapped picks each replacement from the
 * candidates for the goal's place in its week. CanSwap only asks; Apply merges an AdView's mask
 * into the save.
 */
#include "Core/Meta/Season/GoalSwaps.h"

#include <algorithm>

#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Wallet/AdView.h"

namespace Tornik::Core::Meta::GoalSwaps
{
namespace
{
// In order of preference.
constexpr std::array LeagueSlot = {GoalKind::LeagueRaces, GoalKind::LeagueTopTwo, GoalKind::LeagueStars};
constexpr std::array CupSlot = {GoalKind::LeagueRaces, GoalKind::LeagueStars, GoalKind::LeagueTopTwo};
constexpr std::array WinsSlot = {GoalKind::LeagueTopTwo, GoalKind::LeagueRaces, GoalKind::LeagueStars};
constexpr std::array SkillSlot = {GoalKind::PerfectLandings, GoalKind::UseAbilities};

constexpr std::int32_t AllGoals = (1 << WeeklyGoals::Count) - 1;

bool WasSwapped(const MetaState& state, std::int32_t goal)
{
    return (state.GoalSwapped & (1 << goal)) != 0;
}
}

std::span<const GoalKind> Candidates(std::int32_t slot, GoalKind kind)
{
    if (slot == 1)
        return CupSlot;
    if (slot == 2)
        return WinsSlot;
    if (slot == 3 && Lists::Contains(SkillSlot, kind))
        return SkillSlot;
    return LeagueSlot;
}

GoalDef Swapped(const WeeklyGoals::List& goals, std::int32_t goal)
{
    // The old goal is part of its week, so its own kind never counts as free. If the week holds
    // every candidate, the first that differs from the old kind is taken, even though another goal
    // has it.
    const GoalDef& old = goals[static_cast<std::size_t>(goal)];
    const std::int32_t slot = goal % WeeklyGoals::PerWeek;
    const auto week = std::span(goals).subspan(static_cast<std::size_t>(goal - slot), WeeklyGoals::PerWeek);
    const auto candidates = Candidates(slot, old.Kind);

    const auto isFree = [&](GoalKind kind) { return std::ranges::find(week, kind, &GoalDef::Kind) == week.end(); };
    const auto isOther = [&](GoalKind kind) { return kind != old.Kind; };
    auto chosen = std::ranges::find_if(candidates, isFree);
    if (chosen == candidates.end())
        chosen = std::ranges::find_if(candidates, isOther);
    if (chosen == candidates.end())
        return old;
    return {*chosen, WeeklyGoals::TargetFor(*chosen, old.Week), old.Week};
}

WeeklyGoals::List ForPlayer(const MetaState& state, std::int32_t season)
{
    WeeklyGoals::List goals = WeeklyGoals::ForSeason(season);
    // Runs upwards on the partly swapped list, so a later goal of a week sees the replacements
    // before it.
    if (state.GoalSeason == season)
        for (std::int32_t i = 0; i < WeeklyGoals::Count; ++i)
            if (WasSwapped(state, i))
                goals[static_cast<std::size_t>(i)] = Swapped(goals, i);
    return goals;
}

bool CanSwap(const MetaState& state, const WeeklyGoals::List& goals, std::int32_t goal, std::int32_t currentWeek)
{
    return goal >= 0 && goal < WeeklyGoals::Count &&
           WeeklyGoals::IsUnlocked(goals[static_cast<std::size_t>(goal)], currentWeek) &&
           !WeeklyGoals::IsClaimed(state, goal) && !WeeklyGoals::IsComplete(state, goals, goal) &&
           !WasSwapped(state, goal);
}

bool Apply(MetaState& state, const AdView& view)
{
    // Only bits the save lacks: with 0b0110 told and 0b0010 saved, fresh is 0b0100. Telling the
    // same swap again thus can't wipe progress made since.
    const std::int32_t fresh = view.SwappedMask & ~state.GoalSwapped & AllGoals;
    if (view.Season < 0 || view.Season != state.GoalSeason || fresh == 0)
        return false;
    // What was counted for the old kind mustn't count for the new one.
    for (std::int32_t i = 0; i < WeeklyGoals::Count; ++i)
        if ((fresh & (1 << i)) != 0 && !WeeklyGoals::IsClaimed(state, i))
            Lists::Room(state.GoalProgress, i, WeeklyGoals::Count) = 0;
    state.GoalSwapped |= fresh;
    return true;
}
}
