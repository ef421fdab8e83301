#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <vector>

#include "Core/Net/LockstepSession.h"
#include "Core/Net/TickPacing.h"
#include "Core/Race/RaceSim.h"
#include "Core/Race/RaceSnapshot.h"

namespace Tornik::Core::Net
{
// Runs an online race ahead of its confirmed inputs, so that the own runner answers at once. Missing inputs are
// guessed; when a confirmed one differs from the guess, the race goes back to that tick and is stepped again. Call
// Advance once every 1/60 s.
//
// A keyframe every 300 ticks, the first at tick 0, makes every tick reachable however late its truth arrives.
class PredictiveStepper
{
public:
    static constexpr std::int32_t Ring = 64;
    static constexpr std::int32_t MaxPrediction = 48; // ticks ahead of the confirmed ones
    static constexpr std::int32_t MaxLead = 30;
    static constexpr std::int32_t KeyframeInterval = 300;
    static constexpr std::int32_t FastForwardGap = 60;
    static constexpr std::int32_t FastForwardKeep = 32;
    static constexpr std::int32_t AdvanceFastForwardTicks = 120;
    static constexpr std::int32_t ChecksumInterval = 60;
    static constexpr double BeginTimeoutSeconds = 18;
    static constexpr double ResendSeconds = 0.05;
    static constexpr double HoldKeepaliveSeconds = 0.5;

    // Lateness counts from observeFromTick on; dropSeconds stalled, and the relay counts as lost.
    PredictiveStepper(LockstepSession& session, RaceSim& race, ILockstepLink& link, std::int32_t localDelay,
                      std::int32_t initialLead, std::int32_t observeFromTick, double dropSeconds);

    std::int32_t Advance(double dt, std::uint8_t localInput); // ticks stepped
    // Steps confirmed ticks only, up to the next checksum tick; call again while NeedsFastForward.
    std::int32_t FastForward(std::int32_t maxTicks);
    [[nodiscard]] bool NeedsFastForward() const { return _session.ServerKnown() - _session.Tick() > FastForwardGap; }
    [[nodiscard]] std::int32_t Behind() const;

    bool SetLeadFloor(std::int32_t leadFloor); // including the local delay; whether the lead rose
    // How far rollbacks have moved a runner since the last call.
    bool TakeCorrection(std::int32_t runner, float& dx, float& dy);
    bool ConfirmedChecksumAt(std::int32_t tick, std::uint64_t& checksum) const;

    [[nodiscard]] std::int32_t ConfirmedView() const; // the newest tick whose state can't change any more
    [[nodiscard]] const RunnerState* ConfirmedRunner(std::int32_t runner) const; // at that tick; none when not kept
    [[nodiscard]] std::int32_t Confirmed() const { return _session.ServerKnown(); }
    // Inputs that arrived since the last Advance may still change how the race ends.
    [[nodiscard]] bool FinishedConfirmed() const { return _race.Finished() && _reconciledKnown >= _race.Tick(); }

    [[nodiscard]] const TimeSync& Sync() const { return _sync; }
    [[nodiscard]] const DelayGovernor& Lead() const { return _lead; }
    [[nodiscard]] std::int32_t LocalDelay() const { return _localDelay; }
    [[nodiscard]] bool Begun() const { return _begun; }
    [[nodiscard]] bool ServerLost() const { return _serverLost; }

    struct Counters
    {
        std::int32_t StartSnap = 0; // ticks stepped at once when the race began
        std::int32_t Rollbacks = 0;
        std::int32_t RolledTicks = 0;
        std::int32_t MaxRollback = 0;
        std::int32_t StreamStalls = 0;
        std::int32_t Skipped = 0;
        std::int32_t CatchUps = 0;
        std::int32_t Resyncs = 0; // rollbacks that needed a keyframe
        std::int32_t FastForwarded = 0;
    };
    [[nodiscard]] const Counters& Counts() const { return _counters; }

private:
    void Reconcile();
    [[nodiscard]] std::int32_t FirstMismatch() const;
    bool Restore(std::int32_t tick); // the race is at that tick or at a keyframe before it
    void StepOne();
    void StepLocal(std::int32_t ticks);
    void SaveSnapshot();
    void Send();
    std::int32_t StepUpToLead(std::int32_t already);
    bool WaitForBegin(double dt);
    void Stall(double dt);

    LockstepSession& _session;
    RaceSim& _race;
    ILockstepLink& _link;
    std::vector<RaceSnapshot> _ring = std::vector<RaceSnapshot>(Ring);
    std::array<std::int32_t, Ring> _ringTick;
    std::deque<RaceSnapshot> _keyframes;               // by tick / KeyframeInterval; large, so they never move
    std::vector<std::array<std::uint8_t, Ring>> _used; // by seat: the input that a tick was stepped with
    std::array<std::int32_t, Ring> _usedTick;
    std::array<std::uint8_t, LockstepSession::MaxSendFrames> _sendBuffer{};
    // What this frame still has to say. The first tick takes the presses, the others only what is held: one tap stays
    // one press, however many ticks a frame steps.
    std::uint8_t _frameInput = 0;

    struct Shift
    {
        float BeforeX = 0;
        float BeforeY = 0;
        float X = 0;
        float Y = 0;
    };
    std::vector<Shift> _shifts; // by runner

    TimeSync _sync;
    DelayGovernor _lead;
    std::int32_t _localDelay;
    std::int32_t _observeFromTick;
    double _dropSeconds;
    std::int32_t _scanned; // ticks below it were compared with the confirmed inputs
    std::int32_t _reconciledKnown;
    std::int32_t _pendingRollback = -1; // a target that could not be reached yet
    bool _snapPending = false;
    bool _begun = false;
    bool _serverLost = false;
    double _waitedForBegin = 0;
    double _keepalive = 0;
    double _stall = 0;
    double _resend = 0;
    Counters _counters;
};
}
