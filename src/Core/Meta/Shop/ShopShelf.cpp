/*
 * Sorts catalog items for display: what they cost, whether they are shown, which group they fall
 * into and where unsold ones come from. Prices and ownership come from Shop, while the day's offer
 * comes from the ShopView passed in. MarkSeen is the only writer here, and IsNew reads the list
 * that it fills.
 */
#include "Core/Meta/Shop/ShopShelf.h"

#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/SeasonPass.h"
#include "Core/Meta/Season/SeasonPremium.h"
#include "Core/Meta/Shop/Flyers.h"
#include "Core/Meta/Shop/FounderPack.h"
#include "Core/Meta/Shop/Looks.h"
#include "Core/Meta/Shop/Shop.h"
#include "Core/Meta/Shop/ShopView.h"
#include "Core/Meta/Wallet/InviteRewards.h"
#include "Core/Meta/Wallet/Vault.h"

namespace Tornik::Core::Meta::ShopShelf
{
Price PriceOf(const CosmeticItem& item)
{
    if (!Shop::ForSale(item))
        return {};
    // Coins win when an item has both prices; gems are shown only without a coin price.
    return item.Coins > 0 ? Price{false, item.Coins} : Price{true, item.Gems};
}

bool IsListed(const MetaState& state, const CosmeticItem& item, std::string_view calendar)
{
    // Ownership is tested first, so a thing from a past season stays listed for a player who has
    // it.
    if (Shop::Owns(state, item))
        return true;
    if (SeasonPass::IsCalendarItem(item.Id))
        return item.Id == calendar;
    if (SeasonPremium::IsPremiumItem(item.Id))
        return SeasonPremium::InSeason(state.SeasonIndex, item.Id);
    return !FounderPack::IsSetItem(item.Id);
}

bool OnSale(const CosmeticItem& item, const ShopView& today)
{
    // Showcase and set are read from the view, not worked out from the week, so a backend offer
    // counts here as it stands.
    return Shop::ForSale(item) && (Shop::InCollection(item) || today.InShowcase(item.Id) || today.InSet(item.Id));
}

CollectionOrder::Group GroupOf(const MetaState& state, const CosmeticItem& item, std::int32_t character,
                               const ShopView& today)
{
    return CollectionOrder::Of({.IsWorn = Looks::Chosen(state, character, item.Slot) == item.Id,
                                .IsOwned = Shop::Owns(state, item),
                                .IsForSale = Shop::ForSale(item),
                                .IsOnSaleToday = OnSale(item, today),
                                .CostsGems = PriceOf(item).InGems});
}

Source SourceOf(std::string_view id)
{
    // The first match wins, so the order matters for an id that fits several sources. What is left
    // is Story if it belongs to a world and Elite if it doesn't.
    if (InviteRewards::IsItem(id))
        return Source::Invite;
    if (Vault::IsCupItem(id))
        return Source::Cup;
    if (SeasonPass::IsCalendarItem(id))
        return Source::Calendar;
    if (SeasonPremium::IsPremiumItem(id))
        return Source::Pass;
    return Flyers::WorldOf(id) < 0 ? Source::Elite : Source::Story;
}

bool IsNew(const MetaState& state, const CosmeticItem& item)
{
    return !Lists::Contains(state.ShopSeen, item.Id) && !Shop::Owns(state, item);
}

bool MarkSeen(MetaState& state, std::string_view id)
{
    // Keeps each id in the list once; true means that the state has changed.
    if (Lists::Contains(state.ShopSeen, id))
        return false;
    state.ShopSeen.emplace_back(id);
    return true;
}
}
