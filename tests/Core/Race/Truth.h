#pragma once

#include <vector>

#include "Core/Race/IConfirmedView.h"
#include "Core/Race/RaceEvents.h"

namespace Tornik::Core
{
// What is certain of a race, as a test says it: it trails behind what is shown, as online.
struct Truth final : IConfirmedView
{
    std::vector<RunnerState> States = std::vector<RunnerState>(3);
    std::int32_t Me = 0;
    RaceEvents News;

    [[nodiscard]] std::int32_t PlayerIndex() const override { return Me; }
    [[nodiscard]] const RunnerState& ConfirmedRunner(std::int32_t runner) const override
    {
        return States[static_cast<std::size_t>(runner)];
    }
    [[nodiscard]] std::int32_t ConfirmedTick() const override { return 0; }
    [[nodiscard]] float ConfirmedLagSeconds() const override { return 0.2f; }
    [[nodiscard]] const RaceEvents& Events() const override { return News; }
};
}
