#pragma once

#include <vector>

#include "Runner/SlimePartsSet.h"

// The bodies of the ten elements. All run in the same way and are told apart by their outline first, by their colour
// second: a drop, a flame, a mushroom, a turtle ...
namespace Tornik::Runner::SlimeShapes
{
inline constexpr float HalfHeight = 0.44f; // of every body without its crest, metres

[[nodiscard]] const std::vector<SlimePartsSetPtr>& All(); // by element, made at the first call

// The forms that items give a runner, in the place of its body.
[[nodiscard]] MeshPtr Rock();
[[nodiscard]] MeshPtr Balloon();
[[nodiscard]] MeshPtr Ghost();
}
