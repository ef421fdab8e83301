#pragma once

#include <cstdint>

namespace Tornik::Core::Meta
{
struct MetaState;

enum class MapNodeState : std::uint8_t
{
    Locked = 0,
    Open = 1,
    Current = 2,
    Done = 3
};

// The levels of one world on the map, and the ladder of stars on a level.
namespace StoryMap
{
[[nodiscard]] std::int32_t CurrentLevel(const MetaState& state, std::int32_t world); // 0 when all have stars
[[nodiscard]] bool LevelOpen(const MetaState& state, std::int32_t world, std::int32_t level, bool unlockAll);
[[nodiscard]] MapNodeState StateOf(const MetaState& state, std::int32_t world, std::int32_t level, bool unlockAll);
[[nodiscard]] std::int32_t Finished(const MetaState& state, std::int32_t world);

[[nodiscard]] std::int32_t NextTier(std::int32_t stars);    // 0 with nothing left to win
[[nodiscard]] std::int32_t RankFor(std::int32_t tierStars); // the place that a tier asks for; 0 for finishing alone
}
}
