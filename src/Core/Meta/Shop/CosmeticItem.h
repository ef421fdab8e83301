#pragma once

#include <cstdint>
#include <span>
#include <string>

namespace Tornik::Core::Meta
{
// The first four are worn on the body; vehicles and flyers are chosen apart.
enum class CosmeticSlot : std::uint8_t
{
    Hat = 0,
    Glasses = 1,
    Neck = 2,
    Back = 3,
    Vehicle = 4,
    Flyer = 5
};
enum class CosmeticRarity : std::uint8_t
{
    Common = 0,
    Rare = 1,
    Epic = 2,
    Legendary = 3
};

// What the rules see of a row of the cosmetics catalogue.
struct CosmeticItem
{
    std::string Id;
    CosmeticSlot Slot = CosmeticSlot::Hat;
    std::int32_t Coins = 0; // price; below 1 it isn't sold for coins
    std::int32_t Gems = 0;  // price; below 1 the rarity gives it
    CosmeticRarity Rarity = CosmeticRarity::Common;
};

// In the order of the shop's shelves.
using CosmeticCatalog = std::span<const CosmeticItem>;
}
