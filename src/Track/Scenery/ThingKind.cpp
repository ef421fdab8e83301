#include "Track/Scenery/ThingKind.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string_view>
#include <utility>

#include "Base/Log.h"
#include "Base/Text.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Kind.h"
#include "Engine/Scene/Object.h"
#include "Engine/Scene/Template.h"
#include "Track/Look/CourseShades.h"

namespace Tornik::Track
{
ThingKind KindOf(const Object& thing)
{
    static constexpr std::array<std::pair<std::string_view, ThingKind>, 14> Names = {{{"building", ThingKind::Building},
                                                                                      {"hut", ThingKind::Hut},
                                                                                      {"ground", ThingKind::Ground},
                                                                                      {"rock", ThingKind::Rock},
                                                                                      {"stones", ThingKind::Stones},
                                                                                      {"tree", ThingKind::Tree},
                                                                                      {"bush", ThingKind::Bush},
                                                                                      {"plant", ThingKind::Plant},
                                                                                      {"fence", ThingKind::Fence},
                                                                                      {"post", ThingKind::Post},
                                                                                      {"stall", ThingKind::Stall},
                                                                                      {"vehicle", ThingKind::Vehicle},
                                                                                      {"animal", ThingKind::Animal},
                                                                                      {"person", ThingKind::Person}}};
    const Kind* const said = thing.Get<Kind>();
    if (!said)
        return ThingKind::None;
    const std::string_view first = std::string_view(said->Name).substr(0, said->Name.find(' '));
    const auto* const known = std::ranges::find(Names, first, &std::pair<std::string_view, ThingKind>::first);
    if (known != Names.end())
        return known->second;
    Log::Warning("\"" + thing.Name + "\" is of an unknown kind: " + said->Name);
    return ThingKind::None;
}

ThingKind KindOf(const Template& what)
{
    return KindOf(what.Sample());
}

bool IsAlso(const Object& thing, std::string_view word)
{
    const Kind* const said = thing.Get<Kind>();
    if (!said)
        return false;
    const auto words = Text::Split(said->Name, ' ');
    return std::ranges::find(words, word) != words.end();
}

bool IsAlso(const Template& what, std::string_view word)
{
    return IsAlso(what.Sample(), word);
}

void TintHouse(Object& house, float x)
{
    constexpr std::array<std::uint32_t, 5> Paints = {0xFFFFFF, 0xFFE3C8, 0xDDE9F6, 0xF8D2C4, 0xE4EFD2};
    const float chance = Fraction(std::sin(23.7f * x + 4.1f) * 43758.547f);
    const auto paint = static_cast<std::size_t>(chance * Paints.size()) % Paints.size();
    for (MeshRenderer* part : house.GetAllBelow<MeshRenderer>())
        part->Properties.Set("_BaseColor", Color::FromHex(Paints[paint]));
}

void TurnRock(Object& rock, float x)
{
    const auto chance = [x](float by, float from, float wide) { return Fraction(std::sin(by * x + from) * wide); };
    const float a = chance(17.31f, 1.3f, 43758.547f), b = chance(41.07f, 2.9f, 24634.635f),
                c = chance(7.77f, 5.1f, 13579.24f);
    const float size = 0.75f + 0.5f * b;
    const Vec3 own = rock.LocalScale();
    rock.SetLocalRotation(Quaternion::Euler((c - 0.5f) * 12, 360 * a, (b - 0.5f) * 10));
    rock.SetLocalScale({own.X * (c < 0.5f ? -size : size), own.Y * (0.85f + 0.3f * a) * size, own.Z * size});
}
}
