#pragma once

#include <cstdint>

// The race's own trigonometry in single precision, since libraries differ in the last bit and a race must not. Angles
// are radians.
namespace Tornik::Core::DMath
{
inline constexpr float Pi = 3.1415927f;
inline constexpr float TwoPi = 6.2831855f;
inline constexpr float HalfPi = 1.5707964f;

[[nodiscard]] float Cos(float x);
[[nodiscard]] float Sin(float x);
[[nodiscard]] float QuarterAt(float part); // cosine of a part of the quarter turn
[[nodiscard]] float Atan(float x);
[[nodiscard]] float Atan2(float y, float x); // above -Pi, up to Pi
}
