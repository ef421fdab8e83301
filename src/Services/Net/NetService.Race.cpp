#include "Services/Net/NetService.h"

#include <algorithm>
#include <limits>

#include "Base/Format.h"
#include "Core/Net/RoomWire.h"
#include "Services/GameLog.h"
#include "Services/Net/NetLog.h"
#include "Services/Net/RejoinStore.h"

// The race: from its announcement to its result.
namespace Tornik::Services::Net
{
using namespace Core::Net;

Event<const RoomResult&>& NetService::ResultArrived()
{
    static Event<const RoomResult&> event;
    return event;
}

void NetService::OnRace(std::optional<RoomRace> race)
{
    if (!race)
    {
        NetLog::Write("yaris mesaji okunamadi");
        return;
    }
    if (race->Tuning != RoomWire::DataLock)
    {
        NetLog::Write(Format("yaris baska ayar surumunde ({0:X8})", race->Tuning));
        Notice("version");
        return;
    }
    // A fresh ticket comes as the start of the race that is running already.
    if (_link && _link->Rid() == race->Ticket.Rid)
    {
        _link->Renew(race->Ticket);
        return;
    }
    if (race->Ticket.Rid == _endedRid)
        return;
    _series.EndBreak(Now());
    _series.SetReady(false);
    if (!InRace() && !_visit.IsResultDue)
        ApplyRace(std::move(*race));
    else
    {
        NetLog::Write(Format("siradaki yaris geldi: bu yaris bitince ({0})", race->Ticket.Rid));
        _visit.NextRace = std::move(race);
    }
}

void NetService::ApplyRace(RoomRace race)
{
    const auto& ids = race.Start.Ids;
    const auto seat = static_cast<std::int32_t>(
        std::find(ids.begin(), ids.begin() + race.Start.PlayerCount, LocalId()) - ids.begin());
    if (seat == race.Start.PlayerCount || seat != race.Ticket.Slot)
    {
        NetLog::Write(Format("yaris: yerel oyuncu koltukta yok ({0}/{1})", seat == race.Start.PlayerCount ? -1 : seat,
                             race.Ticket.Slot));
        return;
    }
    _visit.NextRace.reset();
    if (_offerState != RejoinOffer::None) // this race, not the one that was interrupted
        ResetRejoin();
    _seat.Start = std::move(race.Start);
    _seat.Slot = seat;
    _mode = race.Mode;
    _race = {.Rid = race.Ticket.Rid,
             .Clans = std::move(race.Clans),
             .ClanHead = _room.Snapshot ? _room.Snapshot->Clan : std::nullopt};
    _seat.Lockstep = std::make_shared<LockstepSession>(_seat.Start->PlayerCount, seat, _seat.Start->Delay);
    for (std::size_t i = 0; i < std::min(race.Looks.size(), _race.Looks.size()); ++i)
        _race.Looks[i].Look = RoomWire::ReadLook(race.Looks[i], _race.Looks[i].Character);

    CloseRaceLink();
    const SeatTicket& ticket = race.Ticket;
    _link = std::make_unique<UdpRaceLink>(ticket, _seat.Lockstep, Now());
    NetLog::Write(
        Format("yaris sunucusu baglantisi hazir {0}:{1} yaris {2} koltuk {3} (katilim yaris sahnesi yuklenince)",
               ticket.Host, ticket.Port, ticket.Rid, ticket.Slot));

    MarkSeriesRaceStart(race.SeriesRace);
    for (const PeerPtr& peer : _visit.Roster)
        peer->Ready = false;
    _state = NetState::Starting;
    NetLog::Write(Format("yaris basliyor {0}: koltuk {1}/{2}, {3} koltuk, gecikme {4}, sunucu {5}:{6}", _race.Rid, seat,
                         _seat.Start->PlayerCount, _seat.Start->Match.Seats, _seat.Start->Delay, ticket.Host,
                         ticket.Port));
    RaiseRaceStarting();
}

void NetService::RaiseRaceStarting()
{
    // One listener's trouble must not keep the others from their race.
    RaceStarting.RaiseEach([](const std::exception& error)
                           { GameLog::Error(Format("Net: RaceStarting abonesi hata verdi: {0}", error.what())); });
}

void NetService::MarkRacing()
{
    if (_state == NetState::Starting)
        _state = NetState::Racing;
}

void NetService::BeginRaceLink()
{
    if (!_link || _link->Begun())
        return;
    _link->Begin(Now());
    NetLog::Write("yaris sunucusuna katiliniyor (sahne hazir)");
}

void NetService::PollNow()
{
    if (_link)
        _link->Poll(Now());
}

void NetService::SendInputs(const LockstepSession& session, std::int32_t startTick,
                            std::span<const std::uint8_t> frames)
{
    if (_link)
        _link->SendInputs(session, startTick, frames);
}

void NetService::ReportChecksum(std::int32_t tick, std::uint64_t checksum)
{
    constexpr std::size_t kept = 64;
    _race.OwnChecksums[tick] = checksum;
    if (_race.OwnChecksums.size() > kept)
        _race.OwnChecksums.erase(_race.OwnChecksums.begin());
    if (_link)
        _link->SetChecksum(tick, checksum);
}

void NetService::SetRaceCaughtUp(bool caughtUp)
{
    if (_link)
        _link->CaughtUp = caughtUp;
}

void NetService::DebugBlackout(double seconds)
{
    if (_link)
        _link->DebugBlackout(seconds);
}

const RejoinRecord::SeatLook& NetService::StartLook(std::int32_t seat) const
{
    static const RejoinRecord::SeatLook none;
    return seat >= 0 && seat < static_cast<std::int32_t>(_race.Looks.size())
               ? _race.Looks[static_cast<std::size_t>(seat)]
               : none;
}

bool NetService::LeftRace(std::int32_t slot) const
{
    if (_race.Left.contains(slot) || _race.FinishedByBots.contains(slot))
        return true;
    if (!_seat.Start || slot < 0 || slot >= _seat.Start->PlayerCount || !_room.Snapshot ||
        _room.Snapshot->Stage != RoomStage::Race)
        return false;
    const NetPeer* peer = FindPeer(_seat.Start->Ids[static_cast<std::size_t>(slot)]);
    return peer && !peer->InRace;
}

void NetService::TickRaceServer()
{
    if (!_link)
        return;
    _link->Poll(Now());
    if (_seat.Start && _link->RoomId() != 0)
        _seat.Start->RoomId = _link->RoomId();
    if (_link->TakeTokenFresh())
        SaveRejoinRecord();
    if (!_link->TakeTicketRequest())
        return;
    if (_channel && !_room.Id.empty())
        Send(RoomOp::AskForTicket);
    else
        NetLog::Write("yeni bilet gerekli ama oda baglantisi yok (oda donunce)");
}

// The start of a race can be lost with the line that it came over. Who has a seat in a race that they know nothing of
// asks for it, after the room had its time to tell.
void NetService::TickMissedStart()
{
    constexpr double tellSeconds = 3;
    const NetPeer* const local = LocalPeer();
    const bool isWaiting = _state == NetState::Lobby || _state == NetState::PostRace; // for the next of a series
    const bool isMissing = isWaiting && _channel && _channel->Ready() && !_visit.NextRace && _room.Snapshot &&
                           _room.Snapshot->Stage == RoomStage::Race && local && local->InRace &&
                           _room.Snapshot->RaceRid != _race.Rid;
    if (!isMissing)
        _knewAllRacesAt = Now();
    else if (Now() - _knewAllRacesAt > tellSeconds)
    {
        _knewAllRacesAt = std::numeric_limits<double>::infinity(); // once
        NetLog::Write("yaris bensiz basladi: bilet isteniyor");
        Send(RoomOp::AskForTicket);
    }
}

void NetService::SaveRejoinRecord()
{
    if (!_seat.Start || !_link->HasToken())
        return;
    _seat.Start->RoomId = _link->RoomId();
    RejoinRecord record;
    record.Start = *_seat.Start;
    record.Slot = _seat.Slot;
    record.Mode = _mode;
    record.SeriesRaceAtStart = _series.Race();
    record.Rid = _link->Rid();
    record.Room = _room.Id;
    record.Token = _link->Token();
    record.Series = _series.Info();
    record.Looks = _race.Looks;
    RejoinStore::Save(std::move(record));
    NetLog::Write(
        Format("geri donme kaydi yazildi: yaris {0} oda {1:X8} koltuk {2}", _link->Rid(), _link->RoomId(), _seat.Slot));
}

void NetService::CloseRaceLink()
{
    if (!_link)
        return;
    _endedRid = _link->Rid();
    _link->Leave();
    _link.reset();
}

void NetService::EndRace()
{
    if (!InRace())
        return;
    CloseRaceLink();
    _state = NetState::PostRace;
    _visit.IsResultDue = true;
    const std::string series =
        Series() ? Format(", turnuva {0}/{1}", Series()->PlayedRaces, Series()->Plan.Races()) : "";
    NetLog::Write(Format("yaris bitti: oda ayakta ({0} kisi{1})", _visit.Roster.size(), series));
}

void NetService::LeaveRace(bool finished)
{
    if (!InRace())
        return;
    Send(RoomOp::LeftRace, RoomWire::Left(finished));
    if (!finished)
        _race.Left.insert(_seat.Slot);
    CloseRaceLink();
    ClearRejoinRecord();
    _state = NetState::PostRace;
    NetLog::Write(Format("yaristan ayrildi: slot {0}{1}", _seat.Slot, finished ? " (bitirmisti)" : ""));
    RosterChanged();
}

void NetService::ClearRejoinRecord()
{
    RejoinStore::Clear();
}

void NetService::OnResult(const std::optional<RoomResult>& result)
{
    if (!result)
    {
        NetLog::Write("yaris sonucu okunamadi");
        return;
    }
    NetLog::Write(Format("yaris sonucu {0}{1}", result->Rid, result->Void ? " (hakemsiz: tablo degismez)" : ""));
    _lastResult = result;
    if (result->Series)
        ApplySeries(*result->Series);
    TryRematch();
    ResultArrived()(*result);
}

void NetService::OnRoomError(const std::string& code)
{
    if (code.empty())
        return;
    NetLog::Write("oda bildirimi: " + code);
    if (code == "denied")
    {
        if (_link)
            _link->StopRenewal();
        return;
    }
    if (code == "race_lost")
    {
        if (_link)
            _link->End(RaceProtocol::RejectReason::RaceOver);
        else if (_room.Snapshot)
            _endedRid = _room.Snapshot->RaceRid;
        ClearRejoinRecord();
    }
    Notice(code);
}

LinkPhase NetService::RacePhase() const
{
    return _link ? _link->Phase() : LinkPhase::Live;
}

RaceProtocol::RejectReason NetService::RaceGoneReason() const
{
    return _link ? _link->GoneReason() : RaceProtocol::RejectReason::Unknown;
}

std::string NetService::LiveRaceSummary() const
{
    const std::string state = Format("{0} tick {1}", NameOf(_state), _seat.Lockstep ? _seat.Lockstep->Tick() : -1);
    if (!_link)
        return state + " baglanti yok";
    return Format("{0} katildi {1}{2} {3}", state, _link->Joined(), _link->Failed() ? " KOPTU " + _link->Error() : "",
                  _link->Summary());
}
}
