#pragma once

#include <algorithm>

#include "Engine/Math/Vectors.h"

// From where a race is seen, which the camera asks as well as whoever builds something that it has to look over, under
// or past. Metres; the eye stands before the course and looks along z.
namespace Tornik::Track::RaceEye
{
inline constexpr float Back = 11;      // from the middle of the course
inline constexpr float Up = 1.7f;      // over the feet of whoever it follows,
inline constexpr float Ahead = 3.2f;   // and so far ahead, at a speed that is usual
inline constexpr float EdgeZ = -3.08f; // of the course, as it sees it

// How high the line from an eye at some height to a point passes a depth.
[[nodiscard]] constexpr float LineAt(float eyeY, float y, float z, float at)
{
    return eyeY + (at + Back) * (y - eyeY) / (z + Back);
}
// How high something may be at a depth before the course without hiding its edge.
[[nodiscard]] constexpr float HighestBefore(float edgeY, float z)
{
    constexpr float Slack = 0.12f;
    return LineAt(edgeY + Up, edgeY, EdgeZ, z) - Slack;
}
// How wide a thing at one depth is that hides something a metre wide at a depth behind it.
[[nodiscard]] constexpr float Share(float z, float behind)
{
    return (z + Back) / (behind + Back);
}
// How high the picture reaches there, over the course.
[[nodiscard]] constexpr float FrameTop(float z)
{
    return (z + Back) * 0.52f + Up;
}

inline constexpr float AimReach = 12; // metres ahead at which the way down counts in full

// So much lower it stands before the course falls, for a runner at x. `heightAt` is asked up to AimReach ahead.
template <typename HeightAt>
[[nodiscard]] float AimLower(float x, float feet, HeightAt&& heightAt)
{
    constexpr int Samples = 4;
    constexpr float Ignores = 0.5f; // of the drop
    constexpr float Part = 0.75f;   // of the rest
    constexpr float Most = 2.4f;    // so that a jump still fits in above
    float drop = 0;                 // what is nearer counts less: it's seen beside the runner
    for (int i = 1; i <= Samples; ++i)
    {
        const float part = static_cast<float>(i) / Samples;
        drop = std::max(drop, part * (feet - heightAt(x + part * AimReach)));
    }
    return std::clamp((drop - Ignores) * Part, 0.0f, Most);
}
// Of the eye, for a runner who stands at x.
template <typename HeightAt>
[[nodiscard]] Vec3 For(float x, HeightAt&& heightAt)
{
    const float feet = heightAt(x);
    return {x + Ahead, feet + Up - AimLower(x, feet, heightAt), -Back};
}
}
