#include "Core/Net/RaceTicketGate.h"

#include <algorithm>

#include "Base/Errors.h"

namespace Tornik::Core::Net
{
using RaceProtocol::RejectReason;
using Verdict = RaceTicket::Verdict;

RaceTicketGate::RaceTicketGate(RaceTicket::SigningKeys keys, std::string serverId, std::string rules, IRoomSink& sink,
                               Opener open, const AddressCookie& cookies)
    : _keys(std::move(keys)), _serverId(std::move(serverId)), _rules(std::move(rules)), _sink(sink),
      _open(std::move(open)), _cookies(cookies)
{
    if (!_open)
        throw ArgumentNullError("the gate needs an opener", "open");
}

bool RaceTicketGate::Refuse(std::string_view reason, const Endpoint& from)
{
    ++_refused;
    if (Refused)
        Refused(reason, from);
    return false;
}

std::string_view RaceTicketGate::KidProblem(std::string_view ticketText) const
{
    constexpr std::string_view start = "v1.";
    const auto end = ticketText.find('.', start.size());
    if (!ticketText.starts_with(start) || end == std::string_view::npos || end == start.size())
        return "Malformed";
    return _keys.contains(ticketText.substr(start.size(), end - start.size())) ? "" : "UnknownKey";
}

bool RaceTicketGate::Handle(RaceProtocol::Packet packet, const Endpoint& from, double now, std::int64_t unixNow)
{
    std::string text;
    std::int32_t cookieAt = -1;
    if (!RaceProtocol::ReadTicket(packet, text, cookieAt))
        return Refuse("Malformed", from);
    if (_keys.empty())
        return Refuse("NoKeys", from);
    if (const std::string_view problem = KidProblem(text); !problem.empty())
        return Refuse(problem, from);
    if (Budget && !Budget())
    {
        ++_throttled;
        return false;
    }

    RaceTicket ticket;
    std::span<const std::uint8_t> key;
    const Verdict verdict = RaceTicket::Verify(text, _keys, unixNow, _serverId, _rules, ticket, key);
    if (verdict == Verdict::Malformed || verdict == Verdict::UnknownKey || verdict == Verdict::BadMac ||
        verdict == Verdict::BadPayload)
        return Refuse(RaceTicket::NameOf(verdict), from);
    const RaceProtocol::Key slotKey = RaceTicket::SlotKey(key, ticket.Rid, ticket.Slot, ticket.Jti);
    const Crypto::HmacKey slotMac(slotKey);
    if (!RaceProtocol::Verify(packet, slotMac))
        return Refuse("SlotMac", from);
    if (verdict != Verdict::Ok)
    {
        _sink.Reject(from, verdict == Verdict::WrongRules ? RejectReason::Version : RejectReason::Stale);
        return Refuse(RaceTicket::NameOf(verdict), from);
    }

    if (cookieAt < 0 ||
        !_cookies.Check(packet.subspan(static_cast<std::size_t>(cookieAt), sizeof(RaceProtocol::Cookie)), from,
                        ticket.Jti, now))
    {
        _cookies.Challenge(_sink, from, ticket.Jti, slotMac, now);
        ++_challenges;
        return false;
    }
    if (const auto closed = _closed.find(ticket.Rid); closed != _closed.end())
    {
        const double until =
            now + static_cast<double>(std::max<std::int64_t>(0, ticket.Exp - unixNow) + RaceTicket::SkewSeconds);
        closed->second = std::max(closed->second, until);
        _sink.Reject(from, RejectReason::RaceOver);
        return false;
    }
    return Enter(ticket, RaceTicket::RoomKey(key, ticket.Rid), slotKey, from, now);
}

bool RaceTicketGate::Enter(const RaceTicket& ticket, const RaceProtocol::Key& roomKey, const RaceProtocol::Key& slotKey,
                           const Endpoint& from, double now)
{
    auto race = _races.find(ticket.Rid);
    if (race == _races.end())
    {
        auto host = _open(ticket.Rid, ticket.Setup, roomKey, from, now);
        if (!host)
            return false;
        race = _races.emplace(ticket.Rid, Race{std::move(host), ticket.Setup}).first;
    }
    else if (!Crypto::FixedTimeEquals(race->second.Host->Room().Key(), roomKey))
        return Refuse("RoomKey", from);
    else if (race->second.Setup != ticket.Setup)
        return Refuse("Setup", from);
    return race->second.Host->Admit(ticket.Slot, from, now, ticket.Iat, RaceTicket::RejoinToken(slotKey));
}

void RaceTicketGate::Close(const std::string& raceId, double now)
{
    if (_races.erase(raceId) > 0)
        _closed[raceId] = now + ClosedMemorySeconds;
}

void RaceTicketGate::Sweep(double now)
{
    std::erase_if(_closed, [now](const auto& race) { return race.second <= now; });
}
}
