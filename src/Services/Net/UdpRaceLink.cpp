/*
 * Holds one seat at a race relay over UDP, from finding its address to leaving. After Begin, each
 * Poll resolves and picks an address, takes in arrivals, repeats the ticket or a ping when due,
 * and then lets _policy decide on reconnecting and _renewal on asking for a new ticket. A ticket
 * leads to a Joined answer that brings the room and the token for later rejoins; a stored record
 * brings both at once. While _room is 0, no ping, input or rejoin goes out. Sending and receiving
 * share _server, which is unset until an address is picked and after Recreate.
 */
#include "Services/Net/UdpRaceLink.h"

#include <algorithm>

#include "Base/Build.h"
#include "Base/Dates.h"
#include "Base/Format.h"
#include "Core/Net/RaceClientProtocol.h"
#include "Services/Net/NetLog.h"

namespace Tornik::Services::Net
{
using namespace Core::Net;

namespace
{
constexpr double JoinRetrySeconds = 0.5;
constexpr double JoinTimeoutSeconds = 20;
constexpr double LongestPause = 1; // between two polls, unless the app slept
constexpr double PingSeconds = 1;
constexpr double FirstPingSeconds = 0.25;
constexpr double AddressSwitchSeconds = 1.5;
constexpr double ResolveRetrySeconds = 2;
}

UdpRaceLink::UdpRaceLink(std::string host, std::int32_t port, const RaceProtocol::Key& roomKey, std::int32_t slot,
                         std::string rid, std::shared_ptr<LockstepSession> session, double now, bool rejoin)
    : _rejoinMode(rejoin), _policy(static_cast<std::uint32_t>(NetClock::Ms()), rejoin), _session(std::move(session)),
      _slot(slot), _host(std::move(host)), _port(port), _rid(std::move(rid)), _roomMac(roomKey),
      _sockets("TornikUdp", "UdpRaceLink soket"), _address(_host, now)
{
}

UdpRaceLink::UdpRaceLink(const SeatTicket& ticket, std::shared_ptr<LockstepSession> session, double now)
    : UdpRaceLink(ticket.Host, ticket.Port, ticket.RoomKey, ticket.Slot, ticket.Rid, std::move(session), now, false)
{
    UseTicket(ticket);
}

UdpRaceLink::UdpRaceLink(const RejoinRecord& record, std::shared_ptr<LockstepSession> session, double now)
    : UdpRaceLink(record.Start.ServerHost, record.Start.ServerPort, record.Start.Key, record.Slot, record.Rid,
                  std::move(session), now, true)
{
    // Room and token are known from the record, so no ticket is sent and _ticketPath isn't set
    // here.
    _room = record.Start.RoomId;
    UseToken(record.Token);
}

void UdpRaceLink::UseTicket(const SeatTicket& ticket)
{
    _handshake.emplace(ticket.Ticket, ticket.SlotKey);
    // Makes the ticket due at the next Poll. It is then repeated until OnJoined clears
    // _ticketPath.
    _nextJoin = 0;
    _ticketPath = true;
}

void UdpRaceLink::UseToken(const RaceProtocol::Key& token)
{
    _token = token;
    // This key is for rejoins and their challenges; the other race packets use _roomMac.
    _tokenMac.emplace(token);
}

void UdpRaceLink::Begin(double now)
{
    _begun = true;
    _nextJoin = now;
    _nextPing = now;
    // The lookup has been running since the constructor, but the time for joining counts from
    // here.
    _joinDeadline = now + JoinTimeoutSeconds;
    _lastPoll = now;
    if (!_rejoinMode)
        return;
    _joined = true;
    _policy.Arm(now); // interrupted from the start: the first poll asks to rejoin
}

void UdpRaceLink::Poll(double now)
{
    const double since = now - std::exchange(_lastPoll, now);
    // Asleep from 5 to 35 with a deadline of 20, the link gets 50 and so still has its 15 seconds.
    // A gap of half a second moves nothing.
    if (since > LongestPause) // the relay can't have answered an app that slept
        _joinDeadline += since;
    _address.Poll(now);
    if (!_begun)
        return;
    if (_blackoutFor > 0)
    {
        NetLog::Write(Format("gelistirme: ag kesintisi {0} s", _blackoutFor));
        // DebugBlackout knows only a length; the end is worked out here, where the time is known.
        // Clearing the length makes it happen once per call.
        _blackoutUntil = now + std::exchange(_blackoutFor, 0);
    }
    // A link made from a record doesn't get here, since Begin marks it as joined.
    if (!_joined && now >= _joinDeadline)
    {
        Fail(_address.Failed() ? _address.Error() : "sunucu yanit vermedi");
        return;
    }
    if (PickAddress(now))
    {
        // Arrivals come before sending: a Joined read now clears _ticketPath and spares another
        // ticket.
        for (const UdpArrival& arrival : _sockets.TakeArrivals())
            Receive(arrival, now);
        if (_ticketPath && now >= _nextJoin)
            SendTicket(now);
        if (_room != 0 && now >= _nextPing)
            SendPing(now);
    }
    // Stands outside the address check, so that the policy and the renewal keep their time even
    // while no address is known.
    TickRejoin(now);
}

bool UdpRaceLink::PickAddress(double now)
{
    // A failed lookup is started anew, at most once every ResolveRetrySeconds. Until it brings
    // addresses, the check below returns false and Poll neither reads nor sends tickets and pings.
    if (_address.Failed() && now >= _resolveRetryAt)
    {
        _resolveRetryAt = now + ResolveRetrySeconds;
        _address = RaceAddress(_host, now);
    }
    const auto& addresses = _address.Addresses();
    if (addresses.empty())
        return false;
    const auto use = [&](std::size_t index)
    {
        _index = index;
        _server = Endpoint{addresses[index], static_cast<std::uint16_t>(_port)};
        _switchAt = now + AddressSwitchSeconds;
    };
    // Starts with the first address, then moves on in a circle every AddressSwitchSeconds while
    // nobody has answered: 0, 1, 2, 0 with three of them. Cookies are dropped on the way, so one
    // address's cookie isn't shown to the next.
    if (!_server)
        use(0);
    else if (!_pinned && now >= _switchAt && addresses.size() > 1)
    {
        use((_index + 1) % addresses.size());
        ForgetCookies();
        NetLog::Write(
            Format("yaris sunucusu {0} s yanitsiz: siradaki adres {1}", AddressSwitchSeconds, ToText(*_server)));
    }
    return true;
}

void UdpRaceLink::ForgetCookies()
{
    _rejoinCookie.reset();
    if (_handshake)
        _handshake->Forget();
}

bool UdpRaceLink::FromServer(const Endpoint& sender)
{
    if (_pinned)
        return _server == sender;
    // Any resolved address may answer, not just the current one, because a reply can arrive after
    // the switch to the next. The first such sender is pinned, which stops the switching and shuts
    // out other senders until Recreate.
    const auto& addresses = _address.Addresses();
    const auto known = std::ranges::find(addresses, sender.Address);
    if (sender.Port != _port || known == addresses.end())
        return false;
    _pinned = true;
    _index = static_cast<std::size_t>(known - addresses.begin());
    _server = sender;
    return true;
}

void UdpRaceLink::Receive(const UdpArrival& arrival, double now)
{
    if (now < _blackoutUntil || !FromServer(arrival.From))
        return;
    // The inbox lets in nothing shorter than two bytes, so the first one exists. Challenges are
    // taken out here because they are checked with the ticket's handshake or the token, not with
    // _roomMac.
    if (arrival.Packet[0] == static_cast<std::uint8_t>(RaceMsg::Challenge))
    {
        OnChallenge(arrival.Packet, now);
        return;
    }
    const ServerPacket packet = RaceClientProtocol::Apply(arrival.Packet, _roomMac, _session.get(), &_policy, now);
    switch (packet.Type)
    {
    case RaceMsg::None:
        ++_rejected;
        break;
    case RaceMsg::Joined:
        OnJoined(packet.Room, packet.Slot, now);
        break;
    case RaceMsg::Step:
        ++_stepPackets;
        _renewal.OnAnswer(); // whoever is sent steps has the seat, whatever became of the ticket
        break;
    case RaceMsg::Pong:
        _rtt.AddSample(std::int64_t{arrival.At} - packet.PongSentMs);
        break;
    case RaceMsg::Reject:
        ++_rejected;
        OnReject(packet.Reject, now);
        break;
    case RaceMsg::Rejoined:
        _renewal.OnAnswer();
        // An accepted rejoin wipes out an earlier refusal, so IsLost starts counting again.
        _refusedQuestion = 0;
        break;
    default:
        break;
    }
}

void UdpRaceLink::OnChallenge(RaceProtocol::Packet packet, double now)
{
    RaceProtocol::Cookie cookie;
    // Answers at once instead of waiting for the next retry. After Renew both a ticket and an
    // older token can be in use, so a challenge that the handshake doesn't take is tried against
    // the token.
    if (_ticketPath && _handshake->OnChallenge(packet))
        SendTicket(now);
    else if (_tokenMac && _room != 0 && RaceProtocol::ReadChallenge(packet, *_tokenMac, cookie))
    {
        _rejoinCookie = cookie;
        SendRejoin();
    }
}

void UdpRaceLink::SendTicket(double now)
{
    _nextJoin = now + JoinRetrySeconds;
    // Tickets and rejoins share this counter, which IsLost uses to tell a new question from a
    // repeated answer.
    ++_questions;
    const std::int32_t length = _handshake->Write(_out);
    if (length == 0)
        Fail("bilet paketi sigmadi");
    else
        SendRaw(length);
}

void UdpRaceLink::SendPing(double now)
{
    // The way must be known before the race begins, and until then nothing but answers to pings tells that the relay is
    // there.
    const bool isNew = _rtt.Samples() < NetTiming::MinFloorSamples || _session->ServerSteps() == 0;
    _nextPing = now + (isNew ? FirstPingSeconds : PingSeconds);
    Send(RaceProtocol::WritePing(_out, RaceMsg::Ping, _room, _slot, _pingSequence++, NetClock::Ms()));
    _rtt.OnPingSent();
}

void UdpRaceLink::OnJoined(std::uint32_t room, std::int32_t slot, double now)
{
    // An answer for another seat must not overwrite this link's room and token.
    if (slot != _slot)
    {
        NetLog::Write(Format("Joined baska koltuk icin ({0}): yok sayildi", slot));
        return;
    }
    // Several tickets may be under way before the first answer, so Joined can come more than once.
    // Room and token are taken from the first; later ones only refresh the renewal and the policy.
    if (std::exchange(_ticketPath, false))
    {
        _room = room;
        UseToken(_handshake->RejoinToken());
        _tokenFresh = true;
        NetLog::Write(Format("yaris sunucusuna katildi: oda {0:X8} slot {1} {2}", room, slot, ToText(*_server)));
    }
    _joined = true;
    _renewal.OnAnswer();
    _policy.OnJoined(now);
}

// Anybody can write a reject. That the race is lost is believed when another question is answered alike.
bool UdpRaceLink::IsLost(RejectReason reason)
{
    // While the seat is being served, a refusal counts for nothing.
    const bool isServed = _joined && _policy.Phase() != LinkPhase::Interrupted;
    if (isServed || (reason != RejectReason::NoRoom && reason != RejectReason::RaceOver))
        return false;
    // A NoRoom after question 4 stores 4 and returns false, and so does a repeat of it. Once
    // question 5 has gone out, the next one gives 5 > 4 and is believed. 0 stands for no refusal
    // yet.
    if (_refusedQuestion == 0)
        _refusedQuestion = _questions;
    return _questions > _refusedQuestion;
}

void UdpRaceLink::OnReject(RejectReason reason, double now)
{
    // IsLost has to come first, because it also notes the refusal. The flag lets this way ask for
    // a ticket just once.
    if (IsLost(reason) && !std::exchange(_lostAsked, true))
        _ticketRequest = true;
    // Version and Stale are handled only while a ticket is being offered; for a rejoin they end
    // here.
    if (!_ticketPath)
        return;
    if (reason == RejectReason::Version)
    {
        _renewal.OnVersion(now);
        // Logged once, since the ticket is repeated every half second and each one may be refused.
        if (!std::exchange(_versionLogged, true))
            NetLog::Write("yaris sunucusu surumu farkli (Version)");
    }
    else if (reason == RejectReason::Stale)
    {
        _renewal.OnStale(now);
        if (!std::exchange(_staleLogged, true))
            NetLog::Write("bilet eski (Stale): odadan yeni bilet istenecek");
    }
}

void UdpRaceLink::SendRejoin()
{
    // Each attempt gets a higher number than the one before, even within one millisecond or after
    // the clock was set back: with _attempt at 5000 and the clock at 4990 it is 5001. The clock
    // keeps numbers rising across restarts too, as long as it runs forward.
    _attempt = std::max(_attempt + 1, Dates::NowMs());
    ++_questions;
    // Uses SendRaw because the packet is built with the token's key; Send would seal it with the
    // room's. Without a cookie a null goes in, and the challenge that may follow brings one to
    // OnChallenge.
    SendRaw(RaceClientProtocol::Rejoin(_out, _room, _slot, _attempt, _session.get(), *_tokenMac,
                                       _rejoinCookie ? &*_rejoinCookie : nullptr));
}

void UdpRaceLink::TickRejoin(double now)
{
    const LinkAction action = _policy.Tick(now, _session.get(), CaughtUp);
    // The old socket goes first, so that nothing below leaves through it.
    if (Has(action, LinkAction::FreshSocket))
        Recreate(now);
    if (Has(action, LinkAction::SendRejoin) && _tokenMac && _room != 0)
    {
        SendRejoin();
        // The renewal hears of rejoins here and of answers in Receive and OnJoined. A rejoin sent
        // in reply to a challenge isn't reported to it.
        _renewal.OnRejoinSent(now);
        NetLog::Write(Format("yeniden baglaniliyor: Rejoin #{0} (kesin {1}, sunucu {2})", _policy.RejoinsSent(),
                             _session->ServerKnown(), _session->ServerFrontier()));
    }
    if (Has(action, LinkAction::SendHistoryReq))
        SendRaw(RaceClientProtocol::HistoryReq(_out, _room, _slot, *_session, _roomMac));
    if (Has(action, LinkAction::SendResume))
        SendRaw(RaceClientProtocol::Resume(_out, _room, _slot, _roomMac));
    if (_renewal.Tick(now))
    {
        // Only raises the request; the ticket itself comes back through Renew.
        _ticketRequest = true;
        NetLog::Write(Format("odadan yeni bilet isteniyor (#{0})", _renewal.Asks()));
    }
}

void UdpRaceLink::Recreate(double now)
{
    _sockets.Close();
    _address = RaceAddress(_host, now);
    // Without a server and a pin, PickAddress starts over at the first address of the new lookup.
    // Room and token are kept, as the rejoin needs them.
    _server.reset();
    _pinned = false;
    ForgetCookies();
    NetLog::Write(Format("sunucudan {0} s paket yok: yeni soket, adres yeniden cozuluyor, geri donme deneniyor",
                         RaceReconnect::NoticeSeconds));
}

void UdpRaceLink::Send(std::int32_t length)
{
    SendRaw(RaceProtocol::Seal(_out, length, _roomMac));
}

void UdpRaceLink::SendRaw(std::int32_t length)
{
    // The one gate for all that is sent: empty packets, an unknown server and a blackout stop
    // here. _lastPoll stands in for the current time, which callers such as SendInputs and Leave
    // don't pass.
    if (length < 1 || !_server || _lastPoll < _blackoutUntil)
        return;
    if (_sockets.Send(std::span<const std::uint8_t>(_out).first(static_cast<std::size_t>(length)), *_server))
        ++_sent;
    else if (!_sockets.Error().empty())
        _error = "soket " + _sockets.Error();
}

void UdpRaceLink::SendInputs(const LockstepSession& session, std::int32_t startTick,
                             std::span<const std::uint8_t> frames)
{
    if (_room == 0)
        return;
    // One byte stands for one tick: 6 bytes from tick 100 give 106, the tick after the last one.
    const std::int32_t upTo = startTick + static_cast<std::int32_t>(frames.size());
    Send(RaceProtocol::WriteInput(_out, _room, _slot, upTo, session.ServerKnown(), frames, _checksumTick, _checksum));
    // A checksum travels with one input packet, and -1 marks that none is waiting. Without a room
    // the early return keeps it.
    _checksumTick = -1;
}

void UdpRaceLink::SetChecksum(std::int32_t tick, std::uint64_t checksum)
{
    // Who was away may still lack what the others did meanwhile.
    if (Phase() != LinkPhase::Live)
        return;
    _checksumTick = tick;
    _checksum = checksum;
}

void UdpRaceLink::Renew(const SeatTicket& ticket)
{
    if (ticket.Rid != _rid || ticket.Slot != _slot)
        return;
    // Takes just the ticket and its slot key. Host, port and room key stay those from the
    // constructor, and the session goes on.
    UseTicket(ticket);
    _renewal.OnTicket();
    NetLog::Write(Format("yeni bilet geldi: koltuk yeniden aliniyor ({0})", _rid));
}

void UdpRaceLink::Fail(const std::string& why)
{
    // The first reason stays. From here on Phase answers Gone.
    if (std::exchange(_failed, true))
        return;
    _error = why;
    NetLog::Write("yaris sunucusuna katilinamadi: " + why);
}

void UdpRaceLink::Leave()
{
    if (_begun && _room != 0)
        Send(RaceProtocol::WriteLeave(_out, _room, _slot));
}

void UdpRaceLink::End(RejectReason reason)
{
    // Unknown doubles as "not ended", so ending with it stops the renewal but leaves Phase as it
    // was. The first real reason is kept.
    if (_ended == RejectReason::Unknown)
        _ended = reason;
    _renewal.Stop();
}

void UdpRaceLink::DebugBlackout(double seconds)
{
    if (IsDevelopmentBuild())
        _blackoutFor = seconds;
}

LinkPhase UdpRaceLink::Phase() const
{
    return _ended != RejectReason::Unknown || _renewal.GaveUp() || _failed ? LinkPhase::Gone : _policy.Phase();
}

UdpRaceLink::RejectReason UdpRaceLink::GoneReason() const
{
    // Looks at the same causes as Phase; a new one has to be added to both. The reason given to
    // End goes before the renewal's, and the policy is asked last.
    if (_ended != RejectReason::Unknown)
        return _ended;
    if (_renewal.GaveUp())
        return _renewal.GiveUpReason();
    return _failed ? RejectReason::Unknown : _policy.GoneReason();
}

std::string UdpRaceLink::Summary() const
{
    return Format("sunucu {0} rtt p50 {1} p90 {2} jit {3} kayip %{4} step {5} gonderilen {6} red {7} gec {8}",
                  _server ? ToText(*_server) : _host, _rtt.P50(), _rtt.P90(), _rtt.Jitter(), _rtt.LossPercent(),
                  _stepPackets, _sent, _rejected, _session->LateOwn()) +
           RejoinSummary();
}

std::string UdpRaceLink::RejoinSummary() const
{
    std::string text;
    // Adds nothing for a race without interruptions or ticket requests, which keeps the summary
    // short.
    if (_policy.Interruptions() > 0)
        text = Format(" kesinti {0} rejoin {1} gecmis {2} resume {3}", _policy.Interruptions(), _policy.RejoinsSent(),
                      _policy.HistoryRequests(), _policy.ResumesSent());
    if (_renewal.Asks() > 0)
        text += Format(" yeni bilet istegi {0}", _renewal.Asks());
    return text;
}
}
