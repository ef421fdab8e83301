#pragma once

namespace Tornik
{
// Smooth two-dimensional noise, the same on every machine: 0..1 with its middle at 0.5, 0.5 at whole numbers. One value
// in twenty lies above 0.79, one below 0.21.
[[nodiscard]] float Noise(float x, float y);
}
