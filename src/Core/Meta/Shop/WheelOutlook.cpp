/*
 * Picks the one thing to tell the player about their next wheel. The tests run in order of
 * priority: a waiting wheel, a locked league, a finished week, then the next star threshold.
 */
#include "Core/Meta/Shop/WheelOutlook.h"

#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Shop/RewardWheel.h"
#include "Core/Meta/Story/ModeLocks.h"

namespace Tornik::Core::Meta::WheelOutlook
{
using RewardWheel::Silver, RewardWheel::Gold;

WheelNext Of(const MetaState& state, std::int32_t week, const LiveConfig& config)
{
    // Next is dereferenced unchecked, so it must find a wheel whenever Count is at least 1.
    if (const std::int32_t count = RewardWheel::Count(state); count >= 1)
        return {.Kind = WheelNextKind::Pending, .Count = count, .Tier = RewardWheel::Next(state)->Tier};

    const std::int32_t low = config.LeagueStarLow;
    const std::int32_t high = config.LeagueStarHigh;
    // Stars and claims saved in another week count as 0.
    const bool thisWeek = state.LeagueStarWeek == week;
    const std::int32_t stars = thisWeek ? state.LeagueStars : 0;
    const std::int32_t claimed =
        thisWeek ? state.LeagueStarClaimed : 0; // 1: the low threshold was crossed, 2: the high one
    if (!ModeLocks::LeagueOpen(state))
        return {.Kind = WheelNextKind::LeagueLocked,
                .Tier = Silver,
                .Stars = stars,
                .Target = low,
                .RacesToLeague = ModeLocks::RacesUntilLeague(state)};
    // The high threshold is tested first, since reaching it usually means passing the low one too.
    // With 10 and 20, 8 stars aim for Silver at 10, 12 for Gold at 20, and 20 end the week. A
    // claimed bit counts even if the stars fall short of the threshold.
    if ((claimed & 2) != 0 || stars >= high)
        return {.Kind = WheelNextKind::WeekDone, .Tier = Silver, .Stars = stars, .Target = high};
    if ((claimed & 1) != 0 || stars >= low)
        return {.Kind = WheelNextKind::Earning, .Tier = Gold, .Stars = stars, .Target = high};
    return {.Kind = WheelNextKind::Earning, .Tier = Silver, .Stars = stars, .Target = low};
}
}
