#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "Core/Lessons/ItemDemo.h"

namespace Tornik::Core::Lessons
{
// Watches a demonstration and judges whether it went as it should.
class DemoRun
{
public:
    DemoRun(const DemoScenario& scenario, const RaceSim& race);

    void Track(); // after every step
    // Why it has failed so far, in Turkish; empty when it went as it should.
    [[nodiscard]] std::string_view Reason() const;
    [[nodiscard]] bool Passes() const { return Reason().empty(); }

private:
    // A runner, and what its state doesn't keep.
    struct Seat
    {
        const RunnerState& Now;
        float StartX = Now.X;
        float PrevX = Now.X;
        bool Pulled = false;
        bool Slipped = false;
        bool Blinded = false;
        bool Regressed = false; // thrown back after the item was used
        bool Shielded = false;

        [[nodiscard]] bool Unharmed() const { return Now.HitsTaken + Now.FallCount + Now.ObstacleHits == 0; }
    };
    [[nodiscard]] bool HasPassed() const;

    const DemoScenario& _scenario;
    std::vector<Seat> _seats;
};
}
