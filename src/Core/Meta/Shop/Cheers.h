#pragma once

#include <cstdint>

#include "Core/Meta/Shop/Look.h"

namespace Tornik::Core::Meta
{
struct MetaState;

// How each character celebrates.
namespace Cheers
{
constexpr std::int32_t Count = 6;
constexpr std::int32_t Free = 5; // the last is a reward for inviting

[[nodiscard]] bool Owns(const MetaState& state, CheerKind kind);
[[nodiscard]] bool IsLocked(const MetaState& state, CheerKind kind);
[[nodiscard]] CheerKind Selected(const MetaState& state, std::int32_t character);
bool Select(MetaState& state, std::int32_t character, CheerKind kind);
}
}
