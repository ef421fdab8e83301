/*
 * Computes the depth and colour of a snow, ice or drift face from position, height limits and a
 * seed, and stores nothing in between. PointAt pushes a point back from the nearest plane, and
 * ColorAt then judges the resulting point by its height and by how far back it lies. Both draw on
 * the same patterns of layers, streams and hollows, so a change to one of those moves shape and
 * colour together.
 */
#include "Track/Routes/SnowRelief.h"

#include "Engine/Math/Noise.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track
{
using namespace CoursePalette;

// Where a wavy layer begins and ends: 0 up to 1.
float SnowRelief::Layers(float x, float y) const
{
    // The fraction climbs from 0 to 1 and drops back at once. Without the noise a layer is 1.25 m
    // high, as 0.8 * 1.25 = 1; the noise bends and tilts it.
    return Fraction(0.8f * y + 1.3f * Noise(0.07f * x + Seed, 7.1f) + 0.35f * Noise(0.3f * x, Seed + 2) +
                    0.45f * Noise(0.17f * x + 0.35f * y, Seed + 5));
}

float SnowRelief::Stream(float x, float y) const
{
    // Ice shows only where both noises are high. The first changes slowly with height and makes
    // upright runs, the second breaks them up.
    return SmoothStep(0.64f, 0.67f, Noise(0.55f * x + 0.08f * y + Seed, 3.3f)) *
           SmoothStep(0.25f, 0.3f, Noise(0.9f * x + Seed, 0.4f * y + 4));
}

float SnowRelief::Hollow(float x, float y, float down) const
{
    // Shifts x by height, so that the hollows wind instead of standing straight. Further down both
    // thresholds fall, from 0.64 and 0.86 to 0.44 and 0.74, which widens them.
    const float bent = x + 2.2f * (Noise(0.35f * y + Seed, 2.7f) - 0.5f);
    return SmoothStep(0.64f - 0.2f * down, 0.86f - 0.12f * down, Noise(0.3f * bent + Seed, 4.4f));
}

// Moves the point in depth alone; x and y come back unchanged, so callers can rely on them for
// joining.
Vec3 SnowRelief::PointAt(Vec2 at, float top, float crack) const
{
    const auto [x, y] = at;
    const float layer = SmoothStep(0.1f, 0.3f, Layers(x, y)), down = SmoothStep(0, 3.4f, top - y);
    const float relief =
        Style == SnowStyle::Snow
            ? 0.3f * Noise(0.32f * x + Seed, 0.18f * y + 1.3f) + 0.18f * Clamp01((top - y) / 2.5f) + 0.2f * layer
        : Style == SnowStyle::Ice
            ? 0.12f * layer + 0.3f * Noise(0.7f * x + Seed, 0.6f * y) +
                  0.22f * Noise(1.1f * x + 1.3f * Seed, 0.25f * y + 3) - 0.13f * Stream(x, y)
            : 0.34f * down * Hollow(x, y, down) + 0.32f * Noise(0.16f * x + Seed, 0.28f * y + 1.3f) + 0.22f * down;
    return {x, y, Z + 0.7f * crack + relief};
}

Color32 SnowRelief::ColorAt(Vec3 point, float bottom, float top) const
{
    // The least height of 0.3 avoids a division by zero in very low columns: a point 0.1 above the
    // bottom of one 0.1 high counts as a third of the way up.
    const float up = Clamp01((point.Y - bottom) / std::max(top - bottom, 0.3f));
    const float deep = Clamp01((point.Z - Z) / 0.6f);
    switch (Style)
    {
    case SnowStyle::Ice:
        return IceColor(point, up, deep);
    case SnowStyle::Drift:
        return DriftColor(point, up, deep);
    // Shares the default, so that a value outside the enum still returns a colour.
    case SnowStyle::Snow:
    default:
        return SnowColor(point, up, deep);
    }
}

Color32 SnowRelief::SnowColor(Vec3 p, float up, float deep) const
{
    const float layers = Layers(p.X, p.Y);
    // The difference of two steps makes a band: 0 below 0.4, full from 0.48 to 0.9, and 0 again
    // above 0.97.
    const float band = SmoothStep(0.4f, 0.48f, layers) - SmoothStep(0.9f, 0.97f, layers);
    Color32 color = Mix(SnowCool, SnowLit, SmoothStep(up));
    color = Mix(color, SnowDeep, (1 - up) * 0.2f * deep);
    color = Mix(color, SnowMid, 0.25f * Noise(0.35f * p.X + Seed, 0.6f * p.Y));
    color = Mix(color, SnowDeep, (1 - 0.4f * up) * 0.28f * band);
    // A thin bright line, fullest from 0.16 to 0.2, within the stretch of 0.1 to 0.3 where PointAt
    // steps the layer back.
    color = Mix(color, SnowLit, 0.45f * (SmoothStep(0.08f, 0.16f, layers) - SmoothStep(0.2f, 0.3f, layers)));
    return Darken(color, 0.08f * band);
}

Color32 SnowRelief::IceColor(Vec3 p, float up, float deep) const
{
    const float layers = Layers(p.X, p.Y);
    Color32 rock = Mix(GraniteDark, GraniteLit, 0.5f * Noise(0.9f * p.X + Seed, 0.22f * p.Y) + 0.35f);
    rock = Mix(rock, GraniteMid, 0.5f * deep);
    rock = Mix(rock, GraniteDark, 0.14f * (SmoothStep(0.3f, 0.5f, layers) - SmoothStep(0.78f, 0.96f, layers)));
    rock =
        Mix(rock, SnowLit,
            Noise(0.3f * p.X + Seed, 6) * 0.5f * (SmoothStep(0.08f, 0.16f, layers) - SmoothStep(0.2f, 0.28f, layers)));
    Color32 ice = Mix(IceCool, IceMid, SmoothStep(0.2f, 0.8f, up));
    if (Noise(1.7f * p.X + Seed, 0.15f * p.Y) > 0.72f)
        ice = Mix(ice, IceLit, 0.6f);
    const float stream = Stream(p.X, p.Y);
    // Snow caps the uppermost part last, over rock and ice alike, but at full strength a stream
    // lets only 0.4 of it through.
    return Mix(Mix(rock, ice, stream), SnowLit, (1 - 0.6f * stream) * SmoothStep(0.86f, 1, up));
}

Color32 SnowRelief::DriftColor(Vec3 p, float up, float deep) const
{
    const float hollow = Hollow(p.X, p.Y, 1 - up);
    Color32 color = Mix(SnowCool, SnowLit, SmoothStep(0.1f, 1, up));
    color = Mix(color, ScoopDeep,
                (1 - up) * 0.3f * deep + (1 - 0.6f * up) * 0.78f * hollow + 0.3f * SmoothStep(0.2f, 0, up));
    color = Mix(color, SnowMid, 0.22f * Noise(0.21f * p.X + Seed, 0.33f * p.Y));
    // The seam runs where three times the relative height equals this value: a noise of 0.5 gives
    // 1.4, a little under halfway up.
    const float seam = 1.6f * Noise(0.05f * p.X + Seed, 3.3f) + 0.6f;
    return Mix(color, SnowDeep, 0.12f * SmoothStep(0.18f, 0, std::abs(3 * up - seam)));
}
}
