#pragma once

#include <cstdint>
#include <vector>

#include "Core/Meta/Wallet/RewardGrant.h"

namespace Tornik::Core::Meta
{
struct MetaState;
struct LiveConfig;
class Wallet;

// Closes a season in the player's favour: whatever was earned and not claimed is paid, and a recap tells of it.
namespace SeasonRollover
{
bool Apply(MetaState& state, std::int32_t season, Wallet& wallet, const LiveConfig& config,
           std::vector<RewardGrant>& grants); // true when a new season began
void Close(MetaState& state, std::int32_t season, Wallet& wallet, const LiveConfig& config,
           std::vector<RewardGrant>& grants);
[[nodiscard]] bool HasRecap(const MetaState& state);
void ClearRecap(MetaState& state);
}
}
