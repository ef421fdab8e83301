#pragma once

#include <algorithm>

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Vectors.h"
#include "Track/Lanes.h"
#include "Track/RaceEye.h"

// Measures that several painters of the course share. Metres; who stands where across it is told by Lanes.
namespace Tornik::Track::CourseLayout
{
inline constexpr float TunnelVisualRoof = 2.2f;
inline constexpr float StepRise = 0.3f;
inline constexpr float GirderDepth = 1.1f;
inline constexpr float RailHeight = 1;
inline constexpr float SeaBelowHarbour = 0.5f; // from the ground of its basins
inline constexpr float FoamRise = 0.045f;      // over water at rest, whose swell would hide it in places
inline constexpr float TramDeckTop = Core::TrackProfile::TramFloor;
inline constexpr float CragHalf = 4.9f; // of the rock that a boulder of the Alps rolls from

// Where signs and lamps stand, before which nothing else may.
inline constexpr float SignBehindFork = 4;
inline constexpr float SignBeforeRide = 18;
inline constexpr float LampBeforeLanding = 18;
inline constexpr float StartGateX = 3; // ahead of the line, so that the whole field sees it

[[nodiscard]] constexpr float TunnelFrontZ(float halfWidth)
{
    return -0.08f - halfWidth;
}

// What is left between a line of sight and a cover, above 0 when the runner is seen, and between the runner's head and
// the cover.
struct SightMargin
{
    float Sight;
    float Head;
};
// Over the height of a line from the eye above some top to a point in the deepest lane, at a depth.
[[nodiscard]] constexpr float SightHeight(float top, float target, float z)
{
    return RaceEye::LineAt(top + RaceEye::Up, target, Lanes::Outermost, z);
}
[[nodiscard]] constexpr SightMargin LowerRunnerMargin(float upperTop, float coverBottom, float coverFrontZ, float head)
{
    return {coverBottom - SightHeight(upperTop, head, coverFrontZ), coverBottom - head};
}
// The front of a hill with a tunnel in it is cut away down to a lip, over which the camera sees to the tunnel's back.
inline constexpr float TunnelLipZ = -0.8f;
[[nodiscard]] constexpr float TunnelLip(float top, float roof)
{
    const float seen = SightHeight(top, roof - 0.05f, TunnelLipZ);
    return seen < roof + 0.05f ? roof + 0.05f : std::min(seen, top - 0.02f);
}
// As shown: as high as the hill has room for, and never lower than in the race.
[[nodiscard]] constexpr float TunnelRoof(float top, float floor, float roofOfRace, float headroom = TunnelVisualRoof)
{
    return std::max(std::min(floor + headroom, top - 0.3f), roofOfRace);
}
[[nodiscard]] constexpr SightMargin TunnelHeadMargin(float top, float floor, float roofOfRace, float runnerHeight)
{
    const float roof = TunnelRoof(top, floor, roofOfRace);
    const float head = roofOfRace - 1 + runnerHeight; // of one whose feet are a metre below the race's roof
    return {TunnelLip(top, roof) - SightHeight(top, head, TunnelLipZ), roof - head};
}

// The rail of a rack railway under the middle of its car at x.
[[nodiscard]] constexpr float RackRailY(const Core::FerrySpan& car, float x)
{
    const float way = std::max(car.End - car.Start - car.DeckLength, 0.01f);
    return car.TopY - Core::TrackProfile::RackFloor + car.Rise * Clamp01((x - car.Start - car.DeckLength * 0.5f) / way);
}
}
