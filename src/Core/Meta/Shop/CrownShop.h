#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Meta/Wallet/WalletState.h"

namespace Tornik::Core::Meta
{
// What live cups' crowns buy: a cup item, or an item in a cup colour.
struct CrownShopItem
{
    static constexpr std::string_view Cup = "cup";
    static constexpr std::string_view Color = "color";

    std::string Id;
    std::string Kind{Color};
    std::int32_t Price = 0; // crowns
    std::int32_t Week = 0;  // in which it came

    [[nodiscard]] bool IsCup() const { return Kind == Cup; }
};

struct CrownShopView
{
    std::int32_t Week = 0;
    std::string Featured; // an item's id; empty with no items
    std::vector<CrownShopItem> Items;
    std::optional<WalletState> State;

    [[nodiscard]] const CrownShopItem* Find(std::string_view id) const; // null without it
};

namespace CrownShop
{
constexpr std::int32_t MaxItems = 400;

[[nodiscard]] std::optional<CrownShopView> Parse(std::string_view json);
// All but the featured one: newest first, cup items before colours, then by price.
[[nodiscard]] std::vector<CrownShopItem> Ordered(const CrownShopView& view);
[[nodiscard]] bool IsNew(const CrownShopView& view, const CrownShopItem& item);
}
}
