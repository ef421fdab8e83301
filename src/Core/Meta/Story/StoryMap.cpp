#include "Core/Meta/Story/StoryMap.h"

#include <algorithm>

#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Story/StoryGates.h"

namespace Tornik::Core::Meta::StoryMap
{
std::int32_t CurrentLevel(const MetaState& state, std::int32_t world)
{
    for (std::int32_t level = 1; level <= StoryGates::Levels; ++level)
        if (state.StarsAt(world, level) == 0)
            return level;
    return 0;
}

bool LevelOpen(const MetaState& state, std::int32_t world, std::int32_t level, bool unlockAll)
{
    return level < 2 || unlockAll || state.StarsAt(world, level - 1) >= 1;
}

MapNodeState StateOf(const MetaState& state, std::int32_t world, std::int32_t level, bool unlockAll)
{
    if (state.StarsAt(world, level) > 0)
        return MapNodeState::Done;
    if (!LevelOpen(state, world, level, unlockAll))
        return MapNodeState::Locked;
    return level == CurrentLevel(state, world) ? MapNodeState::Current : MapNodeState::Open;
}

std::int32_t Finished(const MetaState& state, std::int32_t world)
{
    std::int32_t finished = 0;
    for (std::int32_t level = 1; level <= StoryGates::Levels; ++level)
        finished += state.StarsAt(world, level) >= 1 ? 1 : 0;
    return finished;
}

std::int32_t NextTier(std::int32_t stars)
{
    return stars > 2 ? 0 : std::max(0, stars) + 1;
}

std::int32_t RankFor(std::int32_t tierStars)
{
    if (tierStars > 2)
        return 1;
    return tierStars == 2 ? 2 : 0;
}
}
