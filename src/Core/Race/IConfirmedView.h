#pragma once

#include <cstdint>

namespace Tornik::Core
{
class RaceEvents;
struct RunnerState;

// What an online race can no longer take back. Effects, haptics and the views of rivals follow it, so that nothing
// flashes for a hit that never was. Offline it's simply the race.
class IConfirmedView
{
public:
    virtual ~IConfirmedView() = default;

    [[nodiscard]] virtual std::int32_t PlayerIndex() const = 0;
    [[nodiscard]] virtual const RunnerState& ConfirmedRunner(std::int32_t runner) const = 0;
    [[nodiscard]] virtual std::int32_t ConfirmedTick() const = 0; // counted as RaceSim's
    [[nodiscard]] virtual float ConfirmedLagSeconds() const = 0;  // from it to the race as shown
    [[nodiscard]] virtual const RaceEvents& Events() const = 0;   // what has just happened
};
}
