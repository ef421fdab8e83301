#pragma once

#include "Core/Items/ItemKind.h"

// What a kind is. A number that's no kind is nothing.
namespace Tornik::Core::ItemKinds
{
inline constexpr int Count = 19; // kinds that boxes give by chance

// Defence items go into the runner's first slot and answer the item button; all others into the second, with its own
// button.
[[nodiscard]] constexpr bool IsDefense(ItemKind kind)
{
    switch (kind)
    {
    case ItemKind::Shield:
    case ItemKind::Rock:
    case ItemKind::Balloon:
    case ItemKind::Ghost:
    case ItemKind::Boost:
    case ItemKind::Spring:
    case ItemKind::Sled:
    case ItemKind::WindTunnel:
    case ItemKind::Mirror:
    case ItemKind::Door:
        return true;
    default:
        return false;
    }
}
[[nodiscard]] constexpr bool IsSkill(ItemKind kind)
{
    return kind == ItemKind::Nova || kind == ItemKind::Supernova;
}
[[nodiscard]] constexpr bool IsTransformation(ItemKind kind)
{
    return kind == ItemKind::Rock || kind == ItemKind::Balloon || kind == ItemKind::Ghost;
}
// By ducking at the right moment.
[[nodiscard]] constexpr bool IsDodgeable(ItemKind kind)
{
    return kind == ItemKind::Lightning || kind == ItemKind::Missile || kind == ItemKind::Hourglass;
}
}
