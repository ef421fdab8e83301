/*
 * Numbers the seasons from the calendar day and runs the free track of the pass. Points are the
 * one source of progress: Tier, IntoTier and BonusEarned are all derived from them and the config,
 * and only claims are saved, as a mask for the tiers and a count for the bonus steps. A claim goes
 * through CanClaim, Resolve and Pay, and the helpers for duplicates and payment are shared with
 * the premium track.
 */
#include "Core/Meta/Season/SeasonPass.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Core/Meta/Profile/ProfileBadges.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Shop/Shop.h"
#include "Core/Meta/Wallet/RewardKeys.h"
#include "Core/Meta/Wallet/Wallet.h"

namespace Tornik::Core::Meta::SeasonPass
{
namespace
{
std::int64_t Days(const LiveConfig& config)
{
    // At least 1, as it is divided by.
    return std::max(1, config.SeasonDays);
}
std::int64_t PointsOfAllTiers(const LiveConfig& config)
{
    return std::int64_t{Tiers} * TierPoints(config);
}
std::int32_t BonusPoints(const LiveConfig& config)
{
    return std::max(1, config.SeasonBonusPoints);
}

void Gain(MetaState& state, std::int64_t points, std::int32_t factor)
{
    // Multiplied in 64 bits and then saturated, so large gains stop at the limit instead of
    // wrapping. A factor below 1 counts as 1.
    state.SeasonPoints = Saturate<std::int32_t>(state.SeasonPoints + points * std::max(1, factor));
}
}

std::int32_t IndexFor(std::int32_t day, const LiveConfig& config)
{
    // Rounds down, so days before the epoch get negative seasons: with 28 days and epoch 100, day
    // 99 is season -1 and day 128 is season 1.
    return Saturate<std::int32_t>(FloorDivide(std::int64_t{day} - config.SeasonEpochDay, Days(config)));
}
std::int32_t FirstDay(std::int32_t season, const LiveConfig& config)
{
    return Saturate<std::int32_t>(config.SeasonEpochDay + season * Days(config));
}
std::int32_t DaysLeft(std::int32_t day, const LiveConfig& config)
{
    // Counts the day itself: 28 on the first day of such a season, 1 on the last.
    return Saturate<std::int32_t>(Days(config) -
                                  FloorRemainder(std::int64_t{day} - config.SeasonEpochDay, Days(config)));
}

std::int32_t ThemeIndex(std::int32_t season)
{
    // Stays within 0 to 4 for negative seasons too: -1 gives 4.
    return FloorRemainder(season, ThemeCount);
}
const SeasonTheme& ThemeFor(std::int32_t season)
{
    return Themes[static_cast<std::size_t>(ThemeIndex(season))];
}
std::array<std::string_view, ThemeCount> CalendarItems()
{
    std::array<std::string_view, ThemeCount> items;
    std::ranges::transform(Themes, items.begin(), &SeasonTheme::Calendar);
    return items;
}
bool IsCalendarItem(std::string_view id)
{
    return std::ranges::find(Themes, id, &SeasonTheme::Calendar) != Themes.end();
}
const PassItem& ItemFor(std::int32_t season, std::string_view id)
{
    const SeasonTheme& theme = ThemeFor(season);
    // Any id that is neither Mid nor Late gets the final item, even an empty one.
    if (theme.Mid.Id == id)
        return theme.Mid;
    return theme.Late.Id == id ? theme.Late : theme.Final;
}

void Reset(MetaState& state, std::int32_t season)
{
    // TierAsked and the goals aren't touched; whoever changes the season sees to them.
    state.SeasonIndex = season;
    state.SeasonPoints = 0;
    state.SeasonClaimed = 0;
    state.SeasonBonusClaimed = 0;
    state.PremiumClaimed = 0;
    state.TiersBought = 0;
}

std::int32_t TierPoints(const LiveConfig& config)
{
    return std::max(1, config.SeasonTierPoints);
}
std::int32_t Tier(const MetaState& state, const LiveConfig& config)
{
    return std::min(Tiers, std::max(0, state.SeasonPoints) / TierPoints(config));
}
PassStep IntoTier(const MetaState& state, const LiveConfig& config)
{
    // With 100 points a tier and 50 a bonus step, 250 points are 50 of 100 into a tier. All tiers
    // take 3000, so 3120 points are 20 of 50 into a bonus step.
    const std::int64_t beyond = state.SeasonPoints - PointsOfAllTiers(config);
    if (beyond < 0)
        return {std::max(0, state.SeasonPoints) % TierPoints(config), TierPoints(config)};
    return {static_cast<std::int32_t>(beyond % BonusPoints(config)), BonusPoints(config)};
}

void AddRace(MetaState& state, bool won, const LiveConfig& config, std::int32_t factor)
{
    Gain(state, std::int64_t{config.SeasonRacePoints} + (won ? config.SeasonWinPoints : 0), factor);
}
void AddPoints(MetaState& state, std::int32_t points, std::int32_t factor)
{
    Gain(state, std::max(0, points), factor);
}

SeasonTierReward RewardFor(std::int32_t season, std::int32_t tier)
{
    const SeasonTheme& theme = ThemeFor(season);
    SeasonTierReward reward;
    // Tiers 10, 20 and 30 are multiples of 5 as well, so they must be asked for before the gem
    // tiers. That leaves gems for 5, 15 and 25, and coins for the rest: tier 7 gives 30 + 21 = 51.
    if (tier == MidTier)
        reward.CosmeticId = theme.Mid.Id;
    else if (tier == LateTier)
        reward.CosmeticId = theme.Late.Id;
    else if (tier == BadgeTier)
        reward.BadgeId = ProfileBadges::SeasonPassBadge(std::max(0, season));
    else if (tier >= Tiers)
    {
        reward.CosmeticId = theme.Final.Id;
        reward.Gems = FinalGems;
    }
    else if (tier % 5 == 0)
        reward.Gems = GemTierGems;
    else
        reward.Coins = 30 + 3 * tier;
    return reward;
}

SeasonTierReward WithoutDuplicate(const MetaState& state, SeasonTierReward reward, std::int32_t worth)
{
    if (!Cosmetics::Owns(state, reward.CosmeticId))
        return reward;
    // Without its id the item isn't granted again; its worth comes on top of the tier's own coins.
    reward.CosmeticId.clear();
    reward.Duplicate = true;
    reward.Coins += worth;
    return reward;
}
SeasonTierReward Resolve(const MetaState& state, std::int32_t season, std::int32_t tier)
{
    const SeasonTierReward reward = RewardFor(season, tier);
    const PassItem& item = ItemFor(season, reward.CosmeticId);
    return WithoutDuplicate(state, reward, Shop::DuplicateCoins(item.Coins, item.Gems));
}

bool IsClaimed(const MetaState& state, std::int32_t tier)
{
    return HasTier(state.SeasonClaimed, tier);
}
bool CanClaim(const MetaState& state, std::int32_t tier, const LiveConfig& config)
{
    return tier >= 1 && Tier(state, config) >= tier && !IsClaimed(state, tier);
}
std::optional<SeasonTierReward> TryClaim(MetaState& state, Wallet& wallet, std::int32_t tier, const LiveConfig& config)
{
    if (!CanClaim(state, tier, config))
        return {};
    return Grant(state, wallet, tier);
}

void Pay(MetaState& state, Wallet& wallet, const SeasonTierReward& reward)
{
    wallet.AddCoins(reward.Coins);
    wallet.AddGems(reward.Gems);
    Cosmetics::Grant(state, reward.CosmeticId);
    ProfileBadges::Grant(state, reward.BadgeId);
}
SeasonTierReward Grant(MetaState& state, Wallet& wallet, std::int32_t tier)
{
    // Must be resolved before paying: once the cosmetic is granted, it would look like a
    // duplicate. Nothing here checks the tier or its claim, so callers do, and the tier must lie
    // within 1 to 30 for TierBit.
    const SeasonTierReward reward = Resolve(state, state.SeasonIndex, tier);
    state.SeasonClaimed |= TierBit(tier);
    Pay(state, wallet, reward);
    return reward;
}

std::int32_t BonusEarned(const MetaState& state, const LiveConfig& config)
{
    const std::int64_t beyond = state.SeasonPoints - PointsOfAllTiers(config);
    return static_cast<std::int32_t>(std::clamp<std::int64_t>(beyond / BonusPoints(config), 0, BonusMax));
}
std::int32_t BonusPending(const MetaState& state, const LiveConfig& config)
{
    // Never negative, even if a changed config makes fewer steps earned than were already claimed.
    return std::max(0, BonusEarned(state, config) - std::max(0, state.SeasonBonusClaimed));
}
std::int64_t ClaimBonus(MetaState& state, Wallet& wallet, const LiveConfig& config, std::vector<RewardGrant>& grants)
{
    const std::int64_t coins = std::max(0, config.SeasonBonusCoins);
    // Taken once before the loop, since each claim lowers what is pending. With 5 earned and 2
    // claimed, the grants get the keys of steps 3, 4 and 5, and the wallet is paid once for all
    // three.
    const std::int32_t steps = BonusPending(state, config);
    for (std::int32_t i = 0; i < steps; ++i)
    {
        state.SeasonBonusClaimed = std::max(0, state.SeasonBonusClaimed) + 1;
        grants.push_back({.Kind = std::string(ClaimKinds::PassBonus),
                          .Key = RewardKeys::PassBonus(state.SeasonIndex, state.SeasonBonusClaimed),
                          .Coins = coins});
    }
    wallet.AddCoins(steps * coins);
    return steps * coins;
}

std::int32_t ClaimableCount(const MetaState& state, const LiveConfig& config)
{
    std::int32_t count = BonusPending(state, config);
    for (std::int32_t tier = 1; tier <= Tiers; ++tier)
        count += CanClaim(state, tier, config);
    return count;
}
}
