#include "Core/Meta/Season/WeeklyStars.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"

namespace Tornik::Core::Meta::WeeklyStars
{
void Sync(MetaState& state, std::int32_t week)
{
    if (state.LeagueStarWeek == week)
        return;
    state.LeagueStarWeek = week;
    state.LeagueStars = 0;
    state.LeagueStarClaimed = 0;
}

std::int32_t StarsFor(std::int32_t rankAmongHumans, std::int32_t humans)
{
    if (rankAmongHumans < 1 || rankAmongHumans >= humans)
        return 0;
    return StarsByRank[std::min(StarsByRank.size(), static_cast<std::size_t>(rankAmongHumans)) - 1];
}

std::int32_t NextTarget(std::int32_t stars, const LiveConfig& config)
{
    return stars < config.LeagueStarLow ? config.LeagueStarLow : config.LeagueStarHigh;
}

StarReward RewardFor(std::int32_t threshold, const LiveConfig& config)
{
    if (threshold < config.LeagueStarHigh)
        return {config.LeagueStarLow, 0, 0, config.LeagueStarLowPass, WheelSilver};
    return {config.LeagueStarHigh, 0, 0, config.LeagueStarHighPass, WheelGold};
}

std::vector<StarReward> Add(MetaState& state, std::int32_t week, std::int32_t stars, const LiveConfig& config)
{
    Sync(state, week);
    std::vector<StarReward> crossed;
    if (stars <= 0)
        return crossed;
    state.LeagueStars = SaturatingAdd(state.LeagueStars, stars);
    std::int32_t flag = 1;
    for (const std::int32_t threshold : {config.LeagueStarLow, config.LeagueStarHigh})
    {
        if (state.LeagueStars >= threshold && (state.LeagueStarClaimed & flag) == 0)
        {
            state.LeagueStarClaimed |= flag;
            crossed.push_back(RewardFor(threshold, config));
        }
        flag <<= 1;
    }
    return crossed;
}
}
