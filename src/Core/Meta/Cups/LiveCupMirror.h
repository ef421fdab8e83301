#pragma once

#include <cstdint>
#include <optional>

#include "Core/Meta/Save/MetaState.h"

namespace Tornik::Core::Meta
{
struct LiveConfig;

// The saved view of the live cup: what the backend last said, moved on by the device's own races until it speaks again.
namespace LiveCupMirror
{
[[nodiscard]] CupLiveState Current(const MetaState& state, std::int32_t week, const LiveConfig& config);
void Apply(MetaState& state, CupLiveState server);
void GrantPodiums(MetaState& state);
void RaceStarted(MetaState& state, std::int32_t week, const LiveConfig& config);
std::int32_t Predict(MetaState& state, std::int32_t week, const LiveConfig& config, std::int32_t rank,
                     bool finished); // returns the points

// The newest finished week that the player hasn't been shown; taking it counts as showing it.
[[nodiscard]] std::optional<CupWeekResult> DueResult(const MetaState& state);
std::optional<CupWeekResult> TakeResults(MetaState& state);
}
}
