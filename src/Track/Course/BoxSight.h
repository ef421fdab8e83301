#pragma once

#include "Engine/Math/Vectors.h"

namespace Tornik::Core
{
class TrackProfile;
}

// Whether something that stands beside the course would hide an item box from a runner who comes towards it. It asks
// what the race's camera sees at several moments of the way there.
namespace Tornik::Track::BoxSight
{
inline constexpr float ApproachMeters = 6;  // nearest runner, before the box
inline constexpr float ApproachFar = 8.5f;  // farthest
inline constexpr float ApproachStep = 0.5f; //
inline constexpr float NearDepth = 30;      // small things farther back hide nothing,
inline constexpr float BuildingDepth = 60;  // nor do buildings beyond this

[[nodiscard]] constexpr Bounds Around(Vec3 center, Vec3 half)
{
    return {center - half, center + half};
}

// On a plane a metre before the camera.
struct Picture
{
    Vec2 Low;
    Vec2 High;

    [[nodiscard]] bool IsEmpty() const { return High.X <= Low.X; }
    [[nodiscard]] bool Overlaps(const Picture& o) const
    {
        return Low.X < o.High.X && o.Low.X < High.X && Low.Y < o.High.Y && o.Low.Y < High.Y;
    }
};
[[nodiscard]] Vec3 CameraOf(const Core::TrackProfile& profile, float runner); // who stands there
[[nodiscard]] Picture See(Vec3 camera, const Bounds& thing);
[[nodiscard]] Picture Window(const Core::TrackProfile& profile, int box, Vec3 camera); // of a box with room around it

// The first box that something hides, or -1. Boxes that are picked up in a row are looked at from where the first one
// is. What lies deeper than `maxDepth` hides none.
[[nodiscard]] int Blocking(const Core::TrackProfile& profile, const Bounds& thing, float maxDepth,
                           bool fromFirstInRow = true);

// Where a sign of that height and depth hides no box: the nearest place to x, or x itself where there is none.
[[nodiscard]] float SignX(const Core::TrackProfile& profile, float x, float front, float back, float height);
}
