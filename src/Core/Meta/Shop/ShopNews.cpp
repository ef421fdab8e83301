/*
 * Tells whether the shop deserves a badge: the player hasn't looked at it today, and the showcase
 * or the weekly set holds something still to be had. The set's own freshness is judged by week and
 * has no part in the badge.
 */
#include "Core/Meta/Shop/ShopNews.h"

#include <algorithm>

#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/DayIndex.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Shop/Shop.h"

namespace Tornik::Core::Meta::ShopNews
{
bool ShowcaseFresh(std::int32_t seenDay, std::int32_t today)
{
    return seenDay != today;
}

bool SetFresh(std::int32_t seenDay, std::int32_t today)
{
    // A negative day means never seen and is caught before it reaches the week calculation.
    return seenDay < 0 || WeekIndex::FromDay(seenDay) != WeekIndex::FromDay(today);
}

bool Badge(const MetaState& state, std::int32_t today, const ShopView& view, CosmeticCatalog catalog)
{
    return ShowcaseFresh(state.ShopSeenDay, today) &&
           (AnyUnowned(state, view.Showcase, catalog) || AnyUnowned(state, view.SetItems, catalog));
}

bool AnyUnowned(const MetaState& state, std::span<const std::string> ids, CosmeticCatalog catalog)
{
    return std::ranges::any_of(ids,
                               [&](const std::string& id)
                               {
                                   // Ids that the catalog doesn't know are passed over, so they
                                   // can't raise the badge; an empty list gives false.
                                   const std::int32_t row = Cosmetics::Find(catalog, id);
                                   return row >= 0 && !Shop::Owns(state, catalog[static_cast<std::size_t>(row)]);
                               });
}
}
