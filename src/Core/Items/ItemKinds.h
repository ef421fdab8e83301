#pragma once

#include <array>
#include <string_view>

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
inline constexpr std::int32_t SuperTier = 2; // of a skill: that of Supernova
[[nodiscard]] constexpr bool IsTransformation(ItemKind kind)
{
    return kind == ItemKind::Rock || kind == ItemKind::Balloon || kind == ItemKind::Ghost;
}
// For logs and analytics.
[[nodiscard]] constexpr std::string_view NameOf(ItemKind kind)
{
    constexpr std::array<std::string_view, 27> Names = {
        "None",      "Saw",  "Trap",      "Shield",  "Rock",      "Balloon",  "Ghost",      "Lightning", "Boost",
        "Missile",   "Nova", "Supernova", "Magnet",  "Swap",      "Oil",      "Spring",     "BirdFlock", "GumRain",
        "Hourglass", "Sled", "Seagull",   "Snowman", "BeachBall", "AshCloud", "WindTunnel", "Mirror",    "Door"};
    const auto index = static_cast<std::size_t>(kind);
    return index < Names.size() ? Names[index] : Names[0];
}
// By ducking at the right moment.
[[nodiscard]] constexpr bool IsDodgeable(ItemKind kind)
{
    return kind == ItemKind::Lightning || kind == ItemKind::Missile || kind == ItemKind::Hourglass;
}
}
