#pragma once

#include <cstdint>
#include <string_view>

#include "Core/Levels/LevelRef.h"
#include "Core/Race/TutorialRules.h"

namespace Tornik::Core
{
class TrackProfile;
}
namespace Tornik::Core::Meta
{
struct MetaState;
}
// What ordinary courses teach.
namespace Tornik::Core::Lessons
{
// The first race: few boxes are open, and what they hold comes in an order that one can learn from.
namespace GuidedRace
{
inline constexpr LevelRef Level = {0, 1, false};

[[nodiscard]] TutorialRules Rules(const TrackProfile& track, std::int32_t player);
}

// One line before a race, about the first move that its course asks for and the player has never made. Empty when
// there is nothing to say.
[[nodiscard]] std::string_view IntroLesson(const TrackProfile& track, const Meta::MetaState& player);

// Whether to point at the empty slot, before the first box of a race that teaches.
[[nodiscard]] constexpr bool IsSlotCueDue(std::int32_t itemsPicked, bool isSlotEmpty, float secondsToBox)
{
    constexpr float LeadSeconds = 2;
    return itemsPicked == 0 && isSlotEmpty && secondsToBox <= LeadSeconds;
}
}
