/*
 * Keeps the record of met, used and dodged items in MetaState and turns it into coins. Race events
 * come in through RecordRaceUse and RecordDodge, the queries read the same lists and masks back,
 * and both reward methods decide by them. A use has to be recorded before its reward is tried,
 * because TryReward and TryWorldReward look at the saved counts and not at the event.
 */
#include "Core/Meta/Story/ItemAlbum.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Core/Items/ItemPool.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Story/PlayerMastery.h"
#include "Core/Meta/Wallet/Wallet.h"

namespace Tornik::Core::Meta::ItemAlbum
{
namespace
{
// Items() copies both lists into one array of ItemCount, so they must fill it exactly: the 5 world
// items leave 19 for the pool order.
static_assert(ItemPool::Order.size() + WorldItems.size() == ItemCount);

std::int32_t Index(ItemKind item)
{
    return static_cast<std::int32_t>(item);
}
std::int32_t Bit(ItemKind item)
{
    // Bit 30 is the highest that a positive 32-bit number can hold. None and higher kinds give 0,
    // so a test finds nothing and an OR changes nothing.
    return item == ItemKind::None || Index(item) > 30 ? 0 : 1 << Index(item);
}
bool IsCounted(ItemKind item)
{
    return item != ItemKind::None && Index(item) < MetaState::ItemKinds;
}
}

std::array<ItemKind, ItemCount> Items()
{
    std::array<ItemKind, ItemCount> items{};
    std::ranges::copy(WorldItems, std::ranges::copy(ItemPool::Order, items.begin()).out);
    return items;
}

bool Seen(const MetaState& state, ItemKind item)
{
    return IsCounted(item) &&
           (Lists::At(state.ItemPickCounts, Index(item)) > 0 || Lists::At(state.HitByCounts, Index(item)) > 0);
}
std::int32_t SeenCount(const MetaState& state)
{
    const auto items = Items();
    return static_cast<std::int32_t>(std::ranges::count_if(items, [&](ItemKind item) { return Seen(state, item); }));
}
std::int32_t RaceUses(const MetaState& state, ItemKind item)
{
    return IsCounted(item) ? Lists::At(state.ItemRaceUseCounts, Index(item)) : 0;
}
bool Mastered(const MetaState& state, ItemKind item)
{
    return RaceUses(state, item) >= MasteryUses;
}
bool Dodged(const MetaState& state, ItemKind item)
{
    return (state.DodgedItemMask & Bit(item)) != 0;
}
std::int32_t UsedPoolCount(const MetaState& state)
{
    return static_cast<std::int32_t>(
        std::ranges::count_if(ItemPool::Order, [&](ItemKind item) { return RaceUses(state, item) > 0; }));
}
bool Complete(const MetaState& state)
{
    return UsedPoolCount(state) == static_cast<std::int32_t>(ItemPool::Order.size());
}

bool RecordRaceUse(MetaState& state, ItemKind item)
{
    if (!IsCounted(item))
        return false;
    std::int32_t& uses = Lists::Room(state.ItemRaceUseCounts, Index(item), MetaState::ItemKinds);
    uses = SaturatingAdd(uses, 1);
    return uses == 1;
}
void RecordDodge(MetaState& state, ItemKind item)
{
    state.DodgedItemMask |= Bit(item);
}

bool TryReward(MetaState& state, Wallet& wallet)
{
    if (state.AlbumRewarded || !Complete(state))
        return false;
    state.AlbumRewarded = true;
    wallet.AddCoins(RewardCoins);
    return true;
}

bool TryWorldReward(MetaState& state, ItemKind item, Wallet& wallet)
{
    if (!Lists::Contains(WorldItems, item) || RaceUses(state, item) < 1 || (state.WorldItemRewarded & Bit(item)) != 0)
        return false;
    state.WorldItemRewarded |= Bit(item);
    wallet.AddCoins(WorldItemCoins);
    return true;
}

void MigrateV14(MetaState& state)
{
    // Grow runs before the check, so players who get no seed pass through it too. With 6 races and
    // no Veteran flag it ends there; with 7 the pool items are bumped.
    Lists::Grow(state.ItemRaceUseCounts, MetaState::ItemKinds);
    if (!state.Veteran && state.RacesPlayed < SeedRaces)
        return;
    for (const ItemKind item : ItemPool::Order)
        PlayerMastery::Bump(state.ItemRaceUseCounts, Index(item), 1);
}
}
