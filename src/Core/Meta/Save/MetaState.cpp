#include "Core/Meta/Save/MetaState.h"

#include <limits>

#include "Core/Levels/LevelRef.h"
#include "Core/Meta/Save/Lists.h"

namespace Tornik::Core::Meta
{
namespace
{
constexpr std::int32_t NoIndex = -1;

std::int32_t StoryIndex(std::int32_t world, std::int32_t level)
{
    constexpr std::int32_t levels = LevelRef::LevelsPerWorld;
    constexpr std::int32_t mostWorlds = std::numeric_limits<std::int32_t>::max() / levels - 1;
    return world < 0 || world > mostWorlds || level < 1 || level > levels ? NoIndex : world * levels + level - 1;
}

// The entry to write to; the list grows as far as needed.
std::int32_t& Grown(std::vector<std::int32_t>& list, std::int32_t index)
{
    return Lists::Room(list, index, index + 1);
}
}

std::int32_t MetaState::StarsAt(std::int32_t world, std::int32_t level) const
{
    return Lists::At(Stars, StoryIndex(world, level));
}
std::int32_t MetaState::BestRankAt(std::int32_t world, std::int32_t level) const
{
    return Lists::At(BestRank, StoryIndex(world, level));
}
std::int32_t MetaState::BestTicksAt(std::int32_t world, std::int32_t level) const
{
    return Lists::At(BestTicks, StoryIndex(world, level));
}
std::int32_t MetaState::QuickLevelAt(std::int32_t world) const
{
    return Lists::At(QuickLevels, world);
}

void MetaState::SetStars(std::int32_t world, std::int32_t level, std::int32_t stars)
{
    if (const std::int32_t index = StoryIndex(world, level); index != NoIndex)
        Grown(Stars, index) = stars;
}
void MetaState::SetQuickLevel(std::int32_t world, std::int32_t level)
{
    if (world >= 0)
        Grown(QuickLevels, world) = level;
}

bool MetaState::RecordBest(std::int32_t world, std::int32_t level, std::int32_t rank, std::int32_t ticks)
{
    const std::int32_t index = StoryIndex(world, level);
    if (index == NoIndex || rank <= 0 || ticks <= 0)
        return false;
    std::int32_t& bestRank = Grown(BestRank, index);
    std::int32_t& bestTicks = Grown(BestTicks, index);
    if (bestRank == 0 || rank < bestRank)
        bestRank = rank;
    if (bestTicks != 0 && ticks >= bestTicks)
        return false;
    bestTicks = ticks;
    return true;
}
}
