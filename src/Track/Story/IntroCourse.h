/*
 * Describes the hill as a formula of x and z, so that whatever stands on it can ask for its
 * height. Height gives the profile along the path, Ground lets it fall off to both sides, and
 * World moves such a point to its place in the scene.
 */
#pragma once

#include "Engine/Math/Vectors.h"

// The hill that the characters of the intro run over.
namespace Tornik::Track::IntroCourse
{
inline constexpr Vec3 Origin{0, 0, 17};
inline constexpr float CrestHeight = 2.6f;
inline constexpr float RiseLength = 9;
inline constexpr float DropLength = 7;
inline constexpr float PathHalfWidth = 1.25f;
inline constexpr float RidgeFlat = 1.6f; // to both sides of the path
inline constexpr float RidgeFalloff = 7;

[[nodiscard]] constexpr float Smooth(float t)
{
    return SmootherStep(t);
}
[[nodiscard]] constexpr float Height(float x)
{
    return x <= -RiseLength || x >= DropLength ? 0
           : x <= 0                            ? CrestHeight * Smooth((x + RiseLength) / RiseLength)
                                               : CrestHeight * (1 - Smooth(x / DropLength));
}
// Full height up to 1.6 beside the middle, then a bell curve: at z = 8.6 `aside` is 1, which
// leaves about 37 percent, or 0.96 at the crest.
[[nodiscard]] inline float Ground(float x, float z)
{
    const float aside = std::max(std::abs(z) - RidgeFlat, 0.0f) / RidgeFalloff;
    return Height(x) * std::exp(-aside * aside);
}
[[nodiscard]] constexpr Vec3 World(float x, float y, float z)
{
    return Origin + Vec3{x, y, z};
}
}
