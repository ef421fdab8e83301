/*
 * Displaces a flag vertex as a pure function of its arguments, so nothing carries over between
 * frames and differing phases keep flags from moving in step.
 */
#include "Engine/Math/FlagCloth.h"

#include <algorithm>
#include <cmath>

namespace Tornik::FlagCloth
{
Vec3 Pose(Vec3 vertex, float weight, float time, float phase, float waveLength, float speed, float amplitude)
{
    const float wave = 2 * Pi / std::max(0.5f, waveLength);
    const float t = time + phase;
    const float gust = 0.75f + 0.25f * std::sin(0.55f * t) * std::sin(0.23f * t + 1.3f);
    const float main = std::sin(wave * vertex.X - t * speed);
    const float cross = std::sin(2.3f * wave * vertex.X - 1.9f * t * speed + 1.7f * vertex.Y);
    const float flutter = std::sin(11 * t + 3.1f * vertex.Y);
    // Each offset has a factor of weight, so a vertex of weight 0 stays exactly on the pole.
    return {vertex.X - (1 - std::cos(wave * vertex.X - t * speed)) * 0.05f * weight,
            vertex.Y - weight * weight * (1 - gust) * 0.18f, // it sags when the gust drops
            vertex.Z + gust * (0.8f * main + 0.2f * cross) * amplitude * weight +
                0.05f * weight * weight * weight * flutter};
}
}
