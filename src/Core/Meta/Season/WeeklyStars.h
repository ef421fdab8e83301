#pragma once

#include <array>
#include <cstdint>
#include <vector>

namespace Tornik::Core::Meta
{
struct MetaState;
struct LiveConfig;

struct StarReward
{
    std::int32_t Threshold = 0;
    std::int32_t Coins = 0;
    std::int32_t Gems = 0;
    std::int32_t PassPoints = 0;
    std::int32_t Wheel = 0;

    bool operator==(const StarReward&) const = default;
};

// Stars for good places in rated races, counted by the week; two thresholds bring season points and a reward wheel.
namespace WeeklyStars
{
constexpr std::array<std::int32_t, 3> StarsByRank = {3, 2, 1}; // the last for all places behind
constexpr std::int32_t WheelSilver = 1;
constexpr std::int32_t WheelGold = 2;

void Sync(MetaState& state, std::int32_t week);
[[nodiscard]] std::int32_t StarsFor(std::int32_t rankAmongHumans, std::int32_t humans); // the last human gets none
[[nodiscard]] std::int32_t NextTarget(std::int32_t stars, const LiveConfig& config);
[[nodiscard]] StarReward RewardFor(std::int32_t threshold, const LiveConfig& config);
// Returns the rewards of the thresholds that these stars crossed.
std::vector<StarReward> Add(MetaState& state, std::int32_t week, std::int32_t stars, const LiveConfig& config);
}
}
