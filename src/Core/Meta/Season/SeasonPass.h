#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Core/Meta/Wallet/RewardGrant.h"

namespace Tornik::Core::Meta
{
struct MetaState;
struct LiveConfig;
class Wallet;

struct PassItem
{
    std::string_view Id;
    std::int32_t Coins = 0; // worth; pays for a duplicate
    std::int32_t Gems = 0;
};

// What a season wears and gives.
struct SeasonTheme
{
    std::int32_t World = 0;    // it is named after
    PassItem Mid;              // tier 10
    PassItem Late;             // tier 20
    PassItem Final;            // tier 30
    std::string_view Calendar; // an item of the login calendar
};

// What a tier of either track gives. Texts are empty where it gives none.
struct SeasonTierReward
{
    std::int32_t Coins = 0;
    std::int32_t Gems = 0;
    std::string CosmeticId{};
    std::string BadgeId{};
    bool Duplicate = false; // the cosmetic was owned and is paid in coins

    [[nodiscard]] RewardGrant ToGrant(std::string_view kind, std::string key) const
    {
        return {std::string(kind), std::move(key), CosmeticId, Coins, Gems};
    }
    bool operator==(const SeasonTierReward&) const = default;
};

struct PassStep
{
    std::int32_t Into = 0; // points
    std::int32_t Need = 0;

    bool operator==(const PassStep&) const = default;
};

// Numbers the seasons, and lets the player climb 30 tiers in each. Points beyond them fill bonus steps.
namespace SeasonPass
{
constexpr std::int32_t Tiers = 30;
constexpr std::int32_t BadgeTier = 1;
constexpr std::int32_t MidTier = 10;
constexpr std::int32_t LateTier = 20;
constexpr std::int32_t GemTierGems = 10;
constexpr std::int32_t FinalGems = 20;
constexpr std::int32_t BonusMax = 200; // steps
constexpr std::int32_t ThemeCount = 5;
constexpr std::array<SeasonTheme, ThemeCount> Themes = {{
    {1, {"Beanie_Red", 3000}, {"Goggles_Ski", 12000}, {"Halo_Gold", 35000}, "Medal_Snow"},
    {2, {"Lei_Flower", 3000}, {"Sunglasses_Ink", 3000}, {"Wings_Angel", 35000}, "Medal_Shell"},
    {3, {"Bandana_Red", 1000}, {"Viking_Steel", 12000}, {"Crown_Gold", 35000}, "Medal_Ember"},
    {4, {"Tie_Blue", 3000}, {"Monocle_Gold", 12000}, {"Cape_Red", 12000}, "Medal_Tulip"},
    {0, {"Cowboy_Brown", 3000}, {"Glasses_Star", 12000}, {"Jetpack_Red", 12000}, "Medal_Edelweiss"},
}};

[[nodiscard]] std::int32_t IndexFor(std::int32_t day, const LiveConfig& config);
[[nodiscard]] std::int32_t FirstDay(std::int32_t season, const LiveConfig& config);
[[nodiscard]] std::int32_t DaysLeft(std::int32_t day, const LiveConfig& config); // with the day itself

[[nodiscard]] std::int32_t ThemeIndex(std::int32_t season);
[[nodiscard]] const SeasonTheme& ThemeFor(std::int32_t season);
[[nodiscard]] std::array<std::string_view, ThemeCount> CalendarItems();
[[nodiscard]] bool IsCalendarItem(std::string_view id);
[[nodiscard]] const PassItem& ItemFor(std::int32_t season, std::string_view id);

void Reset(MetaState& state, std::int32_t season);
[[nodiscard]] std::int32_t TierPoints(const LiveConfig& config);
[[nodiscard]] std::int32_t Tier(const MetaState& state, const LiveConfig& config);
[[nodiscard]] PassStep IntoTier(const MetaState& state, const LiveConfig& config);
// The factor is that of the season's last week.
void AddRace(MetaState& state, bool won, const LiveConfig& config, std::int32_t factor);
void AddPoints(MetaState& state, std::int32_t points, std::int32_t factor);

[[nodiscard]] SeasonTierReward RewardFor(std::int32_t season, std::int32_t tier);
[[nodiscard]] SeasonTierReward Resolve(const MetaState& state, std::int32_t season,
                                       std::int32_t tier); // with duplicates
[[nodiscard]] bool IsClaimed(const MetaState& state, std::int32_t tier);
[[nodiscard]] bool CanClaim(const MetaState& state, std::int32_t tier, const LiveConfig& config);
std::optional<SeasonTierReward> TryClaim(MetaState& state, Wallet& wallet, std::int32_t tier, const LiveConfig& config);
SeasonTierReward Grant(MetaState& state, Wallet& wallet, std::int32_t tier); // without asking

// Both tracks claim, replace and pay alike.
[[nodiscard]] constexpr std::int32_t TierBit(std::int32_t tier)
{
    return 1 << (tier - 1);
}
[[nodiscard]] constexpr bool HasTier(std::int32_t claimed, std::int32_t tier)
{
    return tier >= 1 && tier <= Tiers && (claimed & TierBit(tier)) != 0;
}
[[nodiscard]] SeasonTierReward WithoutDuplicate(const MetaState& state, SeasonTierReward reward, std::int32_t worth);
void Pay(MetaState& state, Wallet& wallet, const SeasonTierReward& reward);

[[nodiscard]] std::int32_t BonusEarned(const MetaState& state, const LiveConfig& config);
[[nodiscard]] std::int32_t BonusPending(const MetaState& state, const LiveConfig& config);
std::int64_t ClaimBonus(MetaState& state, Wallet& wallet, const LiveConfig& config,
                        std::vector<RewardGrant>& grants); // coins
[[nodiscard]] std::int32_t ClaimableCount(const MetaState& state, const LiveConfig& config);
}
}
