/*
 * Builds the shop's view either from the backend's JSON or on the device by the rules in Shop.
 * Parse bounds what it takes in: id lengths, list sizes and prices. Mirror saves the day and
 * showcase of a parsed view, and Local shows that showcase again while its day is still today.
 */
#include "Core/Meta/Shop/ShopView.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Base/Text.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Save/MiniJson.h"
#include "Core/Meta/Shop/Shop.h"
#include "Core/Meta/Wallet/WalletCodec.h"

namespace Tornik::Core::Meta
{
namespace
{
constexpr std::int32_t IdLength = 64; // UTF-16 units
constexpr std::int32_t SetIdLength = 32;
constexpr std::size_t SetItemsMost = 8;
constexpr double HighestPrice = 10'000'000;

bool IsId(std::string_view text)
{
    return !text.empty() && Text::Length16(text) <= IdLength;
}

std::vector<std::string> Ids(const MiniJson::Value& list, std::size_t most)
{
    std::vector<std::string> ids;
    // Unusable and repeated entries don't use up the limit: "a", "", "a", "b" gives "a" and "b"
    // even when the most is 2.
    for (const MiniJson::Value& item : list.Items())
        if (const std::string* id = item.AsText(); id && ids.size() < most && IsId(*id) && !Lists::Contains(ids, *id))
            ids.push_back(*id);
    return ids;
}

std::optional<ItemPrice> Price(const MiniJson::Value& raw)
{
    const MiniJson::List& numbers = raw.Items();
    const auto isPrice = [](const MiniJson::Value& value)
    {
        const double* number = value.AsNumber();
        return number && *number >= 0 && *number <= HighestPrice;
    };
    // The size is tested before begin() + 3 is formed. Entries after the third are ignored, and
    // one bad number among the three drops the whole price.
    if (numbers.size() < 3 || !std::all_of(numbers.begin(), numbers.begin() + 3, isPrice))
        return {};
    const auto at = [&](std::size_t i) { return TruncateToInt(*numbers[i].AsNumber()); };
    return ItemPrice{at(0), at(1), at(2)};
}
}

bool ShopView::InShowcase(std::string_view id) const
{
    return Lists::Contains(Showcase, id);
}

bool ShopView::InSet(std::string_view id) const
{
    return Lists::Contains(SetItems, id);
}

ShopView ShopView::Local(const MetaState& state, std::int32_t today, std::int32_t week, CosmeticCatalog catalog)
{
    const ShopSet& set = Shop::SetFor(week);
    const Shop::SetPriceTag price = Shop::SetPrice(set, catalog, state);
    ShopView view;
    view.Day = today;
    view.Week = week;
    // A saved showcase is used unchanged, even if the player has since bought something from it,
    // whereas a fresh pick leaves owned items out. An empty one counts as not saved.
    const bool mirrored = state.ShopDay == today && !state.ShopShowcase.empty();
    view.Showcase = mirrored ? state.ShopShowcase : Shop::PickShowcase(today, catalog, state);
    view.SetId = set.Id;
    view.SetWorld = set.World;
    view.SetGems = price.Gems;
    view.SetWas = price.Was;
    view.SetItems = {set.Items.begin(), set.Items.end()};
    return view;
}

std::optional<ShopView> ShopView::Parse(std::string_view json)
{
    const MiniJson::Value root = MiniJson::ParseObject(json);
    // The shop may be wrapped in "shop" or be the root itself; the wallet state is read from the
    // root in both cases.
    const MiniJson::Value* wrapped = root.Find("shop");
    const MiniJson::Value& shop = wrapped ? *wrapped : root;
    // The key alone marks the object as a shop, so an empty showcase is still a valid answer.
    if (!shop.Find("showcase"))
        return {};

    ShopView view;
    view.Day = MiniJson::Int(shop, "day", view.Day);
    view.Week = MiniJson::Int(shop, "week", view.Week);
    view.Showcase = Ids(shop["showcase"], Shop::ShowcaseCount);
    const MiniJson::Value& set = shop["set"];
    view.SetId = Text::Cut16(MiniJson::Str(set, "id"), SetIdLength);
    view.SetWorld = MiniJson::Int(set, "world", 0);
    view.SetGems = std::max(0, MiniJson::Int(set, "gems", 0));
    view.SetWas = std::max(0, MiniJson::Int(set, "was", 0));
    view.SetItems = Ids(set["items"], SetItemsMost);
    // Bad prices and ids are skipped one by one without failing the view. Since emplace doesn't
    // overwrite, a repeated key keeps its first price.
    for (const MiniJson::Member& member : shop["prices"].Members())
        if (const auto price = Price(member.Content); price && view.Prices.size() < MaxPrices && IsId(member.Key))
            view.Prices.emplace(member.Key, *price);
    view.FromServer = true;
    view.State = WalletCodec::State(root["state"]);
    return view;
}

void ShopView::Mirror(MetaState& state, const ShopView& view)
{
    // A view made on the device must not be saved, or Local would take it for the backend's
    // showcase for the rest of the day.
    if (!view.FromServer)
        return;
    state.ShopDay = view.Day;
    state.ShopShowcase = view.Showcase;
}
}
