#pragma once

#include <cstdint>

#include "Core/Levels/LevelRef.h"

namespace Tornik::Core::Meta
{
struct MetaState;

// The story: five worlds of ten levels, each level worth up to three stars. The last level is the world's final.
namespace StoryGates
{
constexpr std::int32_t WorldGateStars = 15; // open the next world
constexpr std::int32_t Levels = LevelRef::LevelsPerWorld;
constexpr std::int32_t AllStars = 3 * Levels; // of a world

[[nodiscard]] std::int32_t WorldStars(const MetaState& state, std::int32_t world);
[[nodiscard]] bool WorldUnlocked(const MetaState& state, std::int32_t world);
[[nodiscard]] std::int32_t StarsMissing(const MetaState& state, std::int32_t world);
[[nodiscard]] bool WorldComplete(const MetaState& state, std::int32_t world);
[[nodiscard]] bool FinalWon(const MetaState& state, std::int32_t world);
[[nodiscard]] bool NextWorldPlayable(const MetaState& state, std::int32_t world, std::int32_t worldCount);

[[nodiscard]] bool HasTrophy(const MetaState& state, std::int32_t world);
bool TryAwardTrophy(MetaState& state,
                    std::int32_t world); // once, for three stars in the final; brings the world's flyer
[[nodiscard]] bool IntroSeen(const MetaState& state, std::int32_t world);
void MarkIntroSeen(MetaState& state, std::int32_t world);
}
}
