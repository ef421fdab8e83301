#pragma once

#include <algorithm>

#include "Core/Track/FerrySpan.h"
#include "Engine/Math/Vectors.h"

// Depths across the course that its painters keep to, so that the camera sees every runner: also those in the deep
// lane, behind covers and in tunnels. Metres; z grows away from the camera.
namespace Tornik::Track::CourseLayout
{
inline constexpr float DeepLaneBackZ = 2.1f;
inline constexpr float TunnelDeepLane = 1.8f; // where its runner is
inline constexpr float TunnelCamBack = 11;    // the camera is at z = -11,
inline constexpr float TunnelCamLift = 1.9f;  // and so far above the top it looks over
inline constexpr float TunnelVisualRoof = 2.2f;
inline constexpr float StepRise = 0.3f;
inline constexpr float GirderDepth = 1.1f;
inline constexpr float RailHeight = 1;
inline constexpr float SeaBelowHarbour = 0.5f; // from the ground of its basins
inline constexpr float FoamRise = 0.045f;      // over water at rest, whose swell would hide it in places
inline constexpr float RackZ = 2.5f;           // of the rack railway's cars on their way up,
inline constexpr float RackReturnZ = 5.5f;     // and back
inline constexpr float TramZ = 1.2f;           // of the middle of its rails,
inline constexpr float TramDeckTop = 2.3f;     // and how high above them one stands
inline constexpr float ChairZ = 0.9f;
inline constexpr float ChairReturnZ = 2.6f;
inline constexpr float ChairHangerZ = 1.35f; // from the middle of a chair to the bar it hangs by

[[nodiscard]] constexpr float TunnelFrontZ(float halfWidth)
{
    return -0.08f - halfWidth;
}
// Where decks over the course begin, so that whoever runs below in the nearest lane is seen.
[[nodiscard]] constexpr float UpperDeckFrontZ(float halfWidth)
{
    return -0.2f * halfWidth;
}
[[nodiscard]] constexpr float FootbridgeFrontZ(float /*halfWidth*/)
{
    return 2.2f;
}
[[nodiscard]] constexpr float DeepLaneClearance(float coverFrontZ)
{
    return coverFrontZ - DeepLaneBackZ;
}

// What is left between a line of sight and a cover, above 0 when the runner is seen, and between the runner's head and
// the cover.
struct SightMargin
{
    float Sight;
    float Head;
};
// Over the height of a line from the camera to a point in the deep lane, at a depth.
[[nodiscard]] constexpr float SightHeight(float camera, float target, float z)
{
    return camera + (z + TunnelCamBack) * (target - camera) / (TunnelDeepLane + TunnelCamBack);
}
[[nodiscard]] constexpr SightMargin LowerRunnerMargin(float upperTop, float coverBottom, float coverFrontZ, float head)
{
    return {coverBottom - SightHeight(upperTop + TunnelCamLift, head, coverFrontZ), coverBottom - head};
}
// The front of a hill with a tunnel in it is cut away down to a lip, over which the camera sees to the tunnel's back.
inline constexpr float TunnelLipZ = -0.8f;
[[nodiscard]] constexpr float TunnelLip(float top, float roof)
{
    const float seen = SightHeight(top + TunnelCamLift, roof - 0.05f, TunnelLipZ);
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
    return {TunnelLip(top, roof) - SightHeight(top + TunnelCamLift, head, TunnelLipZ), roof - head};
}

// The rail of a rack railway under the middle of its car at x.
[[nodiscard]] constexpr float RackRailY(const Core::FerrySpan& car, float x)
{
    const float way = std::max(car.End - car.Start - car.DeckLength, 0.01f);
    return car.TopY - 0.9f + car.Rise * Clamp01((x - car.Start - car.DeckLength * 0.5f) / way);
}
}
