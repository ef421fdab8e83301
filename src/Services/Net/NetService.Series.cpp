#include "Services/Net/NetService.h"

#include <algorithm>

#include "Base/Format.h"
#include "Core/Net/LobbyRules.h"
#include "Core/Net/RoomWire.h"
#include "Services/GameLog.h"
#include "Services/Net/NetLog.h"
#include "Services/Net/RejoinStore.h"
#include "Services/Progress/LateRace.h"

// Series of races, the rematch, the way back into an interrupted race, and how far the relays are.
namespace Tornik::Services::Net
{
using namespace Core::Net;
using namespace Core::Modes;

namespace
{
constexpr double OfferTimeoutSeconds = 20;

bool IsSame(const SeriesInfo& a, const SeriesInfo& b)
{
    return a.PlayedRaces == b.PlayedRaces && a.Plan == b.Plan && a.Rows == b.Rows;
}
}

void NetService::ApplySeries(const SeriesInfo& info)
{
    if (info.Done() && !Series()) // the last one, of which the room may tell until the next
        return;
    const auto known = _series.Info();
    if (!_series.Apply(info))
        return;
    if (!known || !IsSame(*known, *_series.Info())) // a break tells it every second: a table drawn anew loses taps
        SeriesChanged();
}

void NetService::ReportRace(std::span<const RaceOutcome> outcomes)
{
    if (outcomes.empty() || !Series())
        return;
    if (!_series.Record(outcomes))
        NetLog::Write(
            Format("turnuva: yaris {0} tabloda zaten var (oda tablosu), yeniden islenmedi", _series.Race() + 1));
    SeriesChanged();
}

void NetService::HostStartSeries(const TournamentPlan& plan, const std::optional<MatchConfig>& match)
{
    if (!IsHost() || !_channel)
        return;
    if (match)
        Match = *match;
    SetRoomPlan(plan);
    Send(RoomOp::Start);
}

void NetService::SeriesReadyLocal()
{
    if (!Series() || !_channel)
        return;
    _series.SetReady(true);
    if (IntermissionActive())
        Send(RoomOp::ReadyForNextRace);
}

// What the room waits for and hasn't heard: the line was down.
void NetService::SayAgain(const RoomSnapshot& state) const
{
    const NetPeer* const local = LocalPeer();
    if (!local)
        return;
    if (state.Stage == RoomStage::Break && _series.IsReady() && !local->Ready)
        Send(RoomOp::ReadyForNextRace);
    if (local->AtResults && _state == NetState::Lobby)
        Send(RoomOp::BackFromResults);
    if (local->InRace && _state == NetState::Lobby && state.RaceRid == _endedRid && state.RaceRid == _race.Rid)
        Send(RoomOp::LeftRace, RoomWire::Left(!_race.Left.contains(_seat.Slot)));
}

void NetService::ClearSeries()
{
    _series.Clear();
    SeriesChanged();
}

bool NetService::SeriesIsReady(const std::string& id) const
{
    const NetPeer* peer = FindPeer(id);
    return IntermissionActive() && peer && peer->Ready;
}

std::int32_t NetService::SeriesReadyCount() const
{
    return IntermissionActive() ? static_cast<std::int32_t>(
                                      std::ranges::count_if(_visit.Roster, [](const PeerPtr& p) { return p->Ready; }))
                                : 0;
}

bool NetService::SeriesEveryoneReady() const
{
    return !_visit.Roster.empty() && SeriesReadyCount() == static_cast<std::int32_t>(_visit.Roster.size());
}

bool NetService::AwaitLeader()
{
    const std::string leader = PartyId();
    if (!Matchmade() || leader == LocalId() || !FindPeer(leader) || !ReturnToRoom())
        return false;
    _visit.Leader = leader;
    RosterChanged();
    return true;
}

// Whose program has ended keeps the seat for as long as the room lets them.
void NetService::TickAwaitedLeader()
{
    constexpr double patience = 20; // seconds
    const NetPeer* const leader = AwaitedLeader();
    if (!leader || !leader->Away || !IsReachable())
        _visit.LeaderSeenAt = Now();
    else if (Now() - _visit.LeaderSeenAt > patience)
        SearchAlone();
}

void NetService::TryRematch()
{
    if (_visit.RematchFrom.empty() || _visit.RematchFrom != _room.Id || !_room.Snapshot ||
        _room.Snapshot->Stage != RoomStage::Results)
        return;
    Queue(std::exchange(_visit.RematchFrom, {}));
}

bool NetService::ReturnToRoom()
{
    if (RoomGone())
    {
        NetLog::Write("odaya donulemedi: oda yok");
        Leave();
        return false;
    }
    if (_state == NetState::PostRace && !_room.Id.empty())
    {
        Send(RoomOp::BackFromResults);
        _state = NetState::Lobby;
        NetLog::Write(Format("odaya donuldu ({0} kisi)", _visit.Roster.size()));
        RosterChanged();
    }
    return (_state == NetState::Lobby && !_room.Id.empty()) || !_room.Joining.empty();
}

void NetService::ApplyPending()
{
    if (InRace())
        return;
    _visit.IsResultDue = false;
    if (const std::string room = std::exchange(_visit.NextRoom, {}); !room.empty())
        Follow(room);
    else if (auto race = std::exchange(_visit.NextRace, std::nullopt))
        ApplyRace(std::move(*race));
}

bool NetService::ProbeRejoin()
{
    if (_offerState != RejoinOffer::None)
        return true;
    if (Online())
        return false;
    _offer = RejoinStore::Load();
    if (_offer && !_offer->IsFresh(RejoinStore::NowUnix()))
        ForgetOffer();
    if (!_offer)
        return false;
    try
    {
        _seat.Start = _offer->Start;
        _seat.Slot = _offer->Slot;
        _mode = _offer->Mode;
        _seat.Lockstep = std::make_shared<LockstepSession>(_seat.Start->PlayerCount, _seat.Slot, _seat.Start->Delay);
        CloseRaceLink();
        _link = std::make_unique<UdpRaceLink>(*_offer, _seat.Lockstep, Now());
        _link->Begin(Now());
    }
    catch (const std::exception& error)
    {
        GameLog::Warn(std::string("geri donme kaydi kullanilamadi: ") + error.what());
        DropOffer(false);
        return false;
    }
    NetLog::Write(Format("yeniden acilis: yarisa donus soruluyor, yaris {0} koltuk {1}", _offer->Rid, _offer->Slot));
    _offerState = RejoinOffer::Checking;
    _offerSince = Now();
    return true;
}

void NetService::TickRejoin()
{
    if (_offerState == RejoinOffer::None || !_link)
        return;
    if (_link->Phase() == LinkPhase::Gone)
    {
        NetLog::Write(Format("yarisa donus yok: {0}", NameOf(_link->GoneReason())));
        PendingNotice = _link->GoneReason() == RaceProtocol::RejectReason::Left ? "Oda kapandı" : "Yarış bitti";
        DropOffer(false);
    }
    else if (_offerState == RejoinOffer::Checking && _link->Phase() != LinkPhase::Interrupted)
    {
        _offerState = RejoinOffer::Ready;
        RosterChanged();
    }
    else if (_offerState == RejoinOffer::Checking && Now() - _offerSince > OfferTimeoutSeconds)
    {
        NetLog::Write("yarisa donus: sunucu yanit vermedi");
        PendingNotice = "Sunucuya ulaşılamadı";
        DropOffer(false);
    }
}

void NetService::AcceptRejoin()
{
    if (_offerState == RejoinOffer::None || !_offer)
        return;
    const RejoinRecord record = *std::exchange(_offer, std::nullopt);
    _offerState = RejoinOffer::None;
    _series.Clear();
    if (record.Series)
        ApplySeries(*record.Series);
    MarkSeriesRaceStart(record.SeriesRaceAtStart);
    _race = {.Rid = record.Rid, .Looks = record.Looks};
    _state = NetState::Starting;
    if (!record.Room.empty())
        WhenConnected([this, room = record.Room] { JoinRoomMatch(room); });
    _state = NetState::Starting; // also when the room can't be reached: the relay is enough
    const std::string series = Series() ? Format(" turnuva {0}/{1}", _series.Race() + 1, Series()->Plan.Races()) : "";
    NetLog::Write(Format("yarisa donuluyor: yaris {0} koltuk {1}{2}", record.Rid, record.Slot, series));
    RaiseRaceStarting();
}

void NetService::DeclineRejoin()
{
    NetLog::Write("yarisa donus reddedildi");
    DropOffer(true);
}

void NetService::DropOffer(bool sendLeave)
{
    if (sendLeave)
        CloseRaceLink();
    _link.reset();
    _seat = {};
    ForgetOffer();
    RosterChanged();
}

void NetService::ResetRejoin()
{
    if (_offerState != RejoinOffer::None)
        NetLog::Write("yarisa donus teklifi kapandi (odadan cikildi)");
    ForgetOffer();
}

// Who doesn't go back may have crossed the line all the same: the backend tells.
void NetService::ForgetOffer()
{
    if (_offer && LobbyRules::Matchmade(_offer->Mode))
        Progress::LateRace::Remember(_offer->Rid);
    _offer.reset();
    _offerState = RejoinOffer::None;
    ClearRejoinRecord();
}

void NetService::TickDistances()
{
    const bool hasTime = !_room.Id.empty() && (_state == NetState::Lobby || _state == NetState::PostRace);
    const auto report = _distances.Tick(hasTime ? _channel.get() : nullptr, Now());
    if (report && !_room.Id.empty())
        Send(RoomOp::RelayDistances, *report);
}

std::int32_t NetService::RaceServerRttMs() const
{
    return _seat.Start ? _distances.MsTo(_seat.Start->ServerHost, _seat.Start->ServerPort) : -1;
}

std::int32_t NetService::FloorRttMs() const
{
    return _link && _link->Rtt().Samples() >= NetTiming::MinFloorSamples ? 2 * _link->Rtt().P90() : -1;
}
}
