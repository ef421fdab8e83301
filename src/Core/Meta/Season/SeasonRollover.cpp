#include "Core/Meta/Season/SeasonRollover.h"

#include <algorithm>

#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Save/SaveLimits.h"
#include "Core/Meta/Season/GoalSwaps.h"
#include "Core/Meta/Season/SeasonPremium.h"
#include "Core/Meta/Wallet/RewardKeys.h"
#include "Core/Meta/Wallet/Wallet.h"

namespace Tornik::Core::Meta::SeasonRollover
{
namespace
{
struct Recap
{
    std::int32_t Rewards = 0;
    std::int64_t Coins = 0;
    std::int64_t Gems = 0;
    std::vector<std::string> Items;

    void Add(const SeasonTierReward& reward)
    {
        ++Rewards;
        Coins += reward.Coins;
        Gems += reward.Gems;
        for (const std::string& id : {reward.CosmeticId, reward.BadgeId})
            if (!id.empty())
                Items.push_back(id);
    }
};
}

bool Apply(MetaState& state, std::int32_t season, Wallet& wallet, const LiveConfig& config,
           std::vector<RewardGrant>& grants)
{
    if (state.SeasonIndex >= season)
        return false;
    if (state.SeasonIndex >= 0)
        Close(state, state.SeasonIndex, wallet, config, grants);
    LeftSeasons::GoTo(state, season);
    return true;
}

void Close(MetaState& state, std::int32_t season, Wallet& wallet, const LiveConfig& config,
           std::vector<RewardGrant>& grants)
{
    Recap recap;
    if (state.PassRecapSeason >= season) // what came late is told with the rest, which the player hasn't seen yet
        recap = {std::clamp(state.PassRecapRewards, 0, SaveLimits::Most), Wallet::Clamp(state.PassRecapCoins),
                 Wallet::Clamp(state.PassRecapGems), state.PassRecapItems};
    // The goals first: their points may lift the tier.
    if (state.GoalSeason == season && state.GoalProgress.size() == WeeklyGoals::Count)
    {
        const std::int32_t goals = WeeklyGoals::ClaimCompleted(state, GoalSwaps::ForPlayer(state, season),
                                                               WeeklyGoals::Weeks, wallet, config, grants, 1);
        recap.Rewards += goals;
        recap.Coins += std::int64_t{goals} * config.GoalCoins;
    }

    const std::int32_t reached = SeasonPass::Tier(state, config);
    for (std::int32_t tier = 1; tier <= reached; ++tier)
    {
        if (SeasonPass::IsClaimed(state, tier))
            continue;
        const SeasonTierReward reward = SeasonPass::Grant(state, wallet, tier);
        grants.push_back(reward.ToGrant(ClaimKinds::Pass, RewardKeys::Pass(season, tier)));
        recap.Add(reward);
    }
    for (std::int32_t tier = 1; tier <= reached && SeasonPremium::Owns(state, season); ++tier)
    {
        if (SeasonPremium::IsClaimed(state, tier))
            continue;
        const PremiumReward reward = SeasonPremium::Grant(state, wallet, tier);
        grants.push_back(reward.ToGrant(ClaimKinds::PassPremium, RewardKeys::PassPremium(season, tier)));
        recap.Add(reward);
    }
    const std::int32_t bonuses = SeasonPass::BonusPending(state, config);
    if (const std::int64_t coins = SeasonPass::ClaimBonus(state, wallet, config, grants); coins > 0)
    {
        recap.Rewards += bonuses;
        recap.Coins += coins;
    }

    if (reached == 0 && recap.Rewards == 0)
        return;
    if (state.PassRecapSeason <= season)
    {
        state.PassRecapSeason = season;
        state.PassRecapTier = reached;
    }
    state.PassRecapRewards = recap.Rewards;
    state.PassRecapCoins = recap.Coins;
    state.PassRecapGems = recap.Gems;
    state.PassRecapItems = std::move(recap.Items);
}

bool HasRecap(const MetaState& state)
{
    return state.PassRecapSeason >= 0;
}
void ClearRecap(MetaState& state)
{
    state.PassRecapSeason = -1;
    state.PassRecapTier = 0;
    state.PassRecapRewards = 0;
    state.PassRecapCoins = 0;
    state.PassRecapGems = 0;
    state.PassRecapItems.clear();
}
}
