#include "Core/Meta/Season/WeeklyGoals.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Core/Meta/Profile/RaceSummary.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/SeasonPass.h"
#include "Core/Meta/Wallet/RewardKeys.h"
#include "Core/Meta/Wallet/Wallet.h"
#include "Core/Race/DeterministicRandom.h"

namespace Tornik::Core::Meta::WeeklyGoals
{
namespace
{
struct Draws
{
    std::int32_t League = 0;
    std::int32_t Skill = 0;
};

// Two draws a week, whether used or not: the backend counts on the same sequence.
std::array<Draws, Weeks> DrawsOf(std::int32_t season)
{
    constexpr std::int32_t kinds = 3;
    DeterministicRandom random(static_cast<std::uint32_t>(season) * 2246822519u + 11u);
    std::array<Draws, Weeks> draws;
    for (Draws& week : draws)
    {
        week.League = random.NextInt(kinds);
        week.Skill = random.NextInt(kinds);
    }
    return draws;
}

constexpr std::int32_t GoalBit(std::int32_t goal)
{
    return 1 << goal;
}
constexpr bool IsGoal(std::int32_t goal)
{
    return goal >= 0 && goal < Count;
}

RewardGrant GrantOf(const MetaState& state, std::int32_t goal, const LiveConfig& config)
{
    return {.Kind = std::string(ClaimKinds::Goal),
            .Key = RewardKeys::Goal(state.GoalSeason, goal),
            .Coins = config.GoalCoins};
}
}

std::int32_t WeekOf(std::int32_t day, const LiveConfig& config)
{
    const std::int32_t seasonDay = day - SeasonPass::FirstDay(SeasonPass::IndexFor(day, config), config);
    return std::clamp(seasonDay / 7, 0, Weeks - 1);
}

std::int32_t TargetFor(GoalKind kind, std::int32_t week)
{
    switch (kind)
    {
    case GoalKind::LeagueRaces:
        return week + 5;
    case GoalKind::LeagueTopTwo:
    case GoalKind::Wins:
        return week / 2 + 3;
    case GoalKind::LeagueStars:
        return 2 * week + 12;
    case GoalKind::CupAttempts:
        return (week + 1) / 2 + 1;
    case GoalKind::PerfectLandings:
        return 3 * week + 15;
    case GoalKind::FriendlyRaces:
    case GoalKind::StoryStars:
    case GoalKind::UseAbilities:
        break;
    }
    return 2 * week + 8;
}

List ForSeason(std::int32_t season)
{
    constexpr std::array leagueKinds = {GoalKind::LeagueRaces, GoalKind::LeagueTopTwo, GoalKind::LeagueStars};
    constexpr std::array skillKinds = {GoalKind::UseAbilities, GoalKind::PerfectLandings, GoalKind::UseAbilities};
    List goals;
    auto next = goals.begin();
    std::int32_t week = 0;
    for (const Draws& draws : DrawsOf(season))
    {
        for (const GoalKind kind : {leagueKinds[static_cast<std::size_t>(draws.League)], GoalKind::CupAttempts,
                                    GoalKind::Wins, skillKinds[static_cast<std::size_t>(draws.Skill)]})
            *next++ = {kind, TargetFor(kind, week), week};
        ++week;
    }
    return goals;
}

std::int32_t RetiredSlots(std::int32_t season)
{
    std::int32_t slots = 0;
    std::int32_t week = 0;
    for (const Draws& draws : DrawsOf(season))
    {
        if (week % 2 == 0)
            slots |= GoalBit(week * PerWeek + 2);
        if (draws.Skill == 0)
            slots |= GoalBit(week * PerWeek + 3);
        ++week;
    }
    return slots;
}

void Sync(MetaState& state, std::int32_t season)
{
    if (state.GoalSeason == season && state.GoalProgress.size() == Count)
        return;
    state.GoalSeason = season;
    state.GoalProgress.assign(Count, 0);
    state.GoalClaimed = 0;
    state.GoalSwapped = 0;
}

std::int32_t Increment(const RaceSummary& race, GoalKind kind, std::int32_t leagueStars)
{
    if (!race.CountsOnline())
        return 0;
    switch (kind)
    {
    case GoalKind::LeagueRaces:
        return race.IsRated;
    // To be second of two is no feat.
    case GoalKind::LeagueTopTwo:
        return race.IsRated && race.HumanRank >= 1 && race.HumanRank <= 2 && race.HumanRank < race.Humans;
    case GoalKind::LeagueStars:
        return race.IsRated ? std::max(0, leagueStars) : 0;
    case GoalKind::CupAttempts:
        return race.IsCup;
    case GoalKind::Wins:
        return race.Won();
    case GoalKind::PerfectLandings:
        return std::max(0, race.PerfectLandings);
    case GoalKind::UseAbilities:
        return std::max(0, race.AbilitiesUsed);
    case GoalKind::FriendlyRaces: // no longer drawn
    case GoalKind::StoryStars:
        break;
    }
    return 0;
}

bool IsUnlocked(const GoalDef& goal, std::int32_t currentWeek)
{
    return currentWeek >= goal.Week;
}
bool IsClaimed(const MetaState& state, std::int32_t goal)
{
    return IsGoal(goal) && (state.GoalClaimed & GoalBit(goal)) != 0;
}
bool IsComplete(const MetaState& state, const List& goals, std::int32_t goal)
{
    return IsGoal(goal) && Lists::At(state.GoalProgress, goal) >= goals[static_cast<std::size_t>(goal)].Target;
}
std::int32_t ClaimableCount(const MetaState& state, const List& goals, std::int32_t currentWeek)
{
    std::int32_t count = 0;
    for (std::int32_t i = 0; i < Count; ++i)
        count += IsUnlocked(goals[static_cast<std::size_t>(i)], currentWeek) && !IsClaimed(state, i) &&
                 IsComplete(state, goals, i);
    return count;
}

void Apply(MetaState& state, const List& goals, std::int32_t currentWeek, const RaceSummary& race,
           std::int32_t leagueStars)
{
    for (std::int32_t i = 0; i < Count; ++i)
    {
        const GoalDef& goal = goals[static_cast<std::size_t>(i)];
        if (!IsUnlocked(goal, currentWeek) || IsClaimed(state, i))
            continue;
        std::int32_t& progress = Lists::Room(state.GoalProgress, i, Count);
        progress = std::min(goal.Target, SaturatingAdd(progress, Increment(race, goal.Kind, leagueStars)));
    }
}

bool Grant(MetaState& state, const List& goals, std::int32_t goal, Wallet& wallet, const LiveConfig& config,
           std::int32_t passFactor)
{
    if (IsClaimed(state, goal) || !IsComplete(state, goals, goal))
        return false;
    state.GoalClaimed |= GoalBit(goal);
    wallet.AddCoins(config.GoalCoins);
    SeasonPass::AddPoints(state, config.GoalPass, passFactor);
    return true;
}

bool TryClaim(MetaState& state, const List& goals, std::int32_t goal, std::int32_t currentWeek, Wallet& wallet,
              const LiveConfig& config, std::vector<RewardGrant>& grants, std::int32_t passFactor)
{
    if (!IsGoal(goal) || !IsUnlocked(goals[static_cast<std::size_t>(goal)], currentWeek) ||
        !Grant(state, goals, goal, wallet, config, passFactor))
        return false;
    grants.push_back(GrantOf(state, goal, config));
    return true;
}

std::int32_t ClaimCompleted(MetaState& state, const List& goals, std::int32_t currentWeek, Wallet& wallet,
                            const LiveConfig& config, std::vector<RewardGrant>& grants, std::int32_t passFactor)
{
    std::int32_t count = 0;
    for (std::int32_t i = 0; i < Count; ++i)
        count += TryClaim(state, goals, i, currentWeek, wallet, config, grants, passFactor);
    return count;
}
}
