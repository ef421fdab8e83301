#pragma once

#include "Engine/Math/Vectors.h"

// A runner that turns out to be elsewhere than it was drawn isn't moved there at once: the difference stays on screen
// as an offset and dies away, large ones quickly, the last bit gently.
namespace Tornik::Runner::CorrectionSmoothing
{
inline constexpr float SlowHalfLife = 0.225f; // seconds
inline constexpr float FastHalfLife = 0.07f;
inline constexpr float SlowBelow = 0.25f; // metres along the course

// The offset dt seconds later. What lies across the course is dropped.
[[nodiscard]] Vec3 Step(Vec3 offset, float dt);
}
