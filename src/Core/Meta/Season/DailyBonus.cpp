/*
 * Counts the paid races of BonusDay in BonusRaces and keeps what earlier days left unused in
 * BonusBank, up to a maximum. Record syncs to today first and uses up the day's own bonuses before
 * it touches the bank. Bank works out the balance without changing the state, so it can be asked
 * before a sync.
 */
#include "Core/Meta/Season/DailyBonus.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Core/Meta/Profile/RaceSummary.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"

namespace Tornik::Core::Meta::DailyBonus
{
namespace
{
std::int32_t PerDay(const LiveConfig& config)
{
    return std::max(0, config.DailyBonusRaces);
}
}

void Sync(MetaState& state, std::int32_t today, const LiveConfig& config)
{
    if (state.BonusDay == today)
        return;
    // The bank comes first: it is worked out from the old BonusDay and BonusRaces, which are
    // overwritten next.
    state.BonusBank = Bank(state, today, config);
    state.BonusDay = today;
    state.BonusRaces = 0;
}

std::int32_t Bank(const MetaState& state, std::int32_t today, const LiveConfig& config)
{
    const std::int64_t perDay = PerDay(config);
    std::int64_t bank = std::max(0, state.BonusBank);
    if (state.BonusDay >= 0 && state.BonusDay < today)
    {
        // With 3 a day, BonusDay 10, one race used and today 13, days 11 and 12 were missed whole:
        // 2 * 3 and the 2 left of day 10 add 8. Counted in 64 bits, so a long absence can't
        // overflow before the maximum applies.
        const std::int64_t missedDays = std::int64_t{today} - state.BonusDay - 1;
        bank += missedDays * perDay + std::max<std::int64_t>(0, perDay - state.BonusRaces);
    }
    return static_cast<std::int32_t>(std::min<std::int64_t>(std::max(0, config.DailyBonusBankMax), bank));
}

std::int32_t Used(const MetaState& state, std::int32_t today, const LiveConfig& config)
{
    // Capped, as the config may allow fewer a day than were already counted.
    return state.BonusDay == today ? std::min(PerDay(config), state.BonusRaces) : 0;
}

std::int32_t Places(const LiveConfig& config)
{
    constexpr std::int32_t most = 10;
    return std::min(most, PerDay(config));
}

bool Counts(const RaceSummary& race)
{
    const std::int32_t rank = race.IsLiveCup ? race.HumanRank : race.Rank;
    return race.CountsOnline() && race.Finished && (rank == 1 || rank == 2);
}

Result Record(MetaState& state, std::int32_t today, const RaceSummary& race, const LiveConfig& config)
{
    Sync(state, today, config);
    if (!Counts(race))
        return {};
    if (state.BonusRaces < PerDay(config))
    {
        ++state.BonusRaces;
        return {.Earned = true};
    }
    if (state.BonusBank <= 0)
        return {};
    --state.BonusBank;
    return {.Earned = true, .Banked = true};
}
}
