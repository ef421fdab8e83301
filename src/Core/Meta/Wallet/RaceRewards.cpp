/*
 * Works out the coins for a race and keeps the day's count of league races. Compute only reads the
 * race, while LeagueDay::Record changes the saved state.
 */
#include "Core/Meta/Wallet/RaceRewards.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"

namespace Tornik::Core::Meta
{
namespace RaceRewards
{
RewardBreakdown Compute(const RaceSummary& race)
{
    if (race.NoCoins || race.IsLiveCup) // the backend pays live cups itself
        return {};
    if (race.IsStory)
        return {0, race.NewStars() * StarCoinEach, false};
    // PlaceCoins has already halved the amount; the flag only records it.
    return {PlaceCoins(race.Finished, race.Rank, race.HalfCoins), 0, race.HalfCoins};
}

std::int32_t PlaceCoins(bool finished, std::int32_t rank, bool half)
{
    // Rank 0 counts as first, and rank 7 gets the last entry, 10 coins. Halves round down, so 25
    // becomes 12.
    const auto place = std::clamp<std::int32_t>(rank, 1, static_cast<std::int32_t>(RankCoins.size())) - 1;
    const std::int32_t coins = finished ? RankCoins[static_cast<std::size_t>(place)] : DnfCoins;
    return half ? coins / 2 : coins;
}
}

namespace LeagueDay
{
std::int32_t Count(const MetaState& state, std::int32_t today)
{
    return state.LeagueRaceDay == today ? std::max(0, state.LeagueRacesToday) : 0;
}
std::int32_t FullLeft(const MetaState& state, std::int32_t today, const LiveConfig& config)
{
    return std::max(0, std::max(0, config.LeagueFullRaces) - Count(state, today));
}
bool Record(MetaState& state, std::int32_t today, const LiveConfig& config)
{
    // Both reads must come before the new day is stored, or yesterday's count would pass for
    // today's.
    const bool full = FullLeft(state, today, config) > 0;
    state.LeagueRacesToday = SaturatingAdd(Count(state, today), 1);
    state.LeagueRaceDay = today;
    return full;
}
}
}
