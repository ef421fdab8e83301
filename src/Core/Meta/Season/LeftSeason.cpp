/*
 * Keeps one record per season, so that a player can leave a season and come back to what was
 * there. GoTo stores the running pass and goals, clears them and loads the record of the season it
 * enters. Gifts and the asked tier are written into the same records, each time on top of a copy
 * from Find, so the other fields survive.
 */
#include "Core/Meta/Season/LeftSeason.h"

#include <algorithm>

#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/SeasonPass.h"
#include "Core/Meta/Season/WeeklyGoals.h"

namespace Tornik::Core::Meta::LeftSeasons
{
namespace
{
LeftSeason Find(const MetaState& state, std::int32_t season)
{
    const auto left = std::ranges::find(state.LeftSeasons, season, &LeftSeason::Season);
    return left == state.LeftSeasons.end() ? LeftSeason{.Season = season} : *left;
}

// The list stays sorted by season with no duplicates; upper_bound relies on that. With Most
// records held, one earlier than all of them is dropped as soon as it is inserted.
void Keep(MetaState& state, LeftSeason left)
{
    auto& all = state.LeftSeasons;
    std::erase_if(all, [&](const LeftSeason& other) { return other.Season == left.Season; });
    all.insert(std::ranges::upper_bound(all, left.Season, {}, &LeftSeason::Season), std::move(left));
    if (all.size() > Most)
        all.erase(all.begin());
}
}

void KeepGifts(MetaState& state)
{
    if (state.CalSeason < 0)
        return;
    LeftSeason left = Find(state, state.CalSeason);
    left.Gifts = state.CalGot;
    Keep(state, std::move(left));
}
std::int32_t GiftsOf(const MetaState& state, std::int32_t season)
{
    return Find(state, season).Gifts;
}

void GoTo(MetaState& state, std::int32_t season)
{
    if (state.SeasonIndex >= 0)
    {
        LeftSeason left = Find(state, state.SeasonIndex);
        left.Points = state.SeasonPoints;
        left.Claimed = state.SeasonClaimed;
        left.BonusClaimed = state.SeasonBonusClaimed;
        left.PremiumClaimed = state.PremiumClaimed;
        left.TiersBought = state.TiersBought;
        left.TierAsked = state.TierAsked;
        // Goals may still belong to another season; theirs mustn't land in this record.
        if (state.GoalSeason == left.Season)
        {
            left.GoalClaimed = state.GoalClaimed;
            left.GoalSwapped = state.GoalSwapped;
            left.GoalProgress = state.GoalProgress;
        }
        Keep(state, std::move(left));
    }

    const LeftSeason found = Find(state, season);
    SeasonPass::Reset(state, season);
    // Reset leaves TierAsked alone, so it has to be overwritten here, or the question would move
    // along to the new season.
    state.SeasonPoints = found.Points;
    state.SeasonClaimed = found.Claimed;
    state.SeasonBonusClaimed = found.BonusClaimed;
    state.PremiumClaimed = found.PremiumClaimed;
    state.TiersBought = found.TiersBought;
    state.TierAsked = found.TierAsked;
    WeeklyGoals::Sync(state, season);
    // A season without a record has an empty list here, and then what Sync set up stands.
    if (found.GoalProgress.size() != state.GoalProgress.size())
        return;
    state.GoalClaimed = found.GoalClaimed;
    state.GoalSwapped = found.GoalSwapped;
    state.GoalProgress = found.GoalProgress;
}

void AskTier(MetaState& state, std::int32_t season)
{
    if (season < 0)
        return;
    if (season == state.SeasonIndex)
    {
        state.TierAsked = true;
        return;
    }
    LeftSeason left = Find(state, season);
    left.TierAsked = true;
    Keep(state, std::move(left));
}

std::vector<std::int32_t> AskingTier(const MetaState& state)
{
    std::vector<std::int32_t> seasons;
    // For the current season the state's flag counts, as its record may be older.
    for (const LeftSeason& left : state.LeftSeasons)
        if (left.TierAsked && left.Season != state.SeasonIndex)
            seasons.push_back(left.Season);
    if (state.TierAsked)
        seasons.push_back(state.SeasonIndex);
    return seasons;
}
}
