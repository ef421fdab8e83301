/*
 * Runs the weekly time trial on the counters in MetaState. Record first calls Sync, which clears
 * the best time and attempts when the week differs, then counts the run and pays its coins into
 * the wallet. WorldFor and SeedFor depend only on their arguments, so a week gives the same result
 * each time.
 */
#include "Core/Meta/Cups/WeeklyCup.h"

#include "Base/Numbers.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Wallet/Wallet.h"

namespace Tornik::Core::Meta::WeeklyCup
{
void Sync(MetaState& state, std::int32_t weekIndex)
{
    if (state.CupWeek == weekIndex)
        return;
    state.CupWeek = weekIndex;
    state.CupBestTicks = -1;
    state.CupAttempts = 0;
}

CupResult Record(MetaState& state, Wallet& wallet, std::int32_t weekIndex, bool finished, std::int32_t finishTicks,
                 const LiveConfig& config)
{
    Sync(state, weekIndex);
    CupResult result;
    // Must be read before the count goes up. An unfinished run also earns the participation coins.
    result.Participation = state.CupAttempts == 0;
    state.CupAttempts = SaturatingAdd(state.CupAttempts, 1);
    if (result.Participation)
        result.Coins = config.CupParticipationCoins;

    const bool first = state.CupBestTicks <= 0;
    if (finished && finishTicks > 0 && (first || finishTicks < state.CupBestTicks))
    {
        state.CupBestTicks = finishTicks;
        // The week's first time is stored but earns no best-time coins, as there was nothing to
        // beat.
        result.NewBest = !first;
        if (result.NewBest)
            result.Coins = SaturatingAdd(result.Coins, config.CupBestCoins);
    }
    wallet.AddCoins(result.Coins);
    return result;
}

std::int32_t WorldFor(std::int32_t weekIndex, std::int32_t worldCount)
{
    return worldCount < 1 ? 0 : FloorRemainder(weekIndex, worldCount);
}

std::uint32_t SeedFor(std::int32_t weekIndex)
{
    // Unsigned arithmetic wraps instead of overflowing, so negative weeks work too.
    return 90001u + static_cast<std::uint32_t>(weekIndex) * 2654435761u;
}
}
