#include "Core/Meta/Shop/CollectionOrder.h"

#include <algorithm>
#include <numeric>
#include <utility>

namespace Tornik::Core::Meta::CollectionOrder
{
Group Of(const Facts& item)
{
    if (item.IsWorn)
        return Group::Worn;
    if (item.IsOwned)
        return Group::Owned;
    if (!item.IsForSale)
        return Group::Earned;
    if (!item.IsOnSaleToday)
        return Group::Later;
    return item.CostsGems ? Group::Gem : Group::Coin;
}

Section SectionOf(Group group)
{
    return group <= Group::Owned ? Section::Mine : static_cast<Section>(static_cast<std::int32_t>(group) - 1);
}

std::vector<std::int32_t> Sort(std::span<const Entry> entries)
{
    std::vector<std::int32_t> order(entries.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, {},
                             [entries](std::int32_t position)
                             {
                                 const Entry& entry = entries[static_cast<std::size_t>(position)];
                                 return std::pair(entry.Group, entry.Group >= Group::Coin ? entry.Key : 0);
                             });
    return order;
}
}
