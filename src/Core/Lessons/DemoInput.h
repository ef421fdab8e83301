#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "Core/Race/IRunnerInput.h"

namespace Tornik::Core::Lessons
{
// Steers a runner by a script: presses at a tick or at a place on the course, and a few habits. It remembers nothing,
// so a race that goes back in time needs no copy of it. What is below 0 is off.
struct DemoInput final : IRunnerInput
{
    std::int32_t UseItemTick = -1;
    float UseItemAtX = -1;      // metres
    bool UseAttackSlot = false; // the item is in the attack slot
    std::int32_t AbilityTick = -1;
    float AbilityAtX = -1;
    bool DodgeThreats = false;
    bool JumpObstacles = false;
    std::int32_t JumpTick = -1;
    float JumpAtX = -1;
    std::int32_t DuckFromTick = -1;
    std::int32_t DuckToTick = -1;
    bool HoldJump = false;
    bool DoubleJumpGaps = false;
    bool DuckBars = false;
    bool SlamHills = false;
    bool UseWhenHeld = false;
    std::vector<std::pair<float, float>> VaultBars; // stretches whose bars are vaulted

    RunnerInputFrame Next(const RunnerState& state, const TrackQuery& track, std::int32_t tick) override;

private:
    [[nodiscard]] bool InVault(float x) const;
};

// A seat that is played by the script or by the player. Both are asked all the time, so that neither loses its place.
class DemoSeatInput final : public IRunnerInput
{
public:
    DemoSeatInput(std::shared_ptr<IRunnerInput> scripted, std::shared_ptr<IRunnerInput> player)
        : _scripted(std::move(scripted)), _player(std::move(player))
    {
    }
    bool UsePlayer = false;

    RunnerInputFrame Next(const RunnerState& state, const TrackQuery& track, std::int32_t tick) override;

private:
    std::shared_ptr<IRunnerInput> _scripted;
    std::shared_ptr<IRunnerInput> _player; // may be none
};
}
