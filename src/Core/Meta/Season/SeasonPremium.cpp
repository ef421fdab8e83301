/*
 * Runs the paid track beside the free one: it climbs with the same points but has its own rewards
 * and its own claimed mask. Owning a season is an id in the list of owned things, made of a prefix
 * and the season's number. Rewards can be claimed only where the season's theme has items, which
 * Ready tells. The end of a season also brings a catch-up factor and the sale of single tiers,
 * both worked out here.
 */
#include "Core/Meta/Season/SeasonPremium.h"

#include <algorithm>

#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Base/Text.h"
#include "Core/Meta/Profile/ProfileBadges.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/DayIndex.h"
#include "Core/Meta/Shop/Cosmetics.h"

namespace Tornik::Core::Meta::SeasonPremium
{
namespace
{
using ItemList = std::array<std::string_view, CosmeticTiers.size()>;

// The order matters: the item at index i belongs to the tier at index i of CosmeticTiers.
constexpr ItemList Coast = {"Neck_Starfish", "Back_Surfboard", "Glasses_Beach",     "Scooter_Wave",    "Hat_Straw",
                            "Hat_Crab",      "Back_Bucket",    "LighthouseBalloon", "Glasses_Snorkel", "JetSki"};
constexpr ItemList Volcano = {"Neck_Obsidian", "Back_Magma", "Glasses_Ash",  "Board_Ember",   "Hat_Miner",
                              "Hat_Horns",     "Neck_Ember", "SmokeBalloon", "Glasses_Visor", "Dragon"};
// One entry per theme index. The empty ones make Ready false, so seasons 1 and 2 have items, 3 to
// 5 have none, and season 6 is Coast again.
constexpr std::array<Items, SeasonPass::ThemeCount> ThemeItems = {Items(), Items(Coast), Items(Volcano), Items(),
                                                                  Items()};

constexpr std::array<std::int32_t, 4> CoinsByRarity = {300, 300, 1200, 3500};

std::int32_t CosmeticIndex(std::int32_t tier)
{
    return Lists::IndexOf(CosmeticTiers, tier);
}
}

std::string EntitlementId(std::int32_t season)
{
    return Format("{0}{1}", EntitlementPrefix, season);
}
bool IsEntitlement(std::string_view id)
{
    return id.starts_with(EntitlementPrefix);
}
bool Owns(const MetaState& state, std::int32_t season)
{
    // A negative season is never owned, whatever ids the save holds.
    return season >= 0 && Cosmetics::Owns(state, EntitlementId(season));
}
std::int32_t LatestOwned(const MetaState& state)
{
    std::int32_t latest = -1;
    for (const std::string& id : state.Owned)
    {
        if (!IsEntitlement(id))
            continue;
        const std::string_view digits = std::string_view(id).substr(EntitlementPrefix.size());
        // Only plain digits may follow the prefix, so a sign or other text is skipped. A number
        // that can't be parsed becomes -1 and leaves the result as it was.
        if (std::ranges::all_of(digits, [](char c) { return c >= '0' && c <= '9'; }))
            latest = std::max(latest, Text::ParseInt(digits).value_or(-1));
    }
    return latest;
}

Items ItemsFor(std::int32_t season)
{
    // Negative seasons are caught before ThemeIndex, which would wrap them onto a real theme: -4
    // would become 1, that is Coast.
    return season < 0 ? Items() : ThemeItems[static_cast<std::size_t>(SeasonPass::ThemeIndex(season))];
}
bool Ready(std::int32_t season)
{
    return !ItemsFor(season).empty();
}
std::vector<std::string_view> AllItems()
{
    std::vector<std::string_view> all;
    for (const Items items : ThemeItems)
        all.insert(all.end(), items.begin(), items.end());
    return all;
}
bool InSeason(std::int32_t season, std::string_view id)
{
    return Lists::Contains(ItemsFor(season), id);
}
std::int32_t TierOf(std::int32_t season, std::string_view id)
{
    const std::int32_t index = Lists::IndexOf(ItemsFor(season), id);
    // -1 stands for an item that isn't in this season.
    return index < 0 ? -1 : CosmeticTiers[static_cast<std::size_t>(index)];
}
bool IsPremiumItem(std::string_view id)
{
    return Lists::Contains(AllItems(), id);
}

std::int32_t RarityAt(std::int32_t index)
{
    // The last item is the rarest; before it, rarities 1 and 2 take turns. As duplicates, index 0
    // is worth 300 coins, index 1 is worth 1200 and the last 3500.
    if (index == static_cast<std::int32_t>(CosmeticTiers.size()) - 1)
        return 3;
    return index % 2 == 0 ? 1 : 2;
}
std::int32_t DuplicateCoins(std::int32_t rarity)
{
    return CoinsByRarity[static_cast<std::size_t>(std::clamp(rarity, 0, 3))];
}
std::int32_t DuplicateCoinsAt(std::int32_t tier)
{
    const std::int32_t index = CosmeticIndex(tier);
    // Tiers without a cosmetic have no duplicate to pay for.
    return index < 0 ? 0 : DuplicateCoins(RarityAt(index));
}
std::string BadgeFor(std::int32_t season)
{
    return ProfileBadges::SeasonPremiumBadge(std::max(0, season));
}

PremiumReward RewardFor(std::int32_t season, std::int32_t tier)
{
    PremiumReward reward;
    if (tier < 1 || tier > SeasonPass::Tiers)
        return reward;
    if (tier == 1)
    {
        reward.Coins = FirstTierCoins;
        reward.BadgeId = BadgeFor(season);
    }
    else if (const std::int32_t index = CosmeticIndex(tier); index >= 0)
    {
        // A cosmetic tier of a season without items stays empty; it doesn't fall back to coins.
        if (Ready(season))
            reward.CosmeticId = ItemsFor(season)[static_cast<std::size_t>(index)];
    }
    else if (Lists::Contains(GemTierList, tier))
        reward.Gems = TierGems;
    else
        reward.Coins = TierCoins;
    return reward;
}
PremiumReward Resolve(const MetaState& state, std::int32_t season, std::int32_t tier)
{
    // Leaves a reward as it is unless its cosmetic is owned, and then adds the coins of that
    // tier's rarity.
    return SeasonPass::WithoutDuplicate(state, RewardFor(season, tier), DuplicateCoinsAt(tier));
}

bool IsClaimed(const MetaState& state, std::int32_t tier)
{
    return SeasonPass::HasTier(state.PremiumClaimed, tier);
}
bool CanClaim(const MetaState& state, std::int32_t tier, const LiveConfig& config)
{
    // The season must be owned and have items; beyond that, the tier reached on the shared points
    // decides.
    return Ready(state.SeasonIndex) && Owns(state, state.SeasonIndex) && tier >= 1 &&
           SeasonPass::Tier(state, config) >= tier && !IsClaimed(state, tier);
}
std::optional<PremiumReward> TryClaim(MetaState& state, Wallet& wallet, std::int32_t tier, const LiveConfig& config)
{
    if (!CanClaim(state, tier, config))
        return {};
    return Grant(state, wallet, tier);
}
PremiumReward Grant(MetaState& state, Wallet& wallet, std::int32_t tier)
{
    // As on the free track, resolved before paying, so that a new item isn't taken for a
    // duplicate.
    const PremiumReward reward = Resolve(state, state.SeasonIndex, tier);
    state.PremiumClaimed |= SeasonPass::TierBit(tier);
    SeasonPass::Pay(state, wallet, reward);
    return reward;
}
std::int32_t ClaimableCount(const MetaState& state, const LiveConfig& config)
{
    std::int32_t count = 0;
    for (std::int32_t tier = 1; tier <= SeasonPass::Tiers; ++tier)
        count += CanClaim(state, tier, config);
    return count;
}

PremiumTotals Totals(std::int32_t season)
{
    PremiumTotals totals;
    for (std::int32_t tier = 1; tier <= SeasonPass::Tiers; ++tier)
    {
        // Taken from RewardFor and not Resolve, so the totals are the same for every player,
        // whatever they own.
        const PremiumReward reward = RewardFor(season, tier);
        totals.Gems += reward.Gems;
        totals.Coins += reward.Coins;
        totals.Cosmetics += !reward.CosmeticId.empty();
    }
    return totals;
}

bool FinalWeek(std::int32_t today, const LiveConfig& config)
{
    return SeasonPass::DaysLeft(today, config) <= CatchUpDays;
}
std::int32_t CatchUp(const MetaState& state, std::int32_t today, const LiveConfig& config)
{
    // Both must hold: the season is in its last days and the player is below the tier limit.
    // Otherwise the factor is 1, which changes nothing.
    return FinalWeek(today, config) && SeasonPass::Tier(state, config) < CatchUpBelowTier ? CatchUpFactor : 1;
}
bool CanBuyTier(const MetaState& state, std::int64_t nowMs, const LiveConfig& config)
{
    const std::int32_t today = DayIndex::FromUtc(nowMs);
    // DaysLeft counts today, so the sum is the first day after the season: on day 100 with 1 day
    // left, the end is the start of day 101. The sale closes once TierSaleEndMs or less remains
    // before that moment.
    const std::int64_t end = (std::int64_t{today} + SeasonPass::DaysLeft(today, config)) * Dates::DayMs;
    return FinalWeek(today, config) && end - nowMs > TierSaleEndMs &&
           SeasonPass::Tier(state, config) < SeasonPass::Tiers;
}
void AddBoughtTier(MetaState& state, const LiveConfig& config)
{
    // The purchase is counted even when the pass is already full and no points are added.
    state.TiersBought = SaturatingAdd(state.TiersBought, 1);
    if (SeasonPass::Tier(state, config) < SeasonPass::Tiers)
        SeasonPass::AddPoints(state, SeasonPass::TierPoints(config), 1);
}
}
