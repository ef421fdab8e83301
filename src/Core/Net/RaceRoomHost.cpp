#include "Core/Net/RaceRoomHost.h"

#include "Base/Errors.h"
#include "Base/Format.h"

namespace Tornik::Core::Net
{
using RaceProtocol::RejectReason;

RaceRoomHost::RaceRoomHost(std::unique_ptr<RaceRoom> room, IRoomSink& sink, const AddressCookie& cookies)
    : _room(std::move(room)), _sink(sink), _cookies(cookies), _roomMac(_room->Key())
{
}

bool RaceRoomHost::Bad()
{
    ++_badPackets;
    return false;
}

bool RaceRoomHost::IsForeign()
{
    ++_foreign;
    return false;
}

void RaceRoomHost::Write(const std::string& line) const
{
    if (Log)
        Log(line);
}

bool RaceRoomHost::Handle(RaceProtocol::Packet packet, const Endpoint& from, double now)
{
    constexpr std::size_t shortest = RaceProtocol::HeadBytes + RaceProtocol::MacBytes;
    if (packet.size() < shortest || !_room->IsSeat(packet[5]))
        return Bad();
    const std::int32_t slot = packet[5];
    const auto kind = static_cast<RaceMsg>(packet[0]);
    if (kind == RaceMsg::Rejoin)
        return HandleRejoin(packet, slot, from, now);
    if (!RaceProtocol::Verify(packet, _roomMac))
        return Bad();
    ByteReader body = RaceProtocol::Body(packet, RaceProtocol::HeadBytes);
    if (kind == RaceMsg::Join) // seats are taken with tickets only
        return IsForeign();
    if (kind == RaceMsg::Ping)
        return HandlePing(body, slot, from, now);
    if (SeatOf(slot).End != from)
        return IsForeign();

    switch (kind)
    {
    case RaceMsg::Input:
        return HandleInput(body, slot, now);
    case RaceMsg::Leave:
        _room->Leave(slot);
        return true;
    case RaceMsg::HistoryReq:
    {
        std::int32_t start = 0;
        if (!RaceProtocol::ReadHistoryReq(body, start))
            return Bad();
        if (_room->AllowHistory(slot, now))
            SendHistory(slot, start);
        return true;
    }
    case RaceMsg::Resume:
        return HandleResume(slot, now);
    default:
        return Bad();
    }
}

bool RaceRoomHost::HandlePing(ByteReader body, std::int32_t slot, const Endpoint& from, double now)
{
    const std::int32_t sequence = body.U16();
    const std::int32_t sentMs = body.I32();
    if (body.Failed())
        return Bad();
    if (SeatOf(slot).End == from)
        _room->Heard(slot, now);
    const std::int32_t length = RaceProtocol::WritePing(_out, RaceMsg::Pong, _room->Id(), slot, sequence, sentMs);
    _sink.Send(from, std::span(_out).first(static_cast<std::size_t>(RaceProtocol::Seal(_out, length, _roomMac))));
    return true;
}

bool RaceRoomHost::HandleInput(ByteReader body, std::int32_t slot, double now)
{
    std::int32_t upTo = 0;
    std::int32_t ack = 0;
    std::int32_t count = 0;
    if (!RaceProtocol::ReadInput(body, upTo, ack, count))
        return Bad();
    _room->ReceiveInput(slot, upTo, ack, body.Bytes(count), now);
    CheckReport(body, slot);
    return true;
}

void RaceRoomHost::CheckReport(ByteReader& body, std::int32_t slot)
{
    constexpr std::int32_t logged = 3;
    std::int32_t tick = 0;
    std::uint64_t checksum = 0;
    if (!Referee || !RaceProtocol::ReadInputChecksum(body, tick, checksum) || Referee->Check(tick, checksum))
        return;
    _room->FlagDesync(slot);
    if (_desyncLogs++ < logged)
        Write(Format("DESYNC slot {0} adim {1}", slot, tick));
}

bool RaceRoomHost::HandleResume(std::int32_t slot, double now)
{
    const bool wasDropped = _room->IsDropped(slot);
    const std::int32_t handover = _room->RequestHandover(slot, now);
    if (handover >= 0 && wasDropped)
    {
        ++_handovers;
        Write(Format("slot {0} donus adimi {1} (sunucu adimi {2}, kopma {3})", slot, handover, _room->Tick(),
                     _room->DropTick(slot)));
    }
    return true;
}

std::string RaceRoomHost::RejoinLabel(std::int32_t slot) const
{
    return Format("rejoin|{0:X8}|{1}", _room->Id(), slot);
}

std::string_view RaceRoomHost::BotWord(std::int32_t slot) const
{
    return _room->IsDropped(slot) ? "bot suruyor" : "kopmamis";
}

bool RaceRoomHost::HandleRejoin(RaceProtocol::Packet packet, std::int32_t slot, const Endpoint& from, double now)
{
    if (Referee && Referee->Finished())
    {
        _sink.Reject(from, RejectReason::RaceOver);
        return false;
    }
    const std::string label = RejoinLabel(slot);
    const std::int32_t cookieAt = RaceProtocol::RejoinCookieAt(static_cast<std::int32_t>(packet.size()));
    const bool proven = cookieAt >= 0 &&
                        _cookies.Check(packet.subspan(static_cast<std::size_t>(cookieAt), sizeof(RaceProtocol::Cookie)),
                                       from, label, now);
    std::int32_t have = 0;
    switch (proven ? _room->TryRejoin(slot, packet, now, have) : _room->CheckRejoin(slot, packet))
    {
    case RaceRoom::RejoinResult::Ok:
        break;
    case RaceRoom::RejoinResult::Closed:
        _sink.Reject(from, RejectReason::NoRoom);
        return false;
    case RaceRoom::RejoinResult::Left:
        _sink.Reject(from, RejectReason::Left);
        return false;
    default:
        return Bad();
    }
    if (!proven)
    {
        _cookies.Challenge(_sink, from, label, _room->TokenSigner(slot), now);
        return true;
    }
    const bool moving = SeatOf(slot).End != from;
    SeatOf(slot).End = from;
    Reply(slot, _room->WriteRejoined(_out));
    SendHistory(slot, have);
    if (moving)
        Write(
            Format("slot {0} geri dondu (adim {1}, istemci kesin {2}, {3})", slot, _room->Tick(), have, BotWord(slot)));
    return true;
}

bool RaceRoomHost::Admit(std::int32_t slot, const Endpoint& from, double now, std::int64_t ticketIat,
                         const RaceProtocol::Key& rejoinToken)
{
    if (!_room->IsSeat(slot) || ticketIat <= 0)
        return Bad();
    Seat& seat = SeatOf(slot);
    const bool moving = seat.End && seat.End != from;
    if (moving && ticketIat <= seat.TicketIat)
    {
        _sink.Reject(from, RejectReason::Stale);
        return IsForeign();
    }
    if (_room->HasLeft(slot) || (Referee && Referee->Finished()))
    {
        _sink.Reject(from, _room->HasLeft(slot) ? RejectReason::Left : RejectReason::RaceOver);
        return false;
    }
    if (ticketIat > seat.TicketIat)
    {
        seat.TicketIat = ticketIat;
        _room->SetToken(slot, rejoinToken);
    }
    const bool late = _room->Started() && !_room->IsJoined(slot);
    seat.End = from;
    _room->Join(slot, now);
    Reply(slot, RaceProtocol::WriteJoined(_out, _room->Id(), slot, _room->Players()));
    if (late)
        Write(Format("slot {0} gec katildi (adim {1}): gecmis + Resume ile doner", slot, _room->Tick()));
    else if (moving)
        Write(
            Format("slot {0} yeni biletle yeni uc noktaya gecti (adim {1}, {2})", slot, _room->Tick(), BotWord(slot)));
    return true;
}

std::int32_t RaceRoomHost::Tick(double now)
{
    const std::int32_t closed = _room->Advance(now);
    if (_room->Closed() || closed == 0)
        return closed;
    if (Referee)
    {
        try
        {
            Referee->StepTo(_room->Tick());
        }
        catch (const std::exception& error)
        {
            Write(std::string("hakem hata: ") + error.what());
            Referee.reset();
        }
    }
    for (std::int32_t slot = 0; slot < _room->Players(); ++slot)
    {
        LogDrop(slot);
        if (_room->IsListening(slot, now))
            if (const std::int32_t length = _room->WriteStepFor(_out, slot); length > 0)
                Reply(slot, length);
    }
    return closed;
}

void RaceRoomHost::LogDrop(std::int32_t slot)
{
    Seat& seat = SeatOf(slot);
    const std::int32_t spans = _room->Bots().Count(slot);
    const bool open = _room->IsDropped(slot);
    if (open && (spans > seat.SpansLogged || !seat.OpenLogged))
        Write(Format("slot {0} koptu adim {1}{2}", slot, _room->DropTick(slot),
                     _room->HasLeft(slot) ? " (ayrildi)" : ""));
    seat.SpansLogged = spans;
    seat.OpenLogged = open;
}

void RaceRoomHost::Reply(std::int32_t slot, std::int32_t length)
{
    if (SeatOf(slot).End)
        _sink.Send(*SeatOf(slot).End,
                   std::span(_out).first(static_cast<std::size_t>(RaceProtocol::Seal(_out, length, _roomMac))));
}

void RaceRoomHost::SendHistory(std::int32_t slot, std::int32_t from)
{
    for (std::int32_t burst = 0; burst < RaceProtocol::HistoryBurst; ++burst)
    {
        const std::int32_t length = _room->WriteHistory(_out, from, from);
        if (length == 0)
            return;
        Reply(slot, length);
        ++_historyPackets;
    }
}
}
