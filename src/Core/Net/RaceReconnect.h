#pragma once

#include <cstdint>

#include "Core/Net/LockstepSession.h"
#include "Core/Net/RaceProtocol.h"
#include "Core/Race/DeterministicRandom.h"

namespace Tornik::Core::Net
{
enum class LinkPhase : std::uint8_t
{
    Live = 0,        // confirmed inputs are coming in
    Interrupted = 1, // silence; asking to rejoin
    CatchingUp = 2,  // fetching what was missed
    Returning = 3,   // a bot still drives the own seat
    Gone = 4,        // the seat is lost for good
};

// What the link should do now.
enum class LinkAction : std::uint8_t
{
    None = 0,
    FreshSocket = 1,
    SendRejoin = 2,
    SendHistoryReq = 4,
    SendResume = 8,
};
constexpr LinkAction operator|(LinkAction a, LinkAction b)
{
    return static_cast<LinkAction>(static_cast<std::uint8_t>(a) | static_cast<std::uint8_t>(b));
}
constexpr bool Has(LinkAction actions, LinkAction one)
{
    return (static_cast<std::uint8_t>(actions) & static_cast<std::uint8_t>(one)) != 0;
}

// Watches for silence from the relay and leads the seat back into its race. Times are seconds of the caller's clock.
class RaceReconnect
{
public:
    static constexpr double NoticeSeconds = 2.0;
    static constexpr double BackoffFirst = 0.25;
    static constexpr double BackoffMax = 1.0;
    static constexpr double Jitter = 0.2;
    static constexpr double HistoryEverySeconds = 0.1;
    static constexpr double ResumeEverySeconds = 0.25;
    static constexpr std::int32_t GoneRejects = 3;
    static constexpr double GoneSpanSeconds = 1.0;
    static constexpr std::int32_t PullGap = 48; // ticks behind the relay from which on history is fetched

    // rejoinAtStart: the app comes back to a race that it had left.
    RaceReconnect(std::uint32_t seed, bool rejoinAtStart);

    void Arm(double now);
    void OnJoined(double now);
    void OnRejoined(double now);
    void Heard(double now);
    void OnReject(RaceProtocol::RejectReason reason, double now);
    // caughtUp: the race scene steps and is not behind the relay.
    LinkAction Tick(double now, const LockstepSession* session, bool caughtUp);
    double Backoff(std::int32_t attempt);

    [[nodiscard]] LinkPhase Phase() const { return _phase; }
    [[nodiscard]] RaceProtocol::RejectReason GoneReason() const { return _goneReason; }
    [[nodiscard]] double LastHeard() const { return _lastHeard; }
    [[nodiscard]] double InterruptedAt() const { return _interruptedAt; } // -1 when never
    [[nodiscard]] double RejoinedAt() const { return _rejoinedAt; }
    [[nodiscard]] std::int32_t Interruptions() const { return _interruptions; }
    [[nodiscard]] std::int32_t RejoinsSent() const { return _rejoinsSent; }
    [[nodiscard]] std::int32_t HistoryRequests() const { return _historyRequests; }
    [[nodiscard]] std::int32_t ResumesSent() const { return _resumesSent; }

private:
    void Interrupt(double now);
    void BackInRace(double now);
    LinkAction TickConnected(double now, const LockstepSession& session, bool caughtUp);

    DeterministicRandom _random;
    LinkPhase _phase;
    RaceProtocol::RejectReason _goneReason = RaceProtocol::RejectReason::Unknown;
    bool _armed = false;
    double _lastHeard = 0;
    double _nextRejoin = 0;
    double _nextHistory = 0;
    double _nextResume = 0;
    double _firstReject = -1;
    double _interruptedAt = -1;
    double _rejoinedAt = -1;
    std::int32_t _attempt = 0;
    std::int32_t _rejects = 0;
    std::int32_t _interruptions = 0;
    std::int32_t _rejoinsSent = 0;
    std::int32_t _historyRequests = 0;
    std::int32_t _resumesSent = 0;
};
}
