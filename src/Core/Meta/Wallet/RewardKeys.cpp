/*
 * Builds the keys that need more than a plain list of numbers, along with Join, on which all
 * number parts rest.
 */
#include "Core/Meta/Wallet/RewardKeys.h"

#include <algorithm>

#include "Base/Format.h"

namespace Tornik::Core::Meta::RewardKeys
{
std::string Join(std::initializer_list<std::int32_t> parts)
{
    std::string key;
    // The first part gets no point before it: {3, 1, 0} becomes "3.1.0".
    for (const std::int32_t part : parts)
        key += (key.empty() ? "" : ".") + ToText(std::int64_t{part});
    return key;
}

std::string Race(std::int32_t rank, bool finished, std::int32_t perfectLandings)
{
    return Join({std::max(1, rank), finished, std::max(0, perfectLandings)});
}
std::string DailyBonus(std::int32_t rank, bool finished)
{
    return Join({rank, finished});
}
std::string CupJoin(std::int32_t week)
{
    // The letter keeps the two cup keys of a week apart: "12.p" for joining, "12.b3450" for a best
    // of 3450 ticks.
    return N(week) + ".p";
}
std::string CupBest(std::int32_t week, std::int32_t ticks)
{
    return N(week) + ".b" + N(ticks);
}
std::string CupRank(std::int32_t week, std::int32_t league, std::int32_t group)
{
    return Join({week, league, std::max(0, group)});
}
}
