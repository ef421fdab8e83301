#pragma once

#include <cstdint>
#include <limits>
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
    void End();   // once, before Reason
    // Why it failed, in Turkish; empty when it went as it should.
    [[nodiscard]] std::string_view Reason() const;
    [[nodiscard]] bool Passes() const { return Reason().empty(); }

private:
    struct Outcome
    {
        std::int32_t HitsTaken = 0;
        std::int32_t Dodges = 0;
        std::int32_t ShieldAbsorbs = 0;
        std::int32_t BalloonPops = 0;
        std::int32_t FallCount = 0;
        std::int32_t ObstacleHits = 0;
        std::int32_t SwapsDone = 0;
        std::int32_t BoostsUsed = 0;
        std::int32_t WindsUsed = 0;
        std::int32_t MirrorsCopied = 0;
        std::int32_t DoorsTaken = 0;
        bool Pulled = false;
        bool Slipped = false;
        bool Blinded = false;
        bool Regressed = false; // thrown back after the item was used
        bool Shielded = false;
        float StartX = 0;
        float EndX = 0;
        float PrevX = 0;
        ItemKind EndHeld = ItemKind::None;

        [[nodiscard]] bool Unharmed() const { return HitsTaken + FallCount + ObstacleHits == 0; }
    };
    [[nodiscard]] const RunnerState& StateOf(std::size_t runner) const;
    [[nodiscard]] bool HasPassed() const;

    const DemoScenario& _scenario;
    const RaceSim& _race;
    std::vector<Outcome> _outcomes; // by seat
    bool _used = false;
};
}
