#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Meta/Shop/CosmeticItem.h"

namespace Tornik::Core::Meta
{
struct MetaState;
class Wallet;

// Paints for single items. Each paintable item offers three tints; an owned one is the id "item#tint".
namespace CosmeticColors
{
constexpr std::int32_t PerItem = 3;
constexpr char Mark = '#';
constexpr std::int32_t PriceLow = 500;
constexpr std::int32_t PriceHigh = 1000; // from epic items on
constexpr std::int32_t StarterTint = 10; // turquoise: a gift for all paintable items at once, never sold
constexpr std::string_view StarterItem = "Tint_Turkuaz";

struct OwnedTint
{
    std::string_view Item;
    std::int32_t Tint = 0;
};

// The item's tints in the order of the shop; none for an item that can't be painted.
[[nodiscard]] std::span<const std::int32_t> For(std::string_view item);
[[nodiscard]] std::vector<std::string_view> Items(); // the paintable ones, sorted
[[nodiscard]] inline bool Paintable(std::string_view item)
{
    return !For(item).empty();
}
[[nodiscard]] bool Offers(std::string_view item, std::int32_t tint);
[[nodiscard]] std::int32_t PriceFor(CosmeticRarity rarity);

[[nodiscard]] std::string IdOf(std::string_view item, std::int32_t tint);
[[nodiscard]] std::optional<OwnedTint> TrySplit(std::string_view id); // none unless the item offers the tint
[[nodiscard]] inline bool IsColor(std::string_view id)
{
    return TrySplit(id).has_value();
}

[[nodiscard]] bool Owns(const MetaState& state, std::string_view item, std::int32_t tint);
// The tints to show for the item, with the gift once it is owned.
[[nodiscard]] std::vector<std::int32_t> Palette(const MetaState& state, std::string_view item);
bool TryBuy(MetaState& state, Wallet& wallet, const CosmeticItem& item, std::int32_t tint);
}
}
