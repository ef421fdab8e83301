#pragma once

#include <vector>

#include "Engine/Math/Vectors.h"

// How a value goes over a lifetime, along a line or through a clip.
namespace Tornik
{
struct CurveKey
{
    float Time = 0;
    float Value = 0;
};

// Straight between its keys, level before the first and after the last. Without keys it is 1.
class Curve
{
public:
    Curve() = default;
    Curve(std::initializer_list<CurveKey> keys) : Keys(keys) {}
    static Curve Linear(float from, float to) { return {{0, from}, {1, to}}; }

    std::vector<CurveKey> Keys;
    [[nodiscard]] float At(float time) const;
};

// Colours and opacities with keys of their own. Without keys white and opaque.
class Gradient
{
public:
    struct ColorKey
    {
        float Time = 0;
        Tornik::Color Color; // its alpha doesn't count
    };
    Gradient() = default;
    Gradient(std::vector<ColorKey> colors, std::vector<CurveKey> alphas)
        : Colors(std::move(colors)), Alphas(std::move(alphas))
    {
    }

    std::vector<ColorKey> Colors;
    std::vector<CurveKey> Alphas;
    [[nodiscard]] Color At(float time) const;
};

// A value drawn anew for each particle.
struct Range
{
    float Min = 0;
    float Max = 0;

    Range() = default;
    Range(float value) : Min(value), Max(value) {}
    Range(float min, float max) : Min(min), Max(max) {}
};
}
