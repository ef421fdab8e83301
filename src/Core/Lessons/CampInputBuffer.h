#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "Core/Lessons/CampStrip.h"
#include "Core/Race/MovementParams.h"

namespace Tornik::Core::Lessons
{
// Keeps a press that comes a little too early for the gate until its moment, so that whoever learns sees the move done
// right. How long the control was held is played back from there.
class CampInputBuffer final : public IRunnerInput
{
public:
    CampInputBuffer(std::shared_ptr<IRunnerInput> inner, const CampStrip& strip, bool isWarmup,
                    const MovementParams& movement);

    std::int32_t Gate = 0; // the coach's
    void Reset();
    // Ticks in which a kept press was let go, which count as presses; -1 = never.
    [[nodiscard]] std::int32_t LastJumpRelease() const { return _jumpRelease; }
    [[nodiscard]] std::int32_t LastDuckRelease() const { return _duckRelease; }

    RunnerInputFrame Next(const RunnerState& state, const TrackQuery& track, std::int32_t tick) override;

private:
    struct Plan
    {
        float NowX = -1;
        std::int32_t Ticks = 0; // that a press may be early
        CoachTarget Button = CoachTarget::None;
        bool InAir = false;
    };
    [[nodiscard]] bool Keeps(CoachTarget button, const RunnerState& state, const TrackQuery& track,
                             std::int32_t tick) const;
    [[nodiscard]] bool CanSlam(const RunnerState& state, const TrackQuery& track, std::int32_t tick) const;
    void CountHold(const RunnerInputFrame& frame);
    void HoldBack(RunnerInputFrame& frame, bool hasDucked, const RunnerState& state, const TrackQuery& track,
                  std::int32_t tick);
    void Keep(RunnerInputFrame& frame, CoachTarget button, std::int32_t tick);
    void Replay(RunnerInputFrame& frame);

    std::shared_ptr<IRunnerInput> _inner;
    std::vector<Plan> _plans; // by gate
    float _slamMinHeight;
    std::int32_t _jumpRelease = -1;
    std::int32_t _duckRelease = -1;

    CoachTarget _kept = CoachTarget::None;
    std::size_t _keptGate = 0;
    std::int32_t _keptTick = 0;
    CoachTarget _replay = CoachTarget::None;
    std::int32_t _replayed = 0;  // ticks
    std::int32_t _holdTicks = 0; // that the player has held the control
    bool _isHolding = false;
    bool _isFresh = false; // a press may begin to hold anew
    bool _wasDucking = false;
    bool _resync = true;
};
}
