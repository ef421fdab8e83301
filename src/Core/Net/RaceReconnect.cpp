#include "Core/Net/RaceReconnect.h"

#include <algorithm>
#include <cmath>

namespace Tornik::Core::Net
{
using RaceProtocol::RejectReason;

RaceReconnect::RaceReconnect(std::uint32_t seed, bool rejoinAtStart)
    : _random(seed), _phase(rejoinAtStart ? LinkPhase::Interrupted : LinkPhase::Live)
{
}

void RaceReconnect::Arm(double now)
{
    _armed = true;
    _lastHeard = now;
    if (_phase == LinkPhase::Interrupted)
        Interrupt(now);
}

void RaceReconnect::Interrupt(double now)
{
    _phase = LinkPhase::Interrupted;
    _interruptedAt = now;
    _attempt = 0;
    _nextRejoin = now;
}

void RaceReconnect::Heard(double now)
{
    _lastHeard = std::max(_lastHeard, now);
}

void RaceReconnect::BackInRace(double now)
{
    Heard(now);
    _rejoinedAt = now;
    _rejects = 0;
    _firstReject = -1;
    _nextHistory = now;
    if (_phase == LinkPhase::Interrupted)
        _phase = LinkPhase::CatchingUp;
}

void RaceReconnect::OnJoined(double now)
{
    if (!_armed)
        Arm(now);
    if (_phase == LinkPhase::Interrupted)
        BackInRace(now);
    else
        Heard(now);
}

void RaceReconnect::OnRejoined(double now)
{
    BackInRace(now);
}

void RaceReconnect::OnReject(RejectReason reason, double now)
{
    const bool final =
        reason == RejectReason::NoRoom || reason == RejectReason::Left || reason == RejectReason::RaceOver;
    // Rejects carry no seal. Only who asks for a seat can be refused one; whom the relay serves is deaf to them.
    const bool asking = !_armed || _phase == LinkPhase::Interrupted;
    if (_phase == LinkPhase::Gone || !final || !asking)
        return;
    if (_firstReject < 0)
        _firstReject = now;
    if (++_rejects >= GoneRejects && now - _firstReject >= GoneSpanSeconds)
    {
        _goneReason = reason;
        _phase = LinkPhase::Gone;
    }
}

double RaceReconnect::Backoff(std::int32_t attempt)
{
    const double spread = 1 + Jitter * (2 * static_cast<double>(_random.NextFloat()) - 1);
    return std::min(BackoffMax, std::ldexp(BackoffFirst, std::min(attempt, 16))) * spread;
}

LinkAction RaceReconnect::Tick(double now, const LockstepSession* session, bool caughtUp)
{
    if (_phase == LinkPhase::Gone || !_armed || !session)
        return LinkAction::None;
    LinkAction action = LinkAction::None;
    if (_phase != LinkPhase::Interrupted)
    {
        if (now - _lastHeard < NoticeSeconds)
            return TickConnected(now, *session, caughtUp);
        ++_interruptions;
        Interrupt(now);
        action = LinkAction::FreshSocket;
    }
    if (now >= _nextRejoin)
    {
        ++_rejoinsSent;
        _nextRejoin = now + Backoff(_attempt++);
        action = action | LinkAction::SendRejoin;
    }
    return action;
}

LinkAction RaceReconnect::TickConnected(double now, const LockstepSession& session, bool caughtUp)
{
    if (session.ServerFrontier() - session.ServerKnown() > PullGap)
    {
        _phase = LinkPhase::CatchingUp;
        if (now < _nextHistory)
            return LinkAction::None;
        ++_historyRequests;
        _nextHistory = now + HistoryEverySeconds;
        return LinkAction::SendHistoryReq;
    }

    LinkAction action = LinkAction::None;
    if (caughtUp && session.IsDropped(session.LocalSlot()) && now >= _nextResume)
    {
        ++_resumesSent;
        _nextResume = now + ResumeEverySeconds;
        action = LinkAction::SendResume;
    }
    if (_phase != LinkPhase::CatchingUp || caughtUp)
        _phase = session.IsDroppedAt(session.LocalSlot(), session.Tick()) ? LinkPhase::Returning : LinkPhase::Live;
    return action;
}
}
