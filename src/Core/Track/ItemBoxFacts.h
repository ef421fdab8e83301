#pragma once

#include <cstdint>
#include <limits>

#include "Core/Items/BoxType.h"

namespace Tornik::Core
{
// What lies ahead of an item box.
enum class BoxContext : std::uint8_t
{
    None,
    Gap,
    Gate,
    Crush,
    Bottleneck,
    Flat,
    Final
};

// What a station, the boxes offered at one place, asks of a runner.
enum class StationKind : std::uint8_t
{
    Cross, // a fork on open ground
    Route,
    Bar, // a fork at an obstacle
    Risky,
    Pad,
    Single,
    Final
};

// What the course knows of one item box besides where it is.
struct ItemBoxFacts
{
    std::uint8_t Tag = 0; // of BoxTags, never a fork's
    bool Defensive = false;
    bool ForkGround = false; // the lower choice of a fork
    int Segment = 0;         // index of the segment that brought it

    int Layer = -1;                                         // index of the deck it stands on; -1 = the ground
    float Rest = 0;                                         // metres above that floor
    float Ceiling = std::numeric_limits<float>::infinity(); // lowest deck over it
    int Station = 0;                                        // boxes of one pick share it
    BoxType Type = BoxType::Attack;
    BoxContext Context = BoxContext::None;
};
}
