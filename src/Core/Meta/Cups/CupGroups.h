#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Tornik::Core::Meta
{
struct MetaState;
struct LiveConfig;
class Wallet;

// A line of a group's board.
struct CupEntry
{
    std::string Id; // account
    std::string Nick;
    std::int32_t Element = 0; // character
    std::int32_t Ticks = 0;   // best time
};

struct CupRankReward
{
    std::int32_t Rank = 0;
    std::int32_t Gems = 0;
    std::int32_t Coins = 0;
    std::string Badge; // empty without one
};

// The weekly cup is ranked in groups of players of one league. A group's reward waits from the end of its week until
// its board was read; every week pays once.
namespace CupGroups
{
constexpr std::int32_t GroupSize = 30;
constexpr std::int32_t MinTicks = 600; // 10 seconds
constexpr std::int32_t MaxTicks = 60000;

[[nodiscard]] constexpr bool ValidTicks(std::int32_t ticks)
{
    return ticks >= MinTicks && ticks <= MaxTicks;
}
void Sort(std::vector<CupEntry>& entries);
[[nodiscard]] std::int32_t RankOf(const std::vector<CupEntry>& sorted,
                                  std::string_view id); // from 1; 0 without the entry
[[nodiscard]] CupRankReward RewardFor(std::int32_t rank, std::int32_t week, const LiveConfig& config);

void Roll(MetaState& state, std::int32_t currentWeek);
[[nodiscard]] bool RewardDue(const MetaState& state, std::int32_t currentWeek);
CupRankReward Grant(MetaState& state, Wallet& wallet, std::int32_t rank, const LiveConfig& config);
}
}
