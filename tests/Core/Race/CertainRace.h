#pragma once

#include "Core/Race/IConfirmedView.h"
#include "Core/Race/RaceEvents.h"
#include "Core/Race/RaceSim.h"

namespace Tornik::Core
{
// A race of which nothing is ever taken back, as its first runner sees it.
class CertainRace final : public IConfirmedView
{
public:
    explicit CertainRace(const RaceSim& race) : _race(race) { Look(); }

    void Look() { _events.Look(_race, *this); } // after every step

    [[nodiscard]] std::int32_t PlayerIndex() const override { return 0; }
    [[nodiscard]] const RunnerState& ConfirmedRunner(std::int32_t runner) const override
    {
        return _race.StateOf(runner);
    }
    [[nodiscard]] std::int32_t ConfirmedTick() const override { return _race.Tick(); }
    [[nodiscard]] float ConfirmedLagSeconds() const override { return 0; }
    [[nodiscard]] const RaceEvents& Events() const override { return _events; }

private:
    const RaceSim& _race;
    RaceEvents _events;
};
}
