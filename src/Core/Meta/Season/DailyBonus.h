#pragma once

#include <cstdint>

namespace Tornik::Core::Meta
{
struct MetaState;
struct LiveConfig;
struct RaceSummary;

// A few times a day a first or second place online pays extra. What is left of a day may be kept for later ones.
namespace DailyBonus
{
struct Result
{
    bool Earned = false;
    bool Banked = false; // from earlier days

    bool operator==(const Result&) const = default;
};

void Sync(MetaState& state, std::int32_t today, const LiveConfig& config);
[[nodiscard]] std::int32_t Bank(const MetaState& state, std::int32_t today, const LiveConfig& config);
[[nodiscard]] std::int32_t Used(const MetaState& state, std::int32_t today, const LiveConfig& config);
[[nodiscard]] std::int32_t Places(const LiveConfig& config); // of a day, on screens: a few, whatever the backend says
[[nodiscard]] bool Counts(const RaceSummary& race);
Result Record(MetaState& state, std::int32_t today, const RaceSummary& race, const LiveConfig& config);
}
}
