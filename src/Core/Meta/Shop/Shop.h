#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Meta/Shop/CosmeticItem.h"

namespace Tornik::Core::Meta
{
struct MetaState;
class Wallet;

// Three items of one world that are sold together for a week.
struct ShopSet
{
    std::string_view Id;
    std::string_view Name; // as shown
    std::int32_t World;
    std::array<std::string_view, 3> Items;
};

// What is sold, when and for how much. Common items and those for gems alone are always there; the rest comes round in
// a daily showcase of six and in weekly sets.
namespace Shop
{
constexpr std::int32_t ShowcaseCount = 6;
constexpr std::int32_t SetOffPercent = 25;
constexpr std::array<std::int32_t, 4> GemByRarity = {100, 300, 1000, 2000};
constexpr std::array<ShopSet, 5> Sets = {{
    {"zirve", "ZİRVE SETİ", 0, {"Ostrich", "Paraglider", "Backpack_Lilac"}},
    {"kutup", "KUTUP SETİ", 1, {"Ostrich", "HotAir", "TopHat_Ink"}},
    {"dalga", "DALGA SETİ", 2, {"Rocket_Pink", "Hover_Violet", "Pirate_Ink"}},
    {"kor", "KOR SETİ", 3, {"Rocket_Pink", "Kart_Red", "HangGlider"}},
    {"bogaz", "BOĞAZ SETİ", 4, {"Stork", "Moto_Orange", "Chain_Gold"}},
}};

struct SetPriceTag
{
    std::int32_t Gems = 0;
    std::int32_t Was = 0; // without the discount
};

[[nodiscard]] bool Owns(const MetaState& state, const CosmeticItem& item);
// What is paid in place of an item that the player has already.
[[nodiscard]] std::int32_t DuplicateCoins(std::int32_t coins, std::int32_t gems);

[[nodiscard]] bool ForSale(const CosmeticItem& item);
[[nodiscard]] std::int32_t GemPrice(const CosmeticItem& item); // 0 when it isn't for sale
[[nodiscard]] bool InCollection(const CosmeticItem& item);
[[nodiscard]] bool InShowcasePool(const CosmeticItem& item);
[[nodiscard]] bool OnSale(const CosmeticItem& item, std::span<const std::string> showcase, std::int32_t week);

// The set of the world in which the week's live cup is raced.
[[nodiscard]] const ShopSet& SetFor(std::int32_t week);
// Of those items of the set that the player lacks.
[[nodiscard]] SetPriceTag SetPrice(const ShopSet& set, CosmeticCatalog catalog, const MetaState& state);
// The same order for everybody on a day; what a player owns is passed over.
[[nodiscard]] std::vector<std::string> PickShowcase(std::int32_t dayIndex, CosmeticCatalog catalog,
                                                    const MetaState& state);

// With coins, or with gems where asked or where there is no price in coins.
bool TryBuy(MetaState& state, Wallet& wallet, const CosmeticItem& item, bool gems);
}
}
