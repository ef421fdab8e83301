/*
 * Orders the board of a weekly cup group and carries its reward from the end of the week to the
 * payout. Roll moves an ended week into the pending fields, RewardDue tells whether that week
 * still waits, and Grant pays it and clears them. CupRewardWeek holds the last week paid, which is
 * what keeps a week from paying twice.
 */
#include "Core/Meta/Cups/CupGroups.h"

#include <algorithm>
#include <array>

#include "Base/Text.h"
#include "Core/Meta/Profile/ProfileBadges.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Wallet/Wallet.h"

namespace Tornik::Core::Meta::CupGroups
{
void Sort(std::vector<CupEntry>& entries)
{
    // Fewer ticks lead. Equal times are settled by id, so entries with different ids have one
    // order however they arrived.
    std::ranges::stable_sort(entries, [](const CupEntry& a, const CupEntry& b)
                             { return a.Ticks != b.Ticks ? a.Ticks < b.Ticks : Text::Compare16(a.Id, b.Id) < 0; });
}

std::int32_t RankOf(const std::vector<CupEntry>& sorted, std::string_view id)
{
    return id.empty() ? 0 : Lists::IndexOf(sorted, id, &CupEntry::Id) + 1;
}

CupRankReward RewardFor(std::int32_t rank, std::int32_t week, const LiveConfig& config)
{
    const std::array podium = {config.CupRank1Gems, config.CupRank2Gems, config.CupRank3Gems};
    // The range check also keeps rank - 1 inside the podium array. Rank 0, a player not on the
    // board, falls through to a reward without gems, coins or badge.
    if (rank >= 1 && rank <= 3)
        return {rank, podium[static_cast<std::size_t>(rank - 1)], 0, ProfileBadges::CupPodium(week, rank)};
    return {rank, 0, rank >= 4 && rank <= 10 ? config.CupTop10Coins : 0, {}};
}

void Roll(MetaState& state, std::int32_t currentWeek)
{
    if (state.CupGroupWeek < 0 || state.CupGroupWeek >= currentWeek)
        return;
    if (state.CupGroup >= 0 && state.CupRewardWeek < state.CupGroupWeek)
    {
        state.CupPendWeek = state.CupGroupWeek;
        state.CupPendGroup = state.CupGroup;
        state.CupPendLeague = state.CupGroupLeague;
    }
    state.CupGroupWeek = -1;
    state.CupGroup = -1;
    state.CupSubmittedTicks = -1;
}

bool RewardDue(const MetaState& state, std::int32_t currentWeek)
{
    return state.CupPendGroup >= 0 && state.CupPendWeek >= 0 && state.CupPendWeek < currentWeek &&
           state.CupRewardWeek < state.CupPendWeek;
}

CupRankReward Grant(MetaState& state, Wallet& wallet, std::int32_t rank, const LiveConfig& config)
{
    // Worked out before CupPendWeek is cleared, because the podium badge is made from that week.
    const CupRankReward reward = RewardFor(rank, state.CupPendWeek, config);
    state.CupRewardWeek = state.CupPendWeek;
    state.CupPendWeek = -1;
    state.CupPendGroup = -1;
    wallet.AddGems(reward.Gems);
    wallet.AddCoins(reward.Coins);
    ProfileBadges::Grant(state, reward.Badge);
    return reward;
}
}
