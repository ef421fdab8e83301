#pragma once

#include <array>
#include <cstdint>

#include "Core/Meta/Profile/RaceSummary.h"

namespace Tornik::Core::Meta
{
struct MetaState;
struct LiveConfig;

struct RewardBreakdown
{
    std::int32_t RankCoins = 0;
    std::int32_t StarCoins = 0;
    bool Half = false;

    [[nodiscard]] std::int32_t Total() const { return RankCoins + StarCoins; }
    bool operator==(const RewardBreakdown&) const = default;
};

// The coins that a race pays: for new stars in the story, for the place elsewhere.
namespace RaceRewards
{
constexpr std::array<std::int32_t, 4> RankCoins = {25, 18, 13, 10}; // the last for all places behind
constexpr std::int32_t DnfCoins = 5;
constexpr std::int32_t StarCoinEach = 10;

[[nodiscard]] RewardBreakdown Compute(const RaceSummary& race);
[[nodiscard]] std::int32_t PlaceCoins(bool finished, std::int32_t rank, bool half);
}

// Rated races pay in full so many times a day, and half from then on.
namespace LeagueDay
{
[[nodiscard]] std::int32_t Count(const MetaState& state, std::int32_t today);
[[nodiscard]] std::int32_t FullLeft(const MetaState& state, std::int32_t today, const LiveConfig& config);
bool Record(MetaState& state, std::int32_t today, const LiveConfig& config); // true for a race that pays in full
}
}
