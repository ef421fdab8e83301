#include "Core/Meta/Shop/CrownShop.h"

#include <algorithm>
#include <tuple>

#include "Base/Text.h"
#include "Core/Meta/Save/MiniJson.h"
#include "Core/Meta/Wallet/WalletCodec.h"

namespace Tornik::Core::Meta
{
const CrownShopItem* CrownShopView::Find(std::string_view id) const
{
    const auto found = std::ranges::find(Items, id, &CrownShopItem::Id);
    return found == Items.end() ? nullptr : &*found;
}

namespace CrownShop
{
namespace
{
std::string Id(const MiniJson::Value& object, std::string_view key)
{
    return Text::Cut16(MiniJson::Str(object, key), 64);
}
}

std::optional<CrownShopView> Parse(std::string_view json)
{
    const MiniJson::Value root = MiniJson::ParseObject(json);
    if (!root.Find("items"))
        return {};
    CrownShopView view;
    view.Week = MiniJson::Int(root, "week", 0);
    for (const MiniJson::Value& raw : root["items"].Items())
    {
        CrownShopItem item;
        item.Id = Id(raw, "id");
        item.Kind = MiniJson::Str(raw, "kind") == CrownShopItem::Cup ? CrownShopItem::Cup : CrownShopItem::Color;
        item.Price = MiniJson::Int(raw, "price", 0);
        item.Week = MiniJson::Int(raw, "week", 0);
        if (view.Items.size() < MaxItems && item.Price >= 1 && !item.Id.empty() && !view.Find(item.Id))
            view.Items.push_back(std::move(item));
    }
    view.Featured = Id(root, "featured");
    if (!view.Find(view.Featured))
        view.Featured = view.Items.empty() ? std::string() : view.Items.front().Id;
    view.State = WalletCodec::State(root["state"]);
    return view;
}

std::vector<CrownShopItem> Ordered(const CrownShopView& view)
{
    std::vector<CrownShopItem> items = view.Items;
    std::erase_if(items, [&view](const CrownShopItem& item) { return item.Id == view.Featured; });
    std::ranges::sort(items,
                      [](const CrownShopItem& a, const CrownShopItem& b)
                      {
                          const auto key = [](const CrownShopItem& item)
                          { return std::tuple(-std::int64_t{item.Week}, !item.IsCup(), item.Price); };
                          return key(a) != key(b) ? key(a) < key(b) : Text::Compare16(a.Id, b.Id) < 0;
                      });
    return items;
}

bool IsNew(const CrownShopView& view, const CrownShopItem& item)
{
    return item.Week > 0 && item.Week == view.Week;
}
}
}
