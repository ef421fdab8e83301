#pragma once

#include "Engine/Math/Vectors.h"

namespace Tornik
{
// How bright a colour is to the eye: 0 to 1.
[[nodiscard]] inline float Luminance(Color color)
{
    const Color linear = ToLinear(color);
    return 0.2126f * linear.R + 0.7152f * linear.G + 0.0722f * linear.B;
}

// How well two luminances can be told apart: 1 to 21.
[[nodiscard]] constexpr float Contrast(float a, float b)
{
    return (std::max(a, b) + 0.05f) / (std::min(a, b) + 0.05f);
}
}
