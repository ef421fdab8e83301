#include "Core/Levels/BoxWorlds.h"

#include <algorithm>

#include "Base/Format.h"
#include "Base/Text.h"
#include "Core/Levels/LevelScript.h"
#include "Core/Levels/LevelSets.h"

namespace Tornik::Core
{
namespace
{
constexpr const BoxWorld* Worlds[] = {&AlpsLevels::Box, &KisLevels::Box, &IstanbulLevels::Box, &SahilLevels::Box,
                                      &VolkanLevels::Box};

int LevelIndex(int level)
{
    return std::clamp(level, 1, BoxWorld::LevelCount) - 1;
}
}

PieceList BoxWorld::Scenes(int level) const
{
    PieceList pieces;
    for (const Scene scene : Levels[LevelIndex(level)])
        pieces.insert(pieces.end(), scene.begin(), scene.end());
    return pieces;
}

ForkMapping BoxWorld::MappingOf(int level) const
{
    return Mapping[LevelIndex(level)];
}

std::string BoxWorld::ChapterName(int level) const
{
    if (level < 0 || level > LevelCount)
        return ToText(std::int64_t{level});
    return std::string(Chapters[level]);
}

PieceList BoxWorld::Pieces(int level) const
{
    return PiecesWith(level, MappingOf(level));
}
PieceList BoxWorld::PiecesWith(int level, ForkMapping mapping) const
{
    return LevelScript::BuildV5(*this, Scenes(level), mapping);
}

std::span<const BoxWorld* const> BoxWorlds::All()
{
    return Worlds;
}

const BoxWorld* BoxWorlds::Of(int world)
{
    const auto found = std::find_if(std::begin(Worlds), std::end(Worlds), [&](auto w) { return w->World == world; });
    return found == std::end(Worlds) ? nullptr : *found;
}

const BoxWorld* BoxWorlds::Find(std::string_view name)
{
    const auto found =
        std::find_if(std::begin(Worlds), std::end(Worlds),
                     [&](auto world)
                     { return Text::EqualsIgnoreCase(world->Key, name) || Text::EqualsIgnoreCase(world->Name, name); });
    return found == std::end(Worlds) ? nullptr : *found;
}

std::vector<std::string_view> BoxWorlds::Keys()
{
    std::vector<std::string_view> keys;
    for (const BoxWorld* world : Worlds)
        keys.push_back(world->Key);
    return keys;
}

CardBoxes BoxWorlds::Card(TrackSegmentKind kind)
{
    for (const BoxWorld* world : Worlds)
        for (const CardBoxes& card : world->Cards)
            if (card.Kind == kind)
                return card;
    return {.Kind = kind};
}
}
