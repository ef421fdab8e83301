#include "Track/Scenery/Dressing.h"

#include "Track/RaceEye.h"
#include "Track/Scenery/MarkLook.h"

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

std::vector<Bounds> MarksOf(const Scenery& s)
{
    std::vector<Bounds> marks;
    for (const Ref<Object>& mark : s.FarMarks)
        if (mark)
            marks.push_back(Scenery::WorldBounds(*mark));
    return marks;
}

// Woods that stand before the finish's landmark as one sees it from the last metres.
void ClearFinishView(Scenery& s)
{
    constexpr float Near = 4, Far = 45;
    if (!s.Look.Marks->FinishMarkClear)
        return;
    const float finish = s.LevelLength;
    for (const Bounds& of : MarksOf(s))
    {
        if (of.Center().X < 0.9f * finish || of.Min.Z < 50)
            continue;
        const auto sight = [&](float edge, float z) { return finish + (edge - finish) * RaceEye::Share(z, of.Min.Z); };
        s.HeroClear.push_back({std::min(sight(of.Min.X, Near), sight(of.Min.X, Far)) - 2,
                               std::max(sight(of.Max.X, Near), sight(of.Max.X, Far)) + 2, true});
        Clear(s.FarForest,
              [&](const Object& thing)
              {
                  const Vec3 tree = thing.LocalPosition();
                  return tree.Z < of.Min.Z && tree.X > sight(of.Min.X, tree.Z) - 3 &&
                         tree.X < sight(of.Max.X, tree.Z) + 3;
              });
    }
}

void ClearFinishApproach(Scenery& s)
{
    constexpr float Deepest = 45;
    constexpr float Far = 50;
    constexpr float Room = 3;
    if (!s.Look.Marks->FinishMarkClear || s.Look.Marks->FinishClearFrom <= 0)
        return;
    for (const Bounds& of : MarksOf(s))
    {
        if (of.Center().X < 0.9f * s.LevelLength || of.Min.Z < Far)
            continue;
        for (float camera = s.Look.Marks->FinishClearFrom * s.LevelLength; camera <= s.LevelLength + 0.1f; camera += 6)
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

void ClearWoodsBeforeMarks(Scenery& s)
{
    constexpr float Farthest = 130;
    constexpr float Room = 6;
    ClearFinishView(s);
    if (!s.Look.Marks->MarkClearance)
        return;
    for (const Bounds& of : MarksOf(s))
    {
        if (of.Center().Z > Farthest)
            continue;
        const float face = s.Look.Marks->MarkClearSide ? of.Center().Z : of.Min.Z;
        Clear(s.FarForest,
              [&](const Object& thing)
              {
                  const Vec3 tree = thing.LocalPosition();
                  return tree.Z < face && tree.X > of.Min.X - Room && tree.X < of.Max.X + Room;
              });
    }
}

void ClearNearTreesBeforeMarks(Scenery& s)
{
    constexpr float Farthest = 60;
    ClearFinishApproach(s);
    if (!s.Look.Marks->MarkClearNear)
        return;
    for (const Bounds& of : MarksOf(s))
    {
        if (of.Min.Z > Farthest)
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
