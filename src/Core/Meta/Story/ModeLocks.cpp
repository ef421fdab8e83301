/*
 * Derives what is open to a player from the races played and the stars of the given week. Nothing
 * is stored here: the methods read MetaState, and NewlyOpen depends on the seen flags being set
 * elsewhere.
 */
#include "Core/Meta/Story/ModeLocks.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"

namespace Tornik::Core::Meta::ModeLocks
{
std::int32_t Until(const MetaState& state, std::int32_t after)
{
    return Saturate<std::int32_t>(std::max<std::int64_t>(0, std::int64_t{after} - state.RacesPlayed));
}

bool LeagueOpen(const MetaState& state)
{
    return RacesUntilLeague(state) == 0;
}

std::int32_t RacesUntilLeague(const MetaState& state)
{
    return Until(state, LeagueAfter);
}

std::int32_t CupStars(const MetaState& state, std::int32_t week)
{
    return state.LeagueStarWeek == week ? state.LeagueStars : 0;
}

bool CupOpen(const MetaState& state, std::int32_t week, const LiveConfig& config)
{
    return LeagueOpen(state) && CupStars(state, week) >= config.CupEntryStars;
}

bool QuietBadges(const MetaState& state)
{
    return state.RacesPlayed < QuietRaces;
}

UnlockedMode NewlyOpen(const MetaState& state, std::int32_t week, const LiveConfig& config)
{
    // The league goes first. If both are open and unseen, the cup is reported only after
    // LeagueUnlockSeen is set, so one announcement comes at a time.
    if (LeagueOpen(state) && !state.LeagueUnlockSeen)
        return UnlockedMode::League;
    return CupOpen(state, week, config) && !state.CupUnlockSeen ? UnlockedMode::Cup : UnlockedMode::None;
}
}
