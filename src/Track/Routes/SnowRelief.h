#pragma once

#include <cstdint>

#include "Engine/Math/Vectors.h"

namespace Tornik::Track
{
enum class SnowStyle : std::uint8_t
{
    Snow,  // in layers
    Ice,   // that has run down over granite
    Drift, // hollowed out by the wind
};

// The face of a body of snow or ice: how deep it lies and what colour it has.
struct SnowRelief
{
    SnowStyle Style;
    float Z; // of its nearest points
    float Seed;

    // `crack`: 0..1, how much of the deck there lies in a gap.
    [[nodiscard]] Vec3 PointAt(Vec2 at, float top, float crack) const;
    [[nodiscard]] Color32 ColorAt(Vec3 point, float bottom, float top) const;

private:
    [[nodiscard]] float Layers(float x, float y) const;
    [[nodiscard]] float Stream(float x, float y) const;
    [[nodiscard]] float Hollow(float x, float y, float down) const;
    [[nodiscard]] Color32 SnowColor(Vec3 p, float up, float deep) const;
    [[nodiscard]] Color32 IceColor(Vec3 p, float up, float deep) const;
    [[nodiscard]] Color32 DriftColor(Vec3 p, float up, float deep) const;
};
}
