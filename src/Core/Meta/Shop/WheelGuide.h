#pragma once

#include <cstdint>
#include <vector>

namespace Tornik::Core::Meta
{
struct LiveConfig;

struct RankRange
{
    std::int32_t First = 0; // 0 and 0 for no rank
    std::int32_t Last = 0;

    bool operator==(const RankRange&) const = default;
};

// How wheels of a tier are won.
namespace WheelGuide
{
[[nodiscard]] std::int32_t SeasonTier(std::int32_t bestLeague);
[[nodiscard]] std::vector<std::int32_t> SeasonLeagues(std::int32_t tier);
[[nodiscard]] std::int32_t LeagueStars(std::int32_t tier, const LiveConfig& config); // of one week; 0 for no such way
[[nodiscard]] RankRange CupRanks(std::int32_t tier, std::int32_t size);
[[nodiscard]] std::int32_t EliteTop(std::int32_t tier); // the last elite rank that wins one; 0 for none
}
}
