#pragma once

#include <cstdint>
#include <string_view>

namespace Tornik
{
class Object;
class Template;
}

namespace Tornik::Track
{
// What a thing of the scenery is. Its file says it, as <is kind="rock"/>; what says nothing is nothing of these.
// Further words tell it from others of its kind: <is kind="post lamp"/>.
enum class ThingKind : std::uint8_t
{
    None,
    Building, // stands level: on a slope it gets a plinth
    Hut,      // stands on the ground as it is
    Ground,   // part of the land: a cliff, a fall, ice
    Rock,     // looks another way from each side
    Stones,   // lie about, too low to hide anything
    Tree,
    Bush,
    Plant, // too low to hide anything
    Fence,
    Post, // a sign, a lamp, a bollard
    Stall,
    Vehicle,
    Animal,
    Person
};
[[nodiscard]] ThingKind KindOf(const Object& thing);
[[nodiscard]] ThingKind KindOf(const Template& what);
[[nodiscard]] bool IsAlso(const Object& thing, std::string_view word);
[[nodiscard]] bool IsAlso(const Template& what, std::string_view word);

template <typename Thing>
[[nodiscard]] bool IsBuilding(const Thing& thing)
{
    return KindOf(thing) == ThingKind::Building;
}
[[nodiscard]] constexpr bool IsStone(ThingKind kind)
{
    return kind == ThingKind::Rock || kind == ThingKind::Stones;
}
// No two of them are alike: each copy may have another size and face another way.
[[nodiscard]] constexpr bool IsGrown(ThingKind kind)
{
    return IsStone(kind) || kind == ThingKind::Tree || kind == ThingKind::Bush || kind == ThingKind::Plant ||
           kind == ThingKind::Animal;
}
// There are many of them: nobody misses one that would be in the way.
[[nodiscard]] constexpr bool IsLoose(ThingKind kind)
{
    return (IsGrown(kind) && kind != ThingKind::Animal) || kind == ThingKind::Fence || kind == ThingKind::Post;
}
[[nodiscard]] constexpr bool IsLow(ThingKind kind)
{
    return kind == ThingKind::Stones || kind == ThingKind::Plant;
}

void TurnRock(Object& rock, float x);   // so that each stands differently
void TintHouse(Object& house, float x); // no two neighbours have the same paint
}
