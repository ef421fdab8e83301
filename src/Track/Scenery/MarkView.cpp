#include "Track/Scenery/Dressing.h"

#include "Track/RaceEye.h"

// Trees that have grown up before a landmark go, and near the finish whatever stands between it and the runners.
namespace Tornik::Track::Dressing
{
namespace
{
template <typename Test>
void Clear(Object& root, Test&& isInTheWay)
{
    for (int i = root.ChildCount() - 1; i >= 0; --i)
        if (Object& child = root.Child(i); !child.IsDestroyed() && isInTheWay(child))
            child.Destroy();
}

void ClearFinishApproach(Scenery& s)
{
    constexpr float Deepest = 45;
    constexpr float Far = 50;
    constexpr float Room = 3;
    if (!s.Look.FinishMarkClear || s.Look.FinishClearFrom <= 0)
        return;
    for (const Ref<Object>& mark : s.FarMarks)
    {
        const Bounds of = mark ? Scenery::WorldBounds(*mark) : Bounds{};
        if (!mark || of.Center().X < 0.9f * s.LevelLength || of.Min.Z < Far)
            continue;
        for (float camera = s.Look.FinishClearFrom * s.LevelLength; camera <= s.LevelLength + 0.1f; camera += 6)
        {
            const auto isInTheWay = [&](const Object& thing)
            {
                const Vec3 at = thing.LocalPosition();
                const float part = RaceEye::Share(at.Z, of.Min.Z);
                return at.Z < of.Min.Z && at.Z <= Deepest && at.X > Lerp(camera, of.Min.X, part) - Room &&
                       at.X < Lerp(camera, of.Max.X, part) + Room;
            };
            Clear(s.Static, [&](const Object& thing) { return KindOf(thing) == ThingKind::Tree && isInTheWay(thing); });
            Clear(s.FarForest, isInTheWay);
        }
    }
}
}

void ClearNearTreesBeforeMarks(Scenery& s)
{
    constexpr float Farthest = 60;
    ClearFinishApproach(s);
    if (!s.Look.MarkClearNear)
        return;
    for (const Ref<Object>& mark : s.FarMarks)
    {
        const Bounds of = mark ? Scenery::WorldBounds(*mark) : Bounds{};
        if (!mark || of.Min.Z > Farthest)
            continue;
        Clear(s.Static,
              [&of](const Object& thing)
              {
                  const Vec3 at = thing.LocalPosition();
                  const float room = 2 + 0.35f * (of.Min.Z - at.Z);
                  return at.Z < of.Min.Z && at.X >= of.Min.X - room && at.X <= of.Max.X + room &&
                         KindOf(thing) == ThingKind::Tree;
              });
    }
}
}
