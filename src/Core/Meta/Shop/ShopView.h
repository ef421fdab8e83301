#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Meta/Shop/CosmeticItem.h"
#include "Core/Meta/Wallet/WalletState.h"

namespace Tornik::Core::Meta
{
struct MetaState;

struct ItemPrice
{
    std::int32_t Coins = 0;
    std::int32_t Gems = 0;
    std::int32_t Rarity = 0;

    bool operator==(const ItemPrice&) const = default;
};

// The shop as it is shown on a day: the backend's offer, or one that the device makes by the same rules.
struct ShopView
{
    static constexpr std::int32_t MaxPrices = 512;

    std::int32_t Day = -1;
    std::int32_t Week = -1;
    std::vector<std::string> Showcase;
    std::string SetId;
    std::int32_t SetWorld = 0;
    std::int32_t SetGems = 0; // for the items that the player lacks
    std::int32_t SetWas = 0;  // the same without the discount
    std::vector<std::string> SetItems;
    std::map<std::string, ItemPrice> Prices; // by item, where the backend names them
    bool FromServer = false;
    std::optional<WalletState> State;

    [[nodiscard]] bool InShowcase(std::string_view id) const;
    [[nodiscard]] bool InSet(std::string_view id) const;

    [[nodiscard]] static ShopView Local(const MetaState& state, std::int32_t today, std::int32_t week,
                                        CosmeticCatalog catalog);
    [[nodiscard]] static std::optional<ShopView> Parse(std::string_view json);
    // Keeps the backend's showcase for the rest of the day.
    static void Mirror(MetaState& state, const ShopView& view);
};
}
