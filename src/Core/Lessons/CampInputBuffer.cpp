#include "Core/Lessons/CampInputBuffer.h"

#include <algorithm>
#include <utility>

#include "Base/Numbers.h"
#include "Core/Lessons/CampTiming.h"
#include "Core/Race/RunnerSim.h"

namespace Tornik::Core::Lessons
{
namespace
{
CoachTarget ButtonOf(MoveKind move)
{
    switch (move)
    {
    case MoveKind::Jump:
    case MoveKind::TimedVault:
        return CoachTarget::Jump;
    case MoveKind::Slam:
    case MoveKind::Slide:
        return CoachTarget::Duck;
    default:
        return CoachTarget::None;
    }
}
}

CampInputBuffer::CampInputBuffer(std::shared_ptr<IRunnerInput> inner, const CampStrip& strip, bool isWarmup,
                                 const MovementParams& movement)
    : _inner(std::move(inner)), _slamMinHeight(movement.SlamMinHeight)
{
    std::int32_t timed = 0;
    for (const CampGate& gate : strip.Gates)
    {
        Plan& plan = _plans.emplace_back();
        plan.NowX = CampTiming::NowX(strip, gate);
        plan.Button = plan.NowX >= 0 ? ButtonOf(gate.Move) : CoachTarget::None;
        plan.InAir = gate.Move == MoveKind::Slam;
        timed += plan.Button != CoachTarget::None;
    }
    std::int32_t order = 0;
    for (Plan& plan : _plans)
        if (plan.Button != CoachTarget::None)
            plan.Ticks = isWarmup ? 0 : CampTiming::BufferTicks(strip.Lesson, order++, timed);
}

void CampInputBuffer::Reset()
{
    _kept = CoachTarget::None;
    _replay = CoachTarget::None;
    _replayed = 0;
    _holdTicks = 0;
    _isHolding = false;
    _resync = true;
}

RunnerInputFrame CampInputBuffer::Next(const RunnerState& state, const TrackQuery& track, std::int32_t tick)
{
    RunnerInputFrame frame = _inner->Next(state, track, tick);
    if (std::exchange(_resync, false))
        _wasDucking = state.DuckHeldPrev;
    const bool hasDucked = frame.SlamPressed || frame.SlidePressed || (frame.DuckHeld && !_wasDucking);
    _wasDucking = frame.DuckHeld;
    CountHold(frame);

    if (_kept != CoachTarget::None)
        HoldBack(frame, hasDucked, state, track, tick);
    else if (frame.JumpPressed != hasDucked)
    {
        const CoachTarget button = hasDucked ? CoachTarget::Duck : CoachTarget::Jump;
        if (Keeps(button, state, track, tick))
            Keep(frame, button, tick);
    }
    Replay(frame);
    return frame;
}

void CampInputBuffer::CountHold(const RunnerInputFrame& frame)
{
    const CoachTarget control = _kept != CoachTarget::None ? _kept : _replay;
    _isFresh = !_isHolding;
    if (control == CoachTarget::None || !_isHolding)
        return;
    _isHolding = control == CoachTarget::Jump ? frame.JumpHeld : frame.DuckHeld;
    _holdTicks += _isHolding;
    _isFresh = !_isHolding;
}

void CampInputBuffer::HoldBack(RunnerInputFrame& frame, bool hasDucked, const RunnerState& state,
                               const TrackQuery& track, std::int32_t tick)
{
    const bool isJump = _kept == CoachTarget::Jump;
    const bool hasPressed = isJump ? frame.JumpPressed : hasDucked;
    if (hasPressed && _isFresh && (isJump ? frame.JumpHeld : frame.DuckHeld))
    {
        _isHolding = true;
        ++_holdTicks;
    }
    if (isJump)
        frame.JumpPressed = false;
    else
    {
        if (hasDucked)
            frame.SlamPressed = frame.SlidePressed = false;
        frame.DuckHeld = false;
    }

    const Plan& plan = _plans[_keptGate];
    const bool isDue = tick - _keptTick >= plan.Ticks + CampTiming::WindowTicks ||
                       (plan.InAir ? CanSlam(state, track, tick) : state.X >= plan.NowX);
    if (!isDue)
        return;
    if (isJump)
    {
        frame.JumpPressed = true;
        _jumpRelease = tick;
    }
    else
    {
        frame.SlamPressed = frame.SlidePressed = true;
        _duckRelease = tick;
    }
    _replay = std::exchange(_kept, CoachTarget::None);
    _replayed = 0;
}

void CampInputBuffer::Keep(RunnerInputFrame& frame, CoachTarget button, std::int32_t tick)
{
    const bool isJump = button == CoachTarget::Jump;
    _kept = button;
    _replay = CoachTarget::None;
    _keptGate = static_cast<std::size_t>(Gate);
    _keptTick = tick;
    _isHolding = isJump ? frame.JumpHeld : frame.DuckHeld;
    _holdTicks = _isHolding;
    if (isJump)
        frame.JumpPressed = false;
    else
        frame.SlamPressed = frame.SlidePressed = frame.DuckHeld = false;
}

void CampInputBuffer::Replay(RunnerInputFrame& frame)
{
    if (_replay == CoachTarget::None)
        return;
    (_replay == CoachTarget::Jump ? frame.JumpHeld : frame.DuckHeld) |= _replayed < _holdTicks;
    ++_replayed;
    if (!_isHolding && _replayed >= _holdTicks)
        _replay = CoachTarget::None;
}

bool CampInputBuffer::Keeps(CoachTarget button, const RunnerState& state, const TrackQuery& track,
                            std::int32_t tick) const
{
    if (Gate < 0 || Gate >= static_cast<std::int32_t>(_plans.size()))
        return false;
    const Plan& plan = _plans[static_cast<std::size_t>(Gate)];
    if (plan.Button != button || plan.Ticks < 1 || (plan.InAir && CanSlam(state, track, tick)))
        return false;
    const std::int32_t left =
        CeilToInt(static_cast<double>((plan.NowX - state.X) / (std::max(state.Speed, 1.0f) / 60)));
    return left >= 1 && left <= plan.Ticks;
}

bool CampInputBuffer::CanSlam(const RunnerState& state, const TrackQuery& track, std::int32_t tick) const
{
    return !state.Grounded && state.Y - RunnerSim::SlamFloorY(track, state, tick) >= _slamMinHeight;
}
}
