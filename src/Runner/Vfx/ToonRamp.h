#pragma once

#include <cstdint>

namespace Tornik::Runner
{
// Colours of a toon picture from its shade to its light, and how they change as it grows old.
enum class ToonRamp : std::int32_t
{
    Fire,
    Smoke,
    SmokeDark,
    Goo,
    Char,
    Ash,
    FlashWarm,
    Electric,
    Bone,
    Ice,
    Scorch,
    Dust,
    White,
    Ember,
    Pure,
    Water,
    Poison,
    Shadow,
    Metal,
    Leaf,
    Stone
};
}
