/*
 * Reads the four beginner goals off the play counts that PlayerMastery keeps, so no progress of
 * their own is saved, only a mask of the paid ones. A goal's number is both its row in the table
 * and its bit in RookieClaimed. Active and DaysLeft serve the time window, which GrantCompleted
 * doesn't look at.
 */
#include "Core/Meta/Season/RookieGoals.h"

#include <algorithm>
#include <array>

#include "Base/Dates.h"
#include "Base/Numbers.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Story/PlayerMastery.h"
#include "Core/Meta/Wallet/RewardKeys.h"
#include "Core/Meta/Wallet/Wallet.h"

namespace Tornik::Core::Meta::RookieGoals
{
namespace
{
struct Row
{
    RookieKind Kind;
    std::int32_t Target;
    std::string_view Text;
    std::string_view Icon;
};
// Moving a row would give its claimed bit to another goal. RowOf doesn't check its index, so goals
// must be 0 to 3.
constexpr std::array<Row, Count> Rows = {{
    {RookieKind::Slams, 3, "3 slam yap", "icon--slam"},
    {RookieKind::SawHit, 1, "Bir rakibi TOPAÇ ile vur", "icon--topac"},
    {RookieKind::ShieldBlock, 1, "Kalkanla bir vuruşu durdur", "icon--shield"},
    {RookieKind::Dodge, 1, "Bir saldırıyı savuştur", "icon--down"},
}};
constexpr std::int32_t AllBits = (1 << Count) - 1;
using Dates::DaySeconds;

const Row& RowOf(std::int32_t goal)
{
    return Rows[static_cast<std::size_t>(goal)];
}

std::int32_t Reached(const MetaState& state, RookieKind kind)
{
    switch (kind)
    {
    case RookieKind::Slams:
        return PlayerMastery::Moves(state, MoveKind::Slam);
    case RookieKind::SawHit:
        return PlayerMastery::DealtWith(state, ItemKind::Saw);
    case RookieKind::ShieldBlock:
        return PlayerMastery::Moves(state, MoveKind::ShieldBlock);
    case RookieKind::Dodge:
        return PlayerMastery::Moves(state, MoveKind::Dodge);
    }
    return 0;
}
}

RookieKind Kind(std::int32_t goal)
{
    return RowOf(goal).Kind;
}
std::int32_t Target(std::int32_t goal)
{
    return RowOf(goal).Target;
}
std::string_view Text(std::int32_t goal)
{
    return RowOf(goal).Text;
}
std::string_view Icon(std::int32_t goal)
{
    return RowOf(goal).Icon;
}

std::int32_t Progress(const MetaState& state, std::int32_t goal)
{
    // Capped for display: 5 slams still read as 3 of 3.
    return std::min(Target(goal), Reached(state, Kind(goal)));
}
bool Complete(const MetaState& state, std::int32_t goal)
{
    return Progress(state, goal) >= Target(goal);
}
bool Claimed(const MetaState& state, std::int32_t goal)
{
    return (state.RookieClaimed & (1 << goal)) != 0;
}
bool AllClaimed(const MetaState& state)
{
    return (state.RookieClaimed & AllBits) == AllBits;
}

bool Active(const MetaState& state, std::int64_t nowUnix)
{
    // A clock set before the install gives a negative age, which counts as within the window.
    return !state.Veteran && state.InstallUnix > 0 && nowUnix - state.InstallUnix < Days * DaySeconds &&
           !AllClaimed(state);
}
std::int32_t DaysLeft(const MetaState& state, std::int64_t nowUnix)
{
    if (state.InstallUnix <= 0)
        return 0;
    // Rounds up to whole days, so a single second left still reads as 1 day, and none left as 0.
    const std::int64_t secondsLeft = SaturatingAdd(state.InstallUnix, Days * DaySeconds) - nowUnix;
    return Saturate<std::int32_t>(std::max<std::int64_t>(0, (secondsLeft + DaySeconds - 1) / DaySeconds));
}

std::int32_t GrantCompleted(MetaState& state, Wallet& wallet, std::vector<RewardGrant>& grants)
{
    std::int32_t paid = 0;
    for (std::int32_t goal = 0; goal < Count; ++goal)
    {
        // The claimed bit makes repeated calls harmless: two goals reached at once pay 120 coins,
        // and the next call pays 0 for them.
        if (Claimed(state, goal) || !Complete(state, goal))
            continue;
        state.RookieClaimed |= 1 << goal;
        wallet.AddCoins(Coins);
        paid += Coins;
        grants.push_back({.Kind = std::string(ClaimKinds::Rookie), .Key = RewardKeys::Rookie(goal), .Coins = Coins});
    }
    return paid;
}
}
