/*
 * Answers, for each tier, what wins a wheel of it: the season's best league, the week's league
 * stars, a cup rank or an elite rank. Apart from the league table, thresholds come from LiveConfig
 * and LiveCup.
 */
#include "Core/Meta/Shop/WheelGuide.h"

#include <algorithm>
#include <array>

#include "Core/Meta/Cups/LiveCup.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Shop/RewardWheel.h"

namespace Tornik::Core::Meta::WheelGuide
{
namespace
{
using RewardWheel::Bronze, RewardWheel::Silver, RewardWheel::Gold, RewardWheel::Legend;

constexpr std::array<std::int32_t, 6> TierOfLeague = {Bronze, Bronze, Silver, Gold, Gold, Legend};
}

std::int32_t SeasonTier(std::int32_t bestLeague)
{
    // Leagues outside the table count as its nearest end: -1 gives Bronze and 9 gives Legend.
    return TierOfLeague[static_cast<std::size_t>(
        std::clamp(bestLeague, 0, static_cast<std::int32_t>(TierOfLeague.size()) - 1))];
}

std::vector<std::int32_t> SeasonLeagues(std::int32_t tier)
{
    std::vector<std::int32_t> leagues;
    for (std::int32_t league = 0; league < static_cast<std::int32_t>(TierOfLeague.size()); ++league)
        if (SeasonTier(league) == tier)
            leagues.push_back(league);
    return leagues;
}

std::int32_t LeagueStars(std::int32_t tier, const LiveConfig& config)
{
    // Silver has a threshold of its own only below Gold's: 10 and 20 give Silver 10 and Gold 20,
    // but 20 and 15 give Silver 0 and Gold 20.
    if (tier == Silver)
        return config.LeagueStarLow < config.LeagueStarHigh ? config.LeagueStarLow : 0;
    return tier == Gold ? std::max(config.LeagueStarLow, config.LeagueStarHigh) : 0;
}

RankRange CupRanks(std::int32_t tier, std::int32_t size)
{
    if (tier < Bronze || tier > Legend)
        return {};
    // A tier starts right after the last rank of the tier above: if Gold ended at 10 and Silver at
    // 30, Silver would be 11 to 30. When nothing is left between them, the range is empty.
    const RankRange ranks{LiveCup::LastRankOf(tier + 1, size) + 1, LiveCup::LastRankOf(tier, size)};
    return ranks.First <= ranks.Last ? ranks : RankRange();
}

std::int32_t EliteTop(std::int32_t tier)
{
    return tier == Legend ? 100 : 0;
}
}
