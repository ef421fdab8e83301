#pragma once

#include <array>

#include "Core/Items/ItemKind.h"

namespace Tornik::Core
{
// The items that a new player gets to know one after the other.
class ItemPool
{
public:
    static constexpr std::array<ItemKind, 19> Order = {
        ItemKind::Boost,     ItemKind::Spring,     ItemKind::Shield, ItemKind::Balloon,   ItemKind::Saw,
        ItemKind::Trap,      ItemKind::Rock,       ItemKind::Ghost,  ItemKind::Missile,   ItemKind::Lightning,
        ItemKind::Oil,       ItemKind::Magnet,     ItemKind::Swap,   ItemKind::BirdFlock, ItemKind::GumRain,
        ItemKind::Hourglass, ItemKind::WindTunnel, ItemKind::Mirror, ItemKind::Door};
};
}
