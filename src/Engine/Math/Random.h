#pragma once

#include "Engine/Math/Vectors.h"

// Chance for what is only seen. The race has its own.
namespace Tornik::Random
{
void Seed(std::uint32_t seed);

[[nodiscard]] float Value(); // 0..1
[[nodiscard]] float Between(float min, float max);
[[nodiscard]] int Between(int min, int end); // min..end-1; min when there is nothing between
[[nodiscard]] Vec2 InCircle();               // of radius 1, evenly spread
[[nodiscard]] Vec3 InSphere();
}
