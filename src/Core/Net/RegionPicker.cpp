#include "Core/Net/RegionPicker.h"

#include <algorithm>
#include <limits>

namespace Tornik::Core::Net
{
std::int32_t RegionPicker::Pick(std::span<const std::vector<std::int32_t>> rttPerMember, const std::vector<bool>& busy)
{
    constexpr std::int32_t unmeasured = std::numeric_limits<std::int32_t>::max() - 1;
    std::int32_t best = 0;
    std::int32_t bestCost = std::numeric_limits<std::int32_t>::max();
    const std::size_t relays = rttPerMember.empty() ? 0 : rttPerMember.front().size();
    for (std::size_t relay = 0; relay < relays; ++relay)
    {
        if (relay < busy.size() && busy[relay])
            continue;
        std::int32_t cost = Unknown;
        for (const auto& member : rttPerMember)
            if (relay < member.size())
                cost = std::max(cost, member[relay]);
        if (cost < 0)
            cost = unmeasured;
        if (cost < bestCost)
        {
            bestCost = cost;
            best = static_cast<std::int32_t>(relay);
        }
    }
    return best;
}
}
