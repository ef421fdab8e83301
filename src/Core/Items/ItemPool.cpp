/*
 * Turns the number of races behind a player into a prefix of Order, and swaps a rolled kind
 * outside that prefix for a random one of its class.
 */
#include "Core/Items/ItemPool.h"

#include "Core/Items/ItemKinds.h"

namespace Tornik::Core
{
std::optional<ItemPool> ItemPool::For(std::int32_t racesBefore)
{
    // Races 0 to 2 give 6 kinds, 3 gives 9 and 6 gives 18; 7 would give 21, above the 19 in Order,
    // so there's no pool from then on.
    const int count = racesBefore < StarterRaces                              ? StarterCount
                      : racesBefore < static_cast<std::int32_t>(Order.size()) ? racesBefore * PerRace
                                                                              : static_cast<int>(Order.size());
    if (count >= static_cast<int>(Order.size()))
        return std::nullopt;
    return ItemPool(std::vector<ItemKind>(Order.begin(), Order.begin() + count));
}

ItemKind ItemPool::ClampClass(ItemKind rolled, DeterministicRandom& rng, ItemKind last, bool defense) const
{
    if (Allows(rolled))
        return rolled;
    const auto sameClass = [defense](ItemKind kind) { return ItemKinds::IsDefense(kind) == defense; };
    const int count = static_cast<int>(std::count_if(_kinds.begin(), _kinds.end(), sameClass));
    if (count == 0)
        return rolled;
    // A lone candidate may repeat, or the draw would have nothing to choose from.
    const bool skipLast = count > 1 && sameClass(last) && Allows(last);
    int left = rng.NextInt(count - (skipLast ? 1 : 0));
    for (const ItemKind kind : _kinds)
    {
        if (sameClass(kind) && !(skipLast && kind == last) && left-- == 0)
            return kind;
    }
    return rolled;
}
}
