/*
 * Works out who owns a catalog item, what it costs and when it is offered, and takes payment for
 * it. ForSale is the gate on which the price and offer checks build; past it, an item can be in
 * the permanent collection or in the pool of the daily showcase, but not in both. SetFor and
 * PickShowcase derive the offer from a week or day number and store nothing, so the same inputs
 * give the same offer.
 */
#include "Core/Meta/Shop/Shop.h"

#include <algorithm>
#include <utility>

#include "Base/Numbers.h"
#include "Core/Meta/Cups/LiveCup.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Shop/Flyers.h"
#include "Core/Meta/Shop/Vehicles.h"
#include "Core/Meta/Wallet/Wallet.h"
#include "Core/Race/DeterministicRandom.h"

namespace Tornik::Core::Meta::Shop
{
bool Owns(const MetaState& state, const CosmeticItem& item)
{
    switch (item.Slot)
    {
    case CosmeticSlot::Vehicle:
        return Vehicles::Owns(state, item.Id);
    case CosmeticSlot::Flyer:
        return Flyers::Owns(state, item.Id);
    default:
        return Cosmetics::Owns(state, item.Id);
    }
}

std::int32_t DuplicateCoins(std::int32_t coins, std::int32_t gems)
{
    // A tenth of the coin price, rounded down: 250 coins give 25, and 9 give 0. Without a coin
    // price the gem number itself is paid, and a negative one counts as 0.
    return coins >= 1 ? coins / 10 : std::max(0, gems);
}

bool ForSale(const CosmeticItem& item)
{
    return (item.Coins >= 1 || item.Gems >= 1) && !(item.Slot == CosmeticSlot::Flyer && Flyers::RewardOnly(item.Id));
}

std::int32_t GemPrice(const CosmeticItem& item)
{
    if (!ForSale(item))
        return 0;
    // An item priced only in coins takes its gem price from its rarity; a rarity past the table
    // gets the last entry, 2000.
    return item.Gems > 0 ? item.Gems
                         : GemByRarity[std::min(static_cast<std::size_t>(item.Rarity), GemByRarity.size() - 1)];
}

bool InCollection(const CosmeticItem& item)
{
    return ForSale(item) && (item.Coins == 0 || item.Rarity == CosmeticRarity::Common);
}

bool InShowcasePool(const CosmeticItem& item)
{
    return ForSale(item) && item.Coins > 0 && item.Rarity != CosmeticRarity::Common;
}

bool OnSale(const CosmeticItem& item, std::span<const std::string> showcase, std::int32_t week)
{
    return ForSale(item) &&
           (InCollection(item) || Lists::Contains(showcase, item.Id) || Lists::Contains(SetFor(week).Items, item.Id));
}

const ShopSet& SetFor(std::int32_t week)
{
    // The world index picks the set directly, so Sets needs one entry per world, in world order.
    static_assert(Sets.size() == LiveCup::Worlds);
    return Sets[static_cast<std::size_t>(LiveCup::TrackFor(week).WorldIndex)];
}

SetPriceTag SetPrice(const ShopSet& set, CosmeticCatalog catalog, const MetaState& state)
{
    std::int64_t was = 0;
    for (const std::string_view id : set.Items)
    {
        const std::int32_t row = Cosmetics::Find(catalog, id);
        // Owned items and ids that the catalog lacks add nothing, so both prices are 0 for a
        // player who has the whole set.
        if (row >= 0 && !Owns(state, catalog[static_cast<std::size_t>(row)]))
            was += GemPrice(catalog[static_cast<std::size_t>(row)]);
    }
    // Multiplying comes first to keep precision: 1300 becomes 97500, then 97, then 970.
    const std::int64_t gems = was * (100 - SetOffPercent) / 1000 * 10; // a round price: the last digit falls
    return {Saturate<std::int32_t>(gems), Saturate<std::int32_t>(was)};
}

std::vector<std::string> PickShowcase(std::int32_t dayIndex, CosmeticCatalog catalog, const MetaState& state)
{
    std::vector<const CosmeticItem*> pool;
    for (const CosmeticItem& item : catalog)
        if (InShowcasePool(item))
            pool.push_back(&item);

    // Owned items are shuffled too: the draws must not depend on the player.
    DeterministicRandom random(static_cast<std::uint32_t>(dayIndex) * 40503u + 11u);
    // Shuffles from the back with one draw per step. The catalog's order and the pool's size feed
    // the result, so changing either changes the showcase of a given day.
    for (std::size_t n = pool.size(); n > 1; --n)
        std::swap(pool[static_cast<std::size_t>(random.NextInt(static_cast<std::int32_t>(n)))], pool[n - 1]);

    std::vector<std::string> showcase;
    // Ownership counts only after the shuffle. The list is shorter than six when the player lacks
    // fewer than that.
    for (const CosmeticItem* item : pool)
        if (showcase.size() < ShowcaseCount && !Owns(state, *item))
            showcase.push_back(item->Id);
    return showcase;
}

bool TryBuy(MetaState& state, Wallet& wallet, const CosmeticItem& item, bool gems)
{
    if (Owns(state, item) || !ForSale(item))
        return false;
    // The condition groups as (gems || item.Coins < 1), so an item without a coin price costs gems
    // even if coins were asked for. The item is granted only once the payment has gone through.
    const bool paid = gems || item.Coins < 1 ? wallet.TrySpendGems(GemPrice(item)) : wallet.TrySpendCoins(item.Coins);
    if (paid)
        Cosmetics::Grant(state, item.Id);
    return paid;
}
}
