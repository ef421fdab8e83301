#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace Tornik::Core::Net
{
// The relay that is best for the player who is worst off.
namespace RegionPicker
{
constexpr std::int32_t Unknown = -1; // a player has no measurement of that relay

// One list of round-trip times a player, by relay. `busy` may be shorter. 0 when every relay is busy.
[[nodiscard]] std::int32_t Pick(std::span<const std::vector<std::int32_t>> rttPerMember,
                                const std::vector<bool>& busy = {});
}
}
