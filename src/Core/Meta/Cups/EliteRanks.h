#pragma once

#include <cstdint>
#include <string>

namespace Tornik::Core::Meta
{
struct MetaState;

// The elite list runs in windows. An ended one waits until its last list was read, and is settled once.
namespace EliteRanks
{
void Roll(MetaState& state, std::int32_t currentWindow);
[[nodiscard]] bool RewardDue(const MetaState& state, std::int32_t currentWindow);
std::string Grant(MetaState& state, std::int32_t window, std::int32_t rank); // the badge; empty without a reward
}
}
