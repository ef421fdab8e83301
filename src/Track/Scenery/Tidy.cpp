#include "Track/Scenery/Decor.h"
#include "Track/Scenery/SceneryShapes.h"

#include "Core/Track/TrackProfile.h"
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

// What grows needs room beside the wall, too.
bool StandsIn(const Bounds& thing, ThingKind kind, const Bounds& house)
{
    const Vec3 middle = thing.Center(), quarter = thing.Size() * (IsGrown(kind) ? 0.25f : 0.0f);
    return middle.X > house.Min.X - quarter.X && middle.X < house.Max.X + quarter.X &&
           middle.Z > house.Min.Z - quarter.Z && middle.Z < house.Max.Z + quarter.Z && thing.Min.Y < house.Max.Y;
}
}

// A drift or a rock in the lanes looks like an obstacle.
void KeepOffLanes(Scenery& s)
{
    constexpr float Shin = 0.35f; // metres over the way that nobody minds
    constexpr float Room = 0.1f;
    if (!s.Track)
        return;
    const auto lanesEnd = [&s](const Bounds& of)
    {
        for (const Core::LedgeSpan& deck : s.Track->Ledges()) // footbridges lie behind the course
            if (deck.Kind == Core::DeckKind::Footbridge && of.Max.X > deck.Start - 1 && of.Min.X < deck.End + 1 &&
                of.Max.Y > deck.TopY + Shin)
                return Core::TrackProfile::FootbridgeBackZ;
        return of.Max.Y > s.CourseHeight(of.Center().X) + Shin ? Lanes::DeepLaneBackZ : 0;
    };
    ForEachThing(s,
                 [&](Object& thing, ThingKind, const Bounds& of)
                 {
                     const float back = lanesEnd(of) + Room - of.Min.Z;
                     if (of.Center().Z <= 0 || back <= Room)
                         return;
                     const Vec3 at = thing.LocalPosition();
                     Scenery::Move(thing, {0, s.GroundHeight(at.X, at.Z + back) - s.GroundHeight(at.X, at.Z), back});
                 });
}

void ClearHouses(Scenery& s)
{
    if (!s.Track)
        return;
    struct Small
    {
        Object* Thing;
        ThingKind Kind;
        Bounds Of;
    };
    std::vector<Small> small;
    std::vector<Bounds> houses;
    ForEachThing(s,
                 [&](Object& thing, ThingKind kind, const Bounds& of)
                 {
                     if (kind == ThingKind::Building || kind == ThingKind::Hut)
                         houses.push_back(of);
                     else if (IsGrown(kind) || kind == ThingKind::Post || kind == ThingKind::Stall)
                         small.push_back({&thing, kind, of});
                 });
    for (const Small& it : small)
        if (std::ranges::any_of(houses, [&](const Bounds& house) { return StandsIn(it.Of, it.Kind, house); }))
            it.Thing->Destroy();
}
}
