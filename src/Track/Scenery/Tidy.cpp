#include "Track/Scenery/Decor.h"
#include "Track/Scenery/SceneryShapes.h"

#include "Track/Lanes.h"

// Things are strewn by their middle. What is wider than the room there is put right when all of them stand.
namespace Tornik::Track::Decor
{
namespace
{
template <typename Do>
void ForEachThing(const Scenery& s, Do&& call) // of what is high enough to be in the way
{
    constexpr float TooWide = 30; // land rather than a thing on it
    for (int i = 0; i < s.Static.ChildCount(); ++i)
    {
        Object& thing = s.Static.Child(i);
        const ThingKind kind = thing.IsDestroyed() || !thing.IsActive() ? ThingKind::None : KindOf(thing);
        if (kind == ThingKind::None || IsLow(kind))
            continue;
        if (const Bounds of = Scenery::WorldBounds(thing); of.Size().X <= TooWide)
            call(thing, kind, of);
    }
}

bool StandsIn(const Bounds& thing, const Bounds& house)
{
    const Vec3 middle = thing.Center(), quarter = thing.Size() * 0.25f;
    return middle.X > house.Min.X - quarter.X && middle.X < house.Max.X + quarter.X &&
           middle.Z > house.Min.Z - quarter.Z && middle.Z < house.Max.Z + quarter.Z && thing.Min.Y < house.Max.Y;
}
}

// A drift or a rock in the lanes looks like an obstacle.
void KeepOffLanes(Scenery& s)
{
    constexpr float Begins = Lanes::DeepLaneBackZ + 0.1f;
    constexpr float Shin = 0.35f; // metres over the course that nobody minds
    if (!s.Track)
        return;
    ForEachThing(s,
                 [&s](Object& thing, ThingKind, const Bounds& of)
                 {
                     const Vec3 middle = of.Center();
                     if (middle.Z <= 0 || of.Min.Z >= Begins || of.Max.Y < s.CourseHeight(middle.X) + Shin)
                         return;
                     const Vec3 at = thing.LocalPosition();
                     const float back = Begins - of.Min.Z;
                     Scenery::Move(thing, {0, s.GroundHeight(at.X, at.Z + back) - s.GroundHeight(at.X, at.Z), back});
                 });
}

void ClearHouses(Scenery& s)
{
    if (!s.Track)
        return;
    std::vector<std::pair<Object*, Bounds>> grown;
    std::vector<Bounds> houses;
    ForEachThing(s,
                 [&](Object& thing, ThingKind kind, const Bounds& of)
                 {
                     if (kind == ThingKind::Building || kind == ThingKind::Hut)
                         houses.push_back(of);
                     else if (IsGrown(kind))
                         grown.emplace_back(&thing, of);
                 });
    for (const auto& [thing, of] : grown)
        if (std::ranges::any_of(houses, [&](const Bounds& house) { return StandsIn(of, house); }))
            thing->Destroy();
}
}
