/*
 * Each frame, Advance first lets Reconcile compare newly confirmed inputs with those the race was
 * stepped with; at the first difference it restores a snapshot and steps up to the same tick
 * again. Then it fast-forwards when far behind, stalls when too far ahead, or steps as many ticks
 * as the pacing asks for. Session and race count ticks together, so a step or a restore has to
 * move both. Snapshots and used inputs lie in rings of 64 slots, where a tick tag tells whose data
 * a slot holds; keyframes serve the ticks that the ring has lost.
 */
#include "Core/Net/PredictiveStepper.h"

#include <algorithm>
#include <utility>

namespace Tornik::Core::Net
{
namespace
{
constexpr DelayGovernor::Settings LeadSettings = {
    .Min = 1, .Max = PredictiveStepper::MaxLead, .RaiseStalls = 2, .RaiseStreak = 1, .CalmWindows = 20};

// Ticks 2, 66 and 130 share slot 2, so a slot counts only when its tag matches. The tick must not
// be negative: the cast would turn it into a huge index.
std::size_t Slot(std::int32_t tick)
{
    return static_cast<std::size_t>(tick % PredictiveStepper::Ring);
}

// A negative tick means none: -1 and 40 give 40, 50 and 40 give 40, two negatives stay negative.
std::int32_t Earlier(std::int32_t a, std::int32_t b)
{
    return a < 0 ? b : b < 0 ? a : std::min(a, b);
}
}

PredictiveStepper::PredictiveStepper(LockstepSession& session, RaceSim& race, ILockstepLink& link,
                                     std::int32_t localDelay, std::int32_t initialLead, std::int32_t observeFromTick,
                                     double dropSeconds)
    : _session(session), _race(race), _link(link), _used(static_cast<std::size_t>(session.PlayerCount())),
      _shifts(race.Entrants().size()), _lead(initialLead, LeadSettings), _localDelay(std::max(0, localDelay)),
      _observeFromTick(observeFromTick), _dropSeconds(dropSeconds), _scanned(session.ServerKnown()),
      _reconciledKnown(session.ServerKnown())
{
    // No real tick is -1, so an unwritten slot matches nothing.
    _ringTick.fill(-1);
    _usedTick.fill(-1);
    _session.SetDelay(std::max(1, _localDelay));
    _session.Predicting = true;
    _race.LastTick = LockstepSession::LastTick;
}

std::int32_t PredictiveStepper::Behind() const
{
    return std::max(0, _session.ServerFrontier() - _session.Tick());
}

bool PredictiveStepper::SetLeadFloor(std::int32_t leadFloor)
{
    // The floor includes the local delay, the governor's lead does not: a floor of 8 with a local
    // delay of 3 asks for 5.
    return _lead.SetFloor(std::max(1, leadFloor - _localDelay));
}

// Keeps the state before the current tick is stepped, so that going back to a tick lets that tick
// run again with another input.
void PredictiveStepper::SaveSnapshot()
{
    const std::int32_t tick = _session.Tick();
    _race.SaveTo(_ring[Slot(tick)]);
    _ringTick[Slot(tick)] = tick;
    if (tick % KeyframeInterval != 0)
        return;
    // Written anew on every pass: the state of an earlier pass may have come from wrong guesses.
    const auto index = static_cast<std::size_t>(tick / KeyframeInterval);
    if (index >= _keyframes.size())
        _keyframes.resize(index + 1);
    _race.SaveTo(_keyframes[index]);
}

void PredictiveStepper::StepOne()
{
    const std::int32_t tick = _session.Tick();
    SaveSnapshot();
    // Noted for FirstMismatch, which later holds these inputs against the confirmed ones. A replay
    // overwrites them, so they belong to the latest pass.
    for (std::int32_t seat = 0; seat < _session.PlayerCount(); ++seat)
        _used[static_cast<std::size_t>(seat)][Slot(tick)] = _session.Predict(seat, tick);
    _usedTick[Slot(tick)] = tick;
    _race.Step();
    _session.Advance();
}

void PredictiveStepper::StepLocal(std::int32_t ticks)
{
    for (std::int32_t i = 0; i < ticks; ++i)
    {
        _session.PushLocal(_frameInput);
        _frameInput &= LockstepSession::HeldMask;
        Send();
        StepOne();
    }
}

void PredictiveStepper::Send()
{
    std::int32_t startTick = 0;
    const std::int32_t count = _session.BuildSend(_sendBuffer, startTick);
    if (count > 0)
        _link.SendInputs(_session, startTick, std::span(_sendBuffer).first(static_cast<std::size_t>(count)));
}

std::int32_t PredictiveStepper::FirstMismatch() const
{
    // Only ticks that are both confirmed and already stepped can differ: with 110 known and the
    // race at 106, the scan ends at 105.
    const std::int32_t end = std::min(_session.ServerKnown(), _session.Tick());
    for (std::int32_t tick = _scanned; tick < end; ++tick)
    {
        // Fast-forwarding records no inputs, and a slot is reused 64 ticks later; in both cases
        // there is no guess to compare.
        if (_usedTick[Slot(tick)] != tick)
            continue;
        for (std::int32_t seat = 0; seat < _session.PlayerCount(); ++seat)
        {
            std::uint8_t confirmed = 0;
            if (_session.TryGetInput(seat, tick, confirmed) &&
                confirmed != _used[static_cast<std::size_t>(seat)][Slot(tick)])
                return tick;
        }
    }
    return -1;
}

// Without the exact tick in the ring it takes the nearest valid keyframe at or before it: for tick
// 730 it tries 600, then 300, then 0. If none is valid, race and session stay untouched.
bool PredictiveStepper::Restore(std::int32_t tick)
{
    if (_ringTick[Slot(tick)] == tick)
    {
        _race.LoadFrom(_ring[Slot(tick)]);
        _session.Rewind(tick);
        return true;
    }
    for (std::int32_t index = tick / KeyframeInterval; index >= 0; --index)
    {
        if (index >= static_cast<std::int32_t>(_keyframes.size()) || !_keyframes[static_cast<std::size_t>(index)].Valid)
            continue;
        _race.LoadFrom(_keyframes[static_cast<std::size_t>(index)]);
        _session.Rewind(index * KeyframeInterval);
        ++_counters.Resyncs;
        return true;
    }
    return false;
}

void PredictiveStepper::Reconcile()
{
    const std::int32_t known = _session.ServerKnown();
    const std::int32_t now = _session.Tick();
    const std::int32_t driverChange = _session.TakeDropRewind();
    // A driver change at or after the current tick needs no rollback, since no stepped tick used
    // the old driver.
    std::int32_t target = Earlier(FirstMismatch(), driverChange < now ? driverChange : -1);
    target = Earlier(target, std::exchange(_pendingRollback, -1));
    _scanned = std::max(_scanned, std::min(known, now));
    if (target >= 0)
    {
        const auto entrants = _race.Entrants();
        for (std::size_t i = 0; i < _shifts.size(); ++i)
        {
            _shifts[i].BeforeX = entrants[i].Sim->State().X;
            _shifts[i].BeforeY = entrants[i].Sim->State().Y;
        }
        if (!Restore(target))
        {
            // The scan mark has already moved past this tick, so FirstMismatch won't report it
            // again; the next Reconcile has to find it here.
            _pendingRollback = target;
            _serverLost = true;
            return;
        }
        ++_counters.Rollbacks;
        _counters.RolledTicks += now - _session.Tick();
        // This counts from the wanted tick, the line above from the restored one. At tick 740, a
        // target of 730 restored from keyframe 600 adds 140 rolled ticks but a rollback of 10.
        _counters.MaxRollback = std::max(_counters.MaxRollback, now - target);
        while (_session.Tick() < now)
            StepOne();
        for (std::size_t i = 0; i < _shifts.size(); ++i)
        {
            // Added up, because several rollbacks may pass before TakeCorrection collects and
            // clears the sum.
            _shifts[i].X += entrants[i].Sim->State().X - _shifts[i].BeforeX;
            _shifts[i].Y += entrants[i].Sim->State().Y - _shifts[i].BeforeY;
        }
    }
    // Not reached when the restore failed, so ConfirmedView doesn't move on to inputs that the
    // race hasn't taken in.
    _reconciledKnown = known;
}

bool PredictiveStepper::TakeCorrection(std::int32_t runner, float& dx, float& dy)
{
    Shift& shift = _shifts[static_cast<std::size_t>(runner)];
    dx = std::exchange(shift.X, 0.0f);
    dy = std::exchange(shift.Y, 0.0f);
    return dx != 0 || dy != 0;
}

std::int32_t PredictiveStepper::StepUpToLead(std::int32_t already)
{
    // With a lead of 5, 100 ticks known and the race at 90, 15 ticks bring it to 105. The cap
    // keeps one frame from stepping more than 48.
    const std::int32_t ticks = std::min(MaxPrediction, _lead.Delay() + _session.ServerKnown() - _session.Tick());
    StepLocal(std::max(0, ticks - already));
    return std::max(ticks, already);
}

bool PredictiveStepper::WaitForBegin(double dt)
{
    if (_session.ServerSteps() > 0 || _waitedForBegin >= BeginTimeoutSeconds)
        return false;
    _waitedForBegin += dt;
    _keepalive += dt;
    if (_keepalive >= HoldKeepaliveSeconds)
    {
        // The race stands still here, so an empty input is pushed to have something to send.
        _keepalive = 0;
        _session.PushLocal(0);
        Send();
    }
    return true;
}

// The race holds while own inputs are sent again at intervals. The loss flag is set after the drop
// time and falls once Advance finds the lead within its limit and no rollback pending.
void PredictiveStepper::Stall(double dt)
{
    ++_counters.StreamStalls;
    _stall += dt;
    _resend += dt;
    if (_resend >= ResendSeconds)
    {
        _resend = 0;
        Send();
    }
    if (_stall >= _dropSeconds)
    {
        _stall = 0;
        _serverLost = true;
    }
}

std::int32_t PredictiveStepper::Advance(double dt, std::uint8_t localInput)
{
    _frameInput = localInput;
    Reconcile();
    if (NeedsFastForward())
    {
        _stall = 0;
        _begun = true;
        return FastForward(AdvanceFastForwardTicks);
    }
    std::int32_t stepped = 0;
    if (_snapPending)
    {
        // It may have stopped too far back to lead again with this frame.
        const std::int32_t confirmed = FastForward(FastForwardGap);
        // Cleared after the call, because FastForward sets it again whenever it steps.
        _snapPending = false;
        stepped = confirmed + StepUpToLead(0);
        _sync.Reset();
    }
    if (!_begun)
    {
        if (WaitForBegin(dt))
            return stepped;
        _begun = true;
        stepped = StepUpToLead(stepped);
        _counters.StartSnap = stepped;
    }

    const std::int32_t lead = _session.Tick() - _session.ServerKnown();
    if (lead > MaxPrediction)
    {
        Stall(dt);
        return stepped;
    }
    // Even with the relay heard again, a rollback still pending means that the race runs on a
    // wrong state.
    _serverLost = _pendingRollback >= 0;
    _stall = 0;
    _resend = 0;

    const std::int32_t target = _lead.Delay();
    const bool late = _session.TakeLateOwn();
    // Lateness is judged only once the average lead is within one tick of the target; before that
    // it says nothing about whether the target is enough.
    if (_session.Tick() >= _observeFromTick && _sync.Average() >= static_cast<float>(target - 1))
        _lead.Observe(!late);
    const std::int32_t ticks = _sync.Advance(lead, target, late);
    _counters.Skipped += ticks == 0 ? 1 : 0;
    _counters.CatchUps += std::max(0, ticks - 1);
    StepLocal(ticks);
    return stepped + ticks;
}

std::int32_t PredictiveStepper::FastForward(std::int32_t maxTicks)
{
    Reconcile();
    std::int32_t stepped = 0;
    // Stops 32 ticks short of the confirmed ones or at a multiple of 60: from tick 130 with 300
    // known, it ends at 180.
    while (stepped < maxTicks && !_race.Finished() && _session.Tick() < _session.ServerKnown() - FastForwardKeep)
    {
        // Also where the last call stopped and saved: a rollback since then may have changed the state of that tick.
        if (_session.Tick() % ChecksumInterval == 0)
            SaveSnapshot();
        _race.Step();
        _session.Advance();
        ++stepped;
        if (_session.Tick() % ChecksumInterval == 0)
        {
            // Saved before stopping, so that the caller can fetch this tick's checksum before the
            // ring moves on.
            SaveSnapshot();
            break;
        }
    }
    // These ticks ran on confirmed inputs and need no comparison.
    _scanned = std::max(_scanned, std::min(_session.ServerKnown(), _session.Tick()));
    _counters.FastForwarded += stepped;
    _snapPending = _snapPending || stepped > 0;
    return stepped;
}

bool PredictiveStepper::ConfirmedChecksumAt(std::int32_t tick, std::uint64_t& checksum) const
{
    checksum = 0;
    if (tick < 0 || _ringTick[Slot(tick)] != tick || _session.ServerKnown() < tick)
        return false;
    checksum = _ring[Slot(tick)].Checksum;
    return true;
}

std::int32_t PredictiveStepper::ConfirmedView() const
{
    return std::min(_reconciledKnown, _session.Tick());
}

// The pointer leads into the live race or into a ring slot, so read it before the next step
// changes either.
const RunnerState* PredictiveStepper::ConfirmedRunner(std::int32_t runner) const
{
    const std::int32_t tick = ConfirmedView();
    if (tick >= _session.Tick())
        return &_race.StateOf(runner);
    return tick >= 0 && _ringTick[Slot(tick)] == tick ? &_ring[Slot(tick)].RunnerAt(runner) : nullptr;
}
}
