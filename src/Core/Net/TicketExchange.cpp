#include "Core/Net/TicketExchange.h"

#include "Core/Net/RaceTicket.h"

namespace Tornik::Core::Net
{
using RaceProtocol::RejectReason;

TicketHandshake::TicketHandshake(std::string ticketText, const RaceProtocol::Key& slotKey)
    : _ticketText(std::move(ticketText)), _rejoinToken(RaceTicket::RejoinToken(slotKey)), _slotMac(slotKey)
{
}

std::int32_t TicketHandshake::Write(RaceProtocol::Buffer buffer) const
{
    const std::int32_t length = RaceProtocol::WriteTicket(buffer, _ticketText, _hasCookie ? &_cookie : nullptr);
    return length == 0 ? 0 : RaceProtocol::Seal(buffer, length, _slotMac);
}

bool TicketHandshake::OnChallenge(RaceProtocol::Packet packet)
{
    if (!RaceProtocol::ReadChallenge(packet, _slotMac, _cookie))
        return false;
    _hasCookie = true;
    return true;
}

void TicketRenewal::OnStale(double now)
{
    if (_staleSince < 0)
        _staleSince = now;
    _stale = true;
}

void TicketRenewal::OnVersion(double now)
{
    if (_gaveUp)
        return;
    if (_firstVersion < 0)
        _firstVersion = now;
    if (++_versions >= VersionRejects && now - _firstVersion >= VersionSpanSeconds)
        GiveUp(RejectReason::Version);
}

void TicketRenewal::OnRejoinSent(double now)
{
    if (_silentSince < 0)
        _silentSince = now;
}

void TicketRenewal::OnAnswer()
{
    _stale = false;
    _staleSince = -1;
    _silentSince = -1;
    _firstVersion = -1;
    _versions = 0;
}

void TicketRenewal::GiveUp(RejectReason reason)
{
    _gaveUp = true;
    _reason = reason;
}

bool TicketRenewal::Tick(double now)
{
    if (_gaveUp)
        return false;
    if (_staleSince >= 0 && now - _staleSince >= GiveUpSeconds)
    {
        GiveUp(RejectReason::Stale);
        return false;
    }
    const bool silent = _silentSince >= 0 && now - _silentSince >= SilenceSeconds;
    if (_stopped || now < _nextAsk || (!_stale && !silent))
        return false;
    ++_asks;
    _nextAsk = now + AskEverySeconds;
    return true;
}
}
