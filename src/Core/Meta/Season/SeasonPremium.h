#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Dates.h"
#include "Core/Meta/Season/SeasonPass.h"

namespace Tornik::Core::Meta
{
using PremiumReward = SeasonTierReward;

struct PremiumTotals
{
    std::int32_t Gems = 0;
    std::int32_t Coins = 0;
    std::int32_t Cosmetics = 0;

    bool operator==(const PremiumTotals&) const = default;
};

// The pass's second track, for who owns the season's marker; only some themes have one. And the season's last week, in
// which everybody catches up faster and can buy tiers.
namespace SeasonPremium
{
constexpr std::string_view EntitlementPrefix = "Pass_S";
constexpr std::int32_t FirstTierCoins = 200;
constexpr std::int32_t TierCoins = 200;
constexpr std::int32_t TierGems = 25;
constexpr std::int32_t TierBuyGems = 150;
constexpr std::int64_t TierSaleEndMs = 10 * Dates::MinuteMs; // before the season's end: what is bought must still count
constexpr std::int32_t CatchUpDays = 7;
constexpr std::int32_t CatchUpBelowTier = 20;
constexpr std::int32_t CatchUpFactor = 2;
constexpr std::array<std::int32_t, 10> CosmeticTiers = {4, 7, 10, 13, 15, 18, 21, 24, 27, 30};
constexpr std::array<std::int32_t, 10> GemTierList = {2, 5, 8, 11, 14, 17, 20, 23, 26, 29};
using Items = std::span<const std::string_view>; // by position in CosmeticTiers; empty for a theme without the track

[[nodiscard]] std::string EntitlementId(std::int32_t season);
[[nodiscard]] bool IsEntitlement(std::string_view id);
[[nodiscard]] bool Owns(const MetaState& state, std::int32_t season);
[[nodiscard]] std::int32_t LatestOwned(const MetaState& state); // season; -1 without one

[[nodiscard]] Items ItemsFor(std::int32_t season);
[[nodiscard]] bool Ready(std::int32_t season); // it has the track
[[nodiscard]] std::vector<std::string_view> AllItems();
[[nodiscard]] bool InSeason(std::int32_t season, std::string_view id);
[[nodiscard]] std::int32_t TierOf(std::int32_t season, std::string_view id); // -1 without one
[[nodiscard]] bool IsPremiumItem(std::string_view id);

[[nodiscard]] std::int32_t RarityAt(std::int32_t index);
[[nodiscard]] std::int32_t DuplicateCoins(std::int32_t rarity);
[[nodiscard]] std::int32_t DuplicateCoinsAt(std::int32_t tier);
[[nodiscard]] std::string BadgeFor(std::int32_t season);

[[nodiscard]] PremiumReward RewardFor(std::int32_t season, std::int32_t tier);
[[nodiscard]] PremiumReward Resolve(const MetaState& state, std::int32_t season, std::int32_t tier);
[[nodiscard]] bool IsClaimed(const MetaState& state, std::int32_t tier);
[[nodiscard]] bool CanClaim(const MetaState& state, std::int32_t tier, const LiveConfig& config);
std::optional<PremiumReward> TryClaim(MetaState& state, Wallet& wallet, std::int32_t tier, const LiveConfig& config);
PremiumReward Grant(MetaState& state, Wallet& wallet, std::int32_t tier); // without asking
[[nodiscard]] std::int32_t ClaimableCount(const MetaState& state, const LiveConfig& config);
[[nodiscard]] PremiumTotals Totals(std::int32_t season);

[[nodiscard]] bool FinalWeek(std::int32_t today, const LiveConfig& config);
[[nodiscard]] std::int32_t CatchUp(const MetaState& state, std::int32_t today, const LiveConfig& config); // factor
[[nodiscard]] bool CanBuyTier(const MetaState& state, std::int64_t nowMs, const LiveConfig& config);
void AddBoughtTier(MetaState& state, const LiveConfig& config);
}
}
