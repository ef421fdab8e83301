#include "Services/Net/NetService.h"

#include <algorithm>
#include <limits>

#include "Base/Format.h"
#include "Core/Net/LobbyRules.h"
#include "Core/Net/RoomWire.h"
#include "Engine/Clock.h"
#include "Engine/Device/Device.h"
#include "Engine/Scene/Object.h"
#include "Services/AppLifecycle.h"
#include "Services/GameLog.h"
#include "Services/Net/NetLog.h"
#include "Services/ServiceLocator.h"

// Connection, rooms and their state. The lobby, the race and the series have files of their own.
namespace Tornik::Services::Net
{
using namespace Core::Net;
using namespace Core::Modes;

std::optional<std::string> NetService::PendingNotice;

namespace
{
constexpr double JoinDeadlineSeconds = 15;

std::string_view NameOf(LobbyMode mode)
{
    return mode == LobbyMode::Private ? "Private" : mode == LobbyMode::Public ? "Public" : "Cup";
}
}

std::string_view NameOf(NetState state)
{
    static constexpr std::string_view names[] = {"Offline",  "Connecting", "Connected", "Lobby",
                                                 "Starting", "Racing",     "Error",     "PostRace"};
    return names[static_cast<std::size_t>(state)];
}

void NetService::Created()
{
    Owner().KeepAcrossScenes();
    ServiceLocator::Register(*this);
    _pauses = AppLifecycle::PauseChanged().Subscribe([this](bool paused) { OnPause(paused); });
}

void NetService::Destroyed()
{
    _pauses.End();
    _channelEvents = {};
    _link.reset(); // without a farewell: who closes the game in a race may come back to it
    _distances.Forget();
}

double NetService::Now() const
{
    return ClockOverride ? ClockOverride() : Clock::RealNow();
}

void NetService::Frame()
{
    TickCreate();
    TickJoinDeadline();
    TickRaceServer();
    TickMissedStart();
    TickReady();
    TickAwaitedLeader();
    TickRejoin();
    TickSearch();
    TickDistances();
    KeepAwakeWhileOnline();
}

void NetService::KeepAwakeWhileOnline()
{
    const bool awake = _state == NetState::Lobby || Online();
    if (std::exchange(_awake, awake) != awake)
        Device::KeepAwake(awake);
}

void NetService::OnPause(bool paused)
{
    _offerSince = paused ? std::numeric_limits<double>::infinity() : Now(); // nobody waits while the player is away
    if (_state != NetState::Offline)
        NetLog::Write(Format(paused ? "UYGULAMA ARKA PLANA GITTI (durum {0})" : "uygulama one dondu (durum {0})",
                             NameOf(_state)));
}

void NetService::SetLocalProfile(std::string name, std::int32_t element, std::int32_t rating, std::string account)
{
    _localName = std::move(name);
    _localElement = element;
    _localRating = rating;
    _localAccount = std::move(account);
}

void NetService::SetLocalSkill(double mu, double sigma)
{
    _localSkill = SkillRating::Sanitize({mu, sigma});
}

bool NetService::Matchmade() const
{
    return LobbyRules::Matchmade(_mode);
}

NetPeer* NetService::FindPeer(const std::string& id) const
{
    const auto peer = std::ranges::find_if(_visit.Roster, [&](const PeerPtr& p) { return p->Id == id; });
    return peer == _visit.Roster.end() ? nullptr : peer->get();
}

void NetService::Send(RoomOp operation, const std::string& json) const
{
    if (_channel)
        _channel->Send(operation, json);
}

void NetService::Connect()
{
    if (!_channel)
    {
        if (auto channel = ServiceLocator::TryGetShared<IRoomChannel>())
            ConnectWith(std::move(channel));
        return;
    }
    if (_state == NetState::Offline || _state == NetState::Error)
    {
        _state = _channel->Ready() ? NetState::Connected : NetState::Connecting;
        _error.clear();
    }
}

void NetService::ConnectWith(std::shared_ptr<IRoomChannel> channel)
{
    Disconnect();
    _channel = std::move(channel);
    _channelEvents = {
        _channel->Message.Subscribe([this](RoomOp operation, const std::string& json)
                                    { OnRoomMessage(operation, json); }),
        _channel->Left.Subscribe([this](const std::string& reason) { OnRoomLeft(reason); }),
        _channel->ReadyChanged.Subscribe([this] { OnChannelReady(); }),
    };
    if (!Online())
        _state = _channel->Ready() ? NetState::Connected : NetState::Connecting;
    _error.clear();
}

void NetService::Disconnect()
{
    if (!_channel)
        return;
    Leave();
    _channelEvents = {};
    _channel.reset();
    _state = NetState::Offline;
}

void NetService::WhenConnected(std::function<void()> action)
{
    if (!_channel || _state == NetState::Offline || _state == NetState::Error)
        Connect();
    if (!_channel)
    {
        Fail("cevrimdisi");
        return;
    }
    if (_channel->Ready())
    {
        action();
        return;
    }
    _visit.OnceConnected = std::move(action);
    if (_state == NetState::Offline || _state == NetState::Connected)
        _state = NetState::Connecting;
}

void NetService::OnChannelReady()
{
    if (_channel->Ready())
    {
        if (const auto pending = std::exchange(_visit.OnceConnected, nullptr))
        {
            pending();
            return;
        }
        if (_state == NetState::Connecting && _room.Id.empty() && _room.Joining.empty() && !_visit.WantsRoom)
            _state = NetState::Connected;
    }
    else
        _sentLookElement = _joinedLookElement;
    RosterChanged();
}

void NetService::Fail(const std::string& message)
{
    _error = message;
    _state = NetState::Error;
    if (_room.Id.empty()) // whoever was there is somewhere else
        _visit.Roster.clear();
    GameLog::Warn("Net: " + message);
    NetLog::Write("HATA: " + message);
    RosterChanged();
}

void NetService::CreateRoom()
{
    AskForRoom(false);
}
void NetService::CreateClanRoom()
{
    AskForRoom(true);
}

void NetService::AskForRoom(bool clan)
{
    _mode = LobbyMode::Private;
    _createClan = clan;
    LeaveRoomMatch();
    WhenConnected(
        [this]
        {
            _visit.WantsRoom = true;
            _state = NetState::Connecting;
        });
}

void NetService::TickCreate()
{
    if (!_visit.WantsRoom || _creating || !_channel || !_channel->Ready())
        return;
    _visit.WantsRoom = false;
    _creating = true;
    _visit.HasNewSettings = false;
    _channel->Create(
        RoomWire::RoomCreate(_hostWorld, _hostLevel, Match, _visit.Plan, _createClan),
        [self = Ref<NetService>(this), generation = _generation](const std::string& room, const std::string& error)
        {
            if (!self)
                return;
            self->_creating = false;
            if (generation != self->_generation)
                return;
            if (!room.empty())
                self->JoinRoomMatch(room);
            else
                self->Fail(error.empty() ? "oda kurulamadi" : error);
        });
}

void NetService::JoinRoom(const std::string& room, const std::string& invite)
{
    _mode = LobbyMode::Private;
    WhenConnected([this, room, invite] { JoinRoomMatch(room, invite); });
}

void NetService::JoinRoomMatch(const std::string& room, const std::string& invite)
{
    if (!_room.Id.empty() && _room.Id != room)
        LeaveRoomMatch();
    _room.Joining = room;
    _room.JoinSince = Now();
    if (!InRace())
        _state = NetState::Connecting;
    const auto meta =
        RoomWire::JoinMeta(_localElement, _localRating, _localSkill.Mu, _localSkill.Sigma, MyLookText(), invite);
    _joinedLookElement = _sentLookElement;
    _channel->Join(room, meta,
                   [self = Ref<NetService>(this), generation = _generation, room, invite,
                    element = _localElement](const std::string& error)
                   {
                       if (!self || generation != self->_generation || self->_room.Joining != room)
                           return;
                       if (error != "network" || self->_channel->Ready())
                       {
                           self->OnJoined(room, error);
                           if (error.empty() && self->_localElement != element) // picked meanwhile
                               self->SendPick(self->_localElement);
                           return;
                       }
                       self->_room.Joining.clear(); // the line was lost on the way in
                       self->WhenConnected([net = self.Get(), room, invite] { net->JoinRoomMatch(room, invite); });
                   });
}

void NetService::OnJoined(const std::string& room, const std::string& error)
{
    _room.Joining.clear();
    if (!error.empty())
    {
        OnJoinFailed(error);
        return;
    }
    _room.Id = room;
    _visit.IsMoving = false;
    NetLog::Write(Format("odaya katildi {0} ({1})", NetLog::Room(room), NameOf(_mode)));
}

void NetService::OnJoinFailed(const std::string& error)
{
    NetLog::Write("odaya katilinamadi: " + error);
    if (!InRace() && !RetryAfterMove(error))
        Fail(error);
}

void NetService::TickJoinDeadline()
{
    if (_room.Joining.empty() || Now() - _room.JoinSince < JoinDeadlineSeconds)
        return;
    NetLog::Write("odaya katilim yanit vermedi: " + NetLog::Room(_room.Joining));
    LeaveRoomMatch();
    OnJoinFailed("network");
}

void NetService::LeaveRoomMatch()
{
    ++_generation;
    if (_channel && !_room.Id.empty())
        Send(RoomOp::LeaveRoom);
    if (_channel && (!_room.Id.empty() || !_room.Joining.empty()))
        _channel->LeaveRoom();
    _room = {};
}

void NetService::Leave()
{
    if (Series())
        ClearSeries();
    if (Matchmade() && _state == NetState::Lobby)
        EndSearch("cancel");
    LeaveRoomMatch();
    CloseRaceLink();
    _distances.Forget();
    ResetRejoin();
    _series.ForgetBreak();
    _visit = {};
    _seat = {};
    _state = !_channel ? NetState::Offline : _channel->Ready() ? NetState::Connected : NetState::Connecting;
    RosterChanged();
}

void NetService::OnRoomMessage(RoomOp operation, const std::string& json)
{
    switch (operation)
    {
    case RoomOp::State:
        OnState(RoomWire::ParseState(json));
        break;
    case RoomOp::Race:
        OnRace(RoomWire::ParseRace(json));
        break;
    case RoomOp::Result:
        OnResult(RoomWire::ParseResult(json));
        break;
    case RoomOp::Error:
        OnRoomError(RoomWire::ParseError(json));
        break;
    case RoomOp::Follow:
        OnFollow(RoomWire::ParseFollow(json), RoomWire::ParseFollowMerge(json));
        break;
    default:
        break;
    }
}

void NetService::OnState(std::optional<RoomSnapshot> state)
{
    if (!state)
    {
        NetLog::Write("oda durumu okunamadi");
        return;
    }
    if (_room.Id.empty() && _room.Joining.empty())
        return;
    const bool first = !_room.Snapshot;
    _room.Snapshot = state;
    _room.SnapshotAt = Now();
    const RoomSnapshot& room = *state; // stays, whatever the listeners of the events below do
    _mode = room.Mode;
    ApplyMembers(room);
    KeepReady();
    if (!_visit.Leader.empty() && !AwaitedLeader())
        return SearchAlone();
    if (!(IsHost() && _visit.HasNewSettings))
    {
        _hostWorld = room.World;
        _hostLevel = room.Level;
        Match = Matchmade() ? MatchConfig::League() : room.Match;
        if (!SeriesActive())
            _visit.Plan = room.Plan;
    }
    ApplyVote(room);
    // A room that gathers again is done with its last series, and its host may change everything.
    if (room.Stage == RoomStage::Lobby && !Online() && Series() && Series()->Done())
        ClearSeries();
    if (room.Series)
        ApplySeries(*room.Series);
    if (!_room.Snapshot) // a listener left the room
        return;
    if (_state == NetState::Connecting || _state == NetState::Connected || _state == NetState::Error)
    {
        _state = NetState::Lobby;
        _error.clear();
        NetLog::Write(Format("oda: {0} {1} kisi{2}", NameOf(_mode), _visit.Roster.size(), IsHost() ? " (kurucu)" : ""));
    }
    if (first)
        _distances.Measure();
    PushSettings();
    RosterChanged();
    ResendLookIfReassigned();
    if (!_room.Snapshot)
        return;
    _series.Follow(room, Now());
    SayAgain(room);
    TickStatePhase(room);
}

void NetService::ApplyMembers(const RoomSnapshot& state)
{
    std::vector<PeerPtr> roster;
    for (const RoomMember& member : state.Members)
    {
        auto known = std::ranges::find_if(_visit.Roster, [&](const PeerPtr& p) { return p->Id == member.Uid; });
        PeerPtr peer = known == _visit.Roster.end() ? std::make_shared<NetPeer>() : *known;
        peer->Id = member.Uid;
        peer->Account = member.Uid;
        peer->Protocol = RaceProtocol::ProtocolVersion;
        peer->Name = member.Name;
        peer->Element = member.Element;
        peer->Rating = member.Rating;
        peer->Ready = member.Ready;
        peer->Party = member.Party;
        peer->Away = member.Away;
        peer->Clan = member.Clan;
        peer->AtResults = member.AtResults;
        peer->InRace = member.InRace;
        if (member.Look != peer->LookText)
        {
            peer->LookText = member.Look;
            peer->Look = RoomWire::ReadLook(member.Look, peer->LookElement);
            ++peer->LookVersion;
        }
        roster.push_back(std::move(peer));
    }
    _visit.Roster = std::move(roster);
}

void NetService::ApplyVote(const RoomSnapshot& state)
{
    const bool changed = _visit.Vote != state.Vote;
    _visit.Vote = state.Vote;
    const std::int32_t seat = state.IndexOf(LocalId());
    _visit.LocalVote = _visit.Vote && seat >= 0 && seat < static_cast<std::int32_t>(VoteInfo::Seats)
                           ? _visit.Vote->Votes[static_cast<std::size_t>(seat)]
                           : -1;
    if (changed)
        VoteChanged();
}

void NetService::TickStatePhase(const RoomSnapshot& state)
{
    if (state.Stage == _visit.LastStage)
        return;
    const auto before = std::exchange(_visit.LastStage, state.Stage);
    if (state.Stage == RoomStage::Results || state.Stage == RoomStage::Break ||
        (before == RoomStage::Race && state.Stage == RoomStage::Lobby))
        _distances.Measure();
    if (state.Stage == RoomStage::Results)
        TryRematch();
}

void NetService::OnRoomLeft(const std::string& reason)
{
    if (reason == "moved" && !_room.Joining.empty())
        return;
    NetLog::Write(Format("odadan cikildi: {0} (durum {1})", reason, NameOf(_state)));
    const bool isAwaiting = !_visit.Leader.empty() && reason != "replaced";
    _room = {};
    _visit.NextRace.reset();
    _visit.NextRoom.clear();
    if (!InRace() && !_visit.IsResultDue) // they are still to be shown as those of its race
        Leave();
    if (isAwaiting)
        return SearchAlone();
    if (InRace() && reason == "replaced")
    {
        PendingNotice = "Hesabın başka bir cihazda açıldı";
        if (_link)
            _link->End(RaceProtocol::RejectReason::RaceOver);
    }
    Notice(reason);
}
}
