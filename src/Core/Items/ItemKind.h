#pragma once

#include <cstdint>

namespace Tornik::Core
{
// Items and abilities. Saves, replays and the network store the numbers.
enum class ItemKind : std::uint8_t
{
    None,
    Saw, // players read TOPAÇ, SPINNER; the saw on a course is a HazardKind
    Trap,
    Shield,
    Rock,
    Balloon,
    Ghost,
    Lightning,
    Boost,
    Missile,
    Nova,
    Supernova,
    Magnet,
    Swap,
    Oil,
    Spring,
    BirdFlock,
    GumRain,
    Hourglass,
    Sled,
    Seagull,
    Snowman,
    BeachBall,
    AshCloud,
    WindTunnel,
    Mirror,
    Door
};
}
