#pragma once

#include <cstdint>

namespace Tornik::Core::Meta
{
struct MetaState;
struct LiveConfig;
class Wallet;

struct CupResult
{
    bool Participation = false; // the first run of the week
    bool NewBest = false;       // better than an earlier best
    std::int32_t Coins = 0;

    bool operator==(const CupResult&) const = default;
};

// The time trial of the week: as many runs as one likes, the best time counts.
namespace WeeklyCup
{
void Sync(MetaState& state, std::int32_t weekIndex);
CupResult Record(MetaState& state, Wallet& wallet, std::int32_t weekIndex, bool finished, std::int32_t finishTicks,
                 const LiveConfig& config);
[[nodiscard]] std::int32_t WorldFor(std::int32_t weekIndex, std::int32_t worldCount);
[[nodiscard]] std::uint32_t SeedFor(std::int32_t weekIndex);
}
}
