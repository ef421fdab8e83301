#include "Track/Course/BoxSight.h"

#include <limits>

#include "Core/Track/TrackProfile.h"
#include "Track/Look/ItemBoxLook.h"
#include "Track/RaceEye.h"

namespace Tornik::Track::BoxSight
{
namespace
{
Bounds BoxBounds(const Core::TrackProfile& profile, int box, float room)
{
    using namespace ItemBoxLook;
    const auto index = static_cast<std::size_t>(box);
    const float x = profile.ItemBoxes()[index];
    const float base = profile.HeightAt(x) + profile.ItemBoxHeights()[index];
    return Around({x, base + HoverMeters, ViewDepth(profile, x, base)},
                  {HalfWidth + room, HalfHeight + room, HalfDepth});
}

// How far a box lies behind the first one that is picked up with it.
float StationLead(const Core::TrackProfile& profile, int box)
{
    int first = box;
    while (first > 0 && profile.StationOf(first - 1) == profile.StationOf(box))
        --first;
    const auto& boxes = profile.ItemBoxes();
    return std::max(0.0f, boxes[static_cast<std::size_t>(box)] - boxes[static_cast<std::size_t>(first)]);
}
}

Vec3 CameraOf(const Core::TrackProfile& profile, float runner)
{
    return RaceEye::For(runner, [&profile](float at) { return profile.HeightAt(at); });
}

Picture See(Vec3 camera, const Bounds& thing)
{
    constexpr float Near = 0.1f;
    constexpr float Far = std::numeric_limits<float>::max();
    Picture seen{{Far, Far}, {-Far, -Far}};
    for (const float z : {thing.Min.Z, thing.Max.Z})
        if (const float away = z - camera.Z; away > Near)
            for (const float x : {thing.Min.X, thing.Max.X})
                for (const float y : {thing.Min.Y, thing.Max.Y})
                {
                    const Vec2 at{(x - camera.X) / away, (y - camera.Y) / away};
                    seen.Low = {std::min(seen.Low.X, at.X), std::min(seen.Low.Y, at.Y)};
                    seen.High = {std::max(seen.High.X, at.X), std::max(seen.High.Y, at.Y)};
                }
    return seen.High.X < seen.Low.X ? Picture{} : seen;
}

Picture Window(const Core::TrackProfile& profile, int box, Vec3 camera)
{
    return See(camera, BoxBounds(profile, box, ItemBoxLook::ClearMeters));
}

int Blocking(const Core::TrackProfile& profile, const Bounds& thing, float maxDepth, bool fromFirstInRow)
{
    constexpr float Reach = 40;
    constexpr float Tolerance = 0.01f;
    if (thing.Center().Z > maxDepth)
        return -1;
    const int count = static_cast<int>(profile.ItemBoxes().size());
    for (int box = 0; box < count; ++box)
    {
        const float x = profile.ItemBoxes()[static_cast<std::size_t>(box)];
        if (x < thing.Min.X - Reach || x > thing.Max.X + Reach)
            continue;
        const float farthest = ApproachFar + Tolerance + (fromFirstInRow ? StationLead(profile, box) : 0);
        for (float approach = ApproachMeters; approach <= farthest; approach += ApproachStep)
        {
            const Vec3 camera = CameraOf(profile, x - approach);
            const Picture seen = See(camera, thing);
            if (!seen.IsEmpty() && seen.Overlaps(Window(profile, box, camera)))
                return box;
        }
    }
    return -1;
}

float SignX(const Core::TrackProfile& profile, float x, float front, float back, float height)
{
    constexpr float HalfWidth = 1.8f;
    constexpr float Step = 0.5f;
    constexpr int Steps = 20;
    const auto isClear = [&](float at)
    {
        const float ground = profile.HeightAt(at);
        return Blocking(profile, {{at - HalfWidth, ground, front}, {at + HalfWidth, ground + height, back}},
                        NearDepth) < 0;
    };
    for (int i = 0; i <= Steps; ++i)
        for (const float aside : {-Step, Step})
            if (const float at = x + aside * static_cast<float>(i); isClear(at))
                return at;
    return x;
}
}
