/*
 * Holds the daily limits of rewarded ads and the prizes of the road. One table ties each kind to
 * its wire name and cap, and parsing, naming and Left all rest on it.
 */
#include "Core/Meta/Wallet/AdRules.h"

#include <algorithm>

#include "Core/Meta/Story/ModeLocks.h"

namespace Tornik::Core::Meta
{
std::int32_t AdCounts::Of(AdKind kind) const
{
    switch (kind)
    {
    case AdKind::Road:
        return Road;
    case AdKind::Double:
        return Double;
    case AdKind::Refresh:
        return Refresh;
    case AdKind::Swap:
        return Swap;
    }
    return 0;
}

namespace AdRules
{
namespace
{
struct Row
{
    std::string_view Wire;
    std::int32_t Cap;
};
// In the order of AdKind's values: RowOf uses the kind as an index, and TryParse turns a position
// back into a kind.
constexpr std::array<Row, 4> Rows = {
    {{"road", RoadSteps}, {"double", DoubleCap}, {"refresh", RefreshCap}, {"swap", SwapCap}}};

const Row& RowOf(AdKind kind)
{
    return Rows[static_cast<std::size_t>(kind)];
}
}

std::optional<AdKind> TryParse(std::string_view wire)
{
    const auto found = std::ranges::find(Rows, wire, &Row::Wire);
    if (found == Rows.end())
        return {};
    return static_cast<AdKind>(found - Rows.begin());
}
std::string_view Wire(AdKind kind)
{
    return RowOf(kind).Wire;
}
std::int32_t Cap(AdKind kind)
{
    return RowOf(kind).Cap;
}

Reward RoadReward(std::int32_t watchedToday)
{
    // Counts 0 to 3 pay 50 to 125 coins, 4 pays the gems, and from 5 on there is nothing.
    if (watchedToday < 0 || watchedToday >= RoadSteps)
        return {};
    return watchedToday == RoadSteps - 1 ? Reward{0, RoadGems}
                                         : Reward{RoadCoins[static_cast<std::size_t>(watchedToday)], 0};
}
std::int32_t Left(const AdCounts& counts, AdKind kind, std::int32_t today)
{
    // Counts from another day are void, so the full cap is left.
    return counts.Day == today ? std::max(0, Cap(kind) - counts.Of(kind)) : Cap(kind);
}
bool Eligible(const MetaState& state)
{
    return ModeLocks::LeagueOpen(state);
}
}
}
