#pragma once

#include <cstdint>

namespace Tornik::Core::Meta
{
struct MetaState;

// The player's way through the training camp.
namespace Camp
{
constexpr std::int32_t Steps = 7;
constexpr std::int32_t LessonMask = 254; // bit n: lesson n, from 1 to 7

// The lessons that must have been passed to get to the saved step, before each was kept for itself.
[[nodiscard]] std::int32_t LessonsFromPointer(const MetaState& state);
void Skip(MetaState& state); // the player wants to be guided no further
}
}
