#pragma once

#include "Engine/Math/Vectors.h"

// How painters of the course mix their colours, and the chance that varies them: the same course in every race.
namespace Tornik::Track
{
[[nodiscard]] constexpr Color32 Mix(Color32 a, Color32 b, float t)
{
    t = Clamp01(t);
    const auto part = [t](std::uint8_t from, std::uint8_t to)
    {
        return static_cast<std::uint8_t>(static_cast<float>(from) +
                                         static_cast<float>(static_cast<int>(to) - static_cast<int>(from)) * t);
    };
    return {part(a.R, b.R), part(a.G, b.G), part(a.B, b.B), part(a.A, b.A)};
}
[[nodiscard]] constexpr Color32 Lighten(Color32 c, float t)
{
    return Mix(c, {255, 255, 255, 255}, t);
}
[[nodiscard]] constexpr Color32 Darken(Color32 c, float t)
{
    return Mix(c, {0, 0, 0, 255}, t);
}

// The same for colours that are still exact.
[[nodiscard]] constexpr Color Lighten(Color c, float t)
{
    return Lerp(c, Color::White(), t);
}
[[nodiscard]] constexpr Color Darken(Color c, float t)
{
    return Lerp(c, Color::Black(), t);
}
[[nodiscard]] inline Color ToColor(Color32 c)
{
    const auto part = [](std::uint8_t v) { return static_cast<float>(v) / 255; };
    return {part(c.R), part(c.G), part(c.B), part(c.A)};
}
[[nodiscard]] inline Color32 MixExactly(Color32 a, Color32 b, float t)
{
    return ToColor32(Lerp(ToColor(a), ToColor(b), t));
}

// How far it is from one place to another, gently at both ends.
using Tornik::SmoothStep;
[[nodiscard]] constexpr float SmoothStep(float from, float to, float at)
{
    return SmoothStep((at - from) / (to - from));
}

[[nodiscard]] inline float Fraction(float value)
{
    return value - std::floor(value);
}
// 0 up to 1, without any pattern that a player would see.
[[nodiscard]] float Hash(float value);
[[nodiscard]] float Hash(float value, int about); // another chance at the same place
[[nodiscard]] inline float Hash(int number, int about)
{
    return Hash(static_cast<float>(number), about);
}
}
