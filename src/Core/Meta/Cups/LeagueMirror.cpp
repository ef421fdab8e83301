/*
 * Replaces the device's league numbers with the backend's and reports what the player should hear
 * of: the best league of an ended season, or points lost to penalties. Apply compares old and new
 * before it copies, since the copy wipes out the old values.
 */
#include "Core/Meta/Cups/LeagueMirror.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Core/Meta/Cups/EliteRanks.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Save/SaveLimits.h"
#include "Core/Net/Rating.h"

namespace Tornik::Core::Meta::LeagueMirror
{
std::int32_t Apply(MetaState& state, const LeagueCore& core, std::int32_t eliteWindow)
{
    // The old window has to roll before its number is overwritten, or its reward would never
    // become pending.
    if (state.ElitePublishedWindow < eliteWindow)
    {
        EliteRanks::Roll(state, eliteWindow);
        state.ElitePublishedWindow = eliteWindow;
        state.ElitePublishedRating = core.Rating;
    }
    const bool seasonEnded = state.LeagueClock == 1 && state.RatingSeason >= 0 && core.Season > state.RatingSeason;
    // The league of the last rating counts as well, in case it is above the saved best: best 2
    // with a rating in league 3 gives 3.
    const std::int32_t ended = seasonEnded ? std::max(state.SeasonBestLeague, Net::Rating::LeagueOf(state.Rating)) : -1;

    state.Rating = core.Rating;
    state.RatedRaces = core.Rated;
    state.SeasonBestLeague = core.Best;
    state.RatingSeason = core.Season;
    state.EliteWindow = core.Window;
    state.LeagueClock = core.Clock;
    state.LeagueStarWeek = core.StarWeek;
    state.LeagueStars = core.Stars;
    state.LeagueStarClaimed = core.StarClaimed;
    state.BonusDay = core.BonusDay;
    state.BonusRaces = core.BonusRaces;
    state.BonusBank = core.BonusBank;
    state.LeagueRaceDay = core.RaceDay;
    state.LeagueRacesToday = core.RacesToday;
    state.SkillMu = core.Mu;
    state.SkillSigma = core.Sigma;
    state.LeagueRecent = core.Recent;
    SaveLimits::Apply(state);
    return ended;
}

std::int32_t NewPenalty(MetaState& state, std::span<const LeagueResultInfo> results)
{
    const std::int64_t seen = state.LeagueSeenAt;
    // At least 1 from here on, even without results, so the next call is no longer the first look.
    state.LeagueSeenAt = std::max<std::int64_t>(1, seen);
    std::int32_t sum = 0;
    for (const LeagueResultInfo& result : results)
    {
        // Compared with the time before this call, not with the moving LeagueSeenAt, so the order
        // of results does not matter: with seen at 100, penalties at 150 and then 120 both count.
        if (seen >= 1 && result.At > seen && result.Penalty && !result.Cup)
            sum = SaturatingAdd(sum, result.Delta);
        state.LeagueSeenAt = std::max(state.LeagueSeenAt, result.At);
    }
    return sum;
}
}
