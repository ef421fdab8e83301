#pragma once

#include <cstdint>

namespace Tornik::Runner
{
// A picture of the atlas that the toon channels draw from. Star and Flame are moving ones, four pictures each.
enum class ToonShape : std::int32_t
{
    Star,
    StarB,
    StarC,
    StarD,
    Flame,
    FlameB,
    FlameC,
    FlameD,
    Billow,
    BillowB,
    BillowC,
    BillowD,
    Chunk,
    ChunkB,
    ChunkC,
    Ash,
    GooDrop,
    GooBlob,
    GooSplat,
    GooSplatB,
    Puddle,
    Scorch,
    Ring,
    Spark,
    Skull,
    Ribs,
    Pelvis,
    Bone,
    Shard,
    Streak,
    Cloud,
    Ember,
    Bubble,
    Swirl,
    SwirlB,
    Slash,
    Bolt,
    Nut,
    Gear,
    Leaf,
    LeafB
};
}
