#include "Core/Net/Rating.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"

namespace Tornik::Core::Net::Rating
{
namespace
{
std::int32_t PeriodIndex(std::int32_t dayIndex, std::int32_t epochDay, std::int32_t days)
{
    return FloorToInt((static_cast<double>(dayIndex) - epochDay) / std::max(1, days));
}
}

std::int32_t SeasonIndex(std::int32_t dayIndex, const Meta::LiveConfig& config)
{
    return PeriodIndex(dayIndex, config.SeasonEpochDay, config.SeasonDays);
}

std::int32_t EliteWindowIndex(std::int32_t dayIndex, const Meta::LiveConfig& config)
{
    return PeriodIndex(dayIndex, config.SeasonEpochDay, config.RatingSeasonDays);
}

std::int32_t SyncSeason(Meta::MetaState& state, std::int32_t seasonIndex, std::int32_t eliteWindow)
{
    constexpr std::int32_t seasonClock = 1; // a state with another value is from before the season clock
    if (state.LeagueClock == seasonClock && seasonIndex == state.RatingSeason)
    {
        if (eliteWindow != state.EliteWindow)
        {
            state.EliteWindow = eliteWindow;
            state.Rating = std::min(state.Rating, EliteFloor);
        }
        if (state.SeasonBestLeague < 0)
            state.SeasonBestLeague = LeagueOf(state.Rating);
        return -1;
    }

    std::int32_t ended = -1;
    if (state.LeagueClock == seasonClock && state.RatingSeason >= 0)
    {
        ended = std::max(state.SeasonBestLeague, LeagueOf(state.Rating));
        state.Rating = SeasonDrop(state.Rating);
    }
    state.LeagueClock = seasonClock;
    state.RatingSeason = seasonIndex;
    state.EliteWindow = eliteWindow;
    state.SeasonBestLeague = LeagueOf(state.Rating);
    return ended;
}
}
