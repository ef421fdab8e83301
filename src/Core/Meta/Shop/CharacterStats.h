#pragma once

#include <cstdint>

namespace Tornik::Core::Meta
{
struct MetaState;

// How often each character has raced and won.
namespace CharacterStats
{
[[nodiscard]] std::int32_t Races(const MetaState& state, std::int32_t character);
[[nodiscard]] std::int32_t Wins(const MetaState& state, std::int32_t character);
void Record(MetaState& state, std::int32_t character, bool won);
}
}
