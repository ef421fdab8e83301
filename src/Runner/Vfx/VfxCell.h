#pragma once

#include <cstdint>

namespace Tornik::Runner
{
// A picture of the sheet that the channels up to Chunk draw from.
enum class VfxCell : std::int32_t
{
    Soft,
    Star,
    Sparkle,
    Streak,
    Ring,
    Smoke,
    Shard,
    Flame,
    Ice,
    Bubble,
    Debris,
    Drop,
    Bolt,
    Chip,
    Leaf,
    Glow
};
}
