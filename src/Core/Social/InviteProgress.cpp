/*
 * Works out from an invite row or the whole state what coins were paid, what comes next and how
 * many days remain to enter a code. Nothing is stored; sums and differences saturate rather than
 * overflow.
 */
#include "Core/Social/InviteProgress.h"

#include "Base/Numbers.h"
#include "Core/Meta/Wallet/InviteRewards.h"

namespace Tornik::Core::Social::InviteProgress
{
using Meta::InviteRewards::BroughtRaces;
using Meta::InviteRewards::JointRaces;

std::int32_t Earned(const InviteRow& row, std::int32_t firstCoins, std::int32_t tenCoins)
{
    // Paid is a set of bits: 3 counts both rewards, 2 only tenCoins, and a row without Coins
    // counts nothing.
    return row.Coins
               ? SaturatingAdd((row.Paid & RowTen) != 0 ? tenCoins : 0, (row.Paid & RowFirst) != 0 ? firstCoins : 0)
               : 0;
}
std::int32_t Earned(const InviteState& state, std::int32_t firstCoins, std::int32_t tenCoins)
{
    std::int32_t coins = 0;
    for (const InviteRow& row : state.Rows)
        coins = SaturatingAdd(coins, Earned(row, firstCoins, tenCoins));
    return coins;
}

InviteNext NextFor(const InviteRow& row)
{
    if (!row.Counts)
        return InviteNext::None;
    // Comes before the coin check, so a row with its races done is never sent back to the tenth
    // race.
    if (row.Races >= BroughtRaces)
        return row.Joint < JointRaces ? InviteNext::Pal : InviteNext::None;
    if (row.Coins)
        return row.Races < 1 ? InviteNext::FirstRace : InviteNext::TenthRace;
    return row.Ladder ? InviteNext::Ladder : InviteNext::None;
}

InviteNext GuestNext(const InviteState& state)
{
    if (!state.By || !state.ByCounts)
        return InviteNext::None;
    if (state.ByRaces < BroughtRaces)
        return InviteNext::TenthRace;
    return state.Pal ? InviteNext::None : InviteNext::Pal;
}

std::int32_t DaysLeft(const InviteState& state)
{
    const std::int64_t left = SaturatingSubtract(state.WindowUntil, state.NowMs);
    if (!state.WindowOpen || state.By || left <= 0)
        return 0;
    // Rounds up: 1 ms left is 1 day, exactly DayMs is 1, DayMs + 1 is 2.
    return Saturate<std::int32_t>((left - 1) / DayMs + 1);
}
}
