#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>

namespace Tornik::Core::Meta
{
struct MetaState;

enum class AdKind : std::uint8_t
{
    Road = 0,    // coins, coins, coins, coins, gems
    Double = 1,  // a race's reward
    Refresh = 2, // an offer
    Swap = 3     // a goal
};

// Ads watched on a day.
struct AdCounts
{
    std::int32_t Day = 0;
    std::int32_t Road = 0;
    std::int32_t Double = 0;
    std::int32_t Refresh = 0;
    std::int32_t Swap = 0;

    [[nodiscard]] std::int32_t Of(AdKind kind) const;
    bool operator==(const AdCounts&) const = default;
};

// Rewarded ads: how many a day, and what the road pays.
namespace AdRules
{
constexpr std::int32_t DoubleCap = 5;
constexpr std::int32_t RefreshCap = 1;
constexpr std::int32_t SwapCap = 1;
constexpr std::int32_t DailyCap = 12;
constexpr std::int32_t RoadSteps = 5;
constexpr std::int32_t RoadGems = 5;
constexpr std::array<std::int32_t, 4> RoadCoins = {50, 75, 100, 125};

struct Reward
{
    std::int32_t Coins = 0;
    std::int32_t Gems = 0;

    bool operator==(const Reward&) const = default;
};

[[nodiscard]] std::optional<AdKind> TryParse(std::string_view wire);
[[nodiscard]] std::string_view Wire(AdKind kind);
[[nodiscard]] std::int32_t Cap(AdKind kind);
[[nodiscard]] Reward RoadReward(std::int32_t watchedToday); // of the next one
[[nodiscard]] std::int32_t Left(const AdCounts& counts, AdKind kind, std::int32_t today);
[[nodiscard]] bool Eligible(const MetaState& state);
}
}
