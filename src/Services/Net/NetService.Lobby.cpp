#include "Services/Net/NetService.h"

#include <algorithm>

#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Core/Meta/Shop/Looks.h"
#include "Core/Net/LobbyRules.h"
#include "Core/Net/RoomWire.h"
#include "Core/Race/ElementAssignment.h"
#include "Engine/Clock.h"
#include "Services/Analytics.h"
#include "Services/Net/NetLog.h"
#include "Services/SaveService.h"

// Search, party and lobby.
namespace Tornik::Services::Net
{
using namespace Core::Net;
using namespace Core::Modes;

namespace
{
bool IsElement(std::int32_t element)
{
    return element >= 0 && element < Core::ElementAssignment::Count;
}

std::optional<TournamentPlan> PlanOfSeries(std::optional<TournamentPlan> plan)
{
    if (plan && plan->Races() < 2)
        return {};
    return plan;
}
}

void NetService::QuickMatch()
{
    Search(LobbyMode::Public);
}
void NetService::CupMatch()
{
    Search(LobbyMode::Cup);
}

void NetService::SearchAlone()
{
    NetLog::Write("parti lideri gitti: tek basina araniyor");
    SetParty({});
    QuickMatch();
}

void NetService::Search(LobbyMode mode)
{
    _mode = mode;
    _visit.Leader.clear();
    MarkSearchStarted();
    LeaveRoomMatch();
    WhenConnected([this] { Queue({}); });
}

void NetService::Queue(const std::string& from)
{
    constexpr std::int32_t tries = 3; // a lost answer is no refusal, and a party may be on its way already
    AskForMatch(from, std::exchange(_state, NetState::Connecting), tries);
}

void NetService::AskForMatch(const std::string& from, NetState before, std::int32_t tries)
{
    const bool cup = _mode == LobbyMode::Cup;
    const std::int32_t waited = RoundHalfEvenToInt(static_cast<double>(SearchSeconds()));
    _channel->Queue(RoomWire::QueueJoin(_localSkill.Mu, _localSkill.Sigma, waited, from, cup),
                    [self = Ref<NetService>(this), generation = _generation, from, before, tries, cup,
                     since = _visit.SearchSince](const std::string& room, const std::string& error)
                    {
                        if (!self || generation != self->_generation)
                            return;
                        self->_visit.SearchSince = since; // whatever the room that the player comes from has said
                        if (error == "network" && tries > 1 && self->_channel->Ready())
                            return self->AskForMatch(from, before, tries - 1);
                        if (room.empty())
                        {
                            self->OnQueueRefused(error, from, before);
                            return;
                        }
                        self->_mode = cup ? LobbyMode::Cup : LobbyMode::Public;
                        self->JoinRoomMatch(room);
                    });
}

void NetService::OnQueueRefused(const std::string& error, const std::string& from, NetState before)
{
    if (error == "race not over" && !from.empty())
    {
        _visit.RematchFrom = from;
        _state = before;
        NetLog::Write("rovans: yaris herkes icin bitince parti aranacak");
    }
    else if (error == "not a party leader" && !from.empty())
    {
        NetLog::Write("parti dagilmis: tek basina araniyor");
        Queue({});
    }
    else
    {
        const std::string reason = error.empty() ? "network" : error;
        Notice(reason);
        if (from.empty() || from != _room.Id || !_room.Snapshot)
            return Fail(reason);
        _mode = _room.Snapshot->Mode; // the party stays where it is
        _state = before;
        _visit.SearchSince = -1;
        RosterChanged();
    }
}

float NetService::SearchSeconds() const
{
    return _visit.SearchSince < 0 ? 0 : static_cast<float>(Clock::RealNow() - _visit.SearchSince);
}

void NetService::TickSearch()
{
    if (!Matchmade())
        _visit.SearchSince = -1;
    else if (_state == NetState::Racing)
        EndSearch("found");
}

void NetService::MarkSearchStarted()
{
    if (_visit.SearchSince < 0)
        _visit.SearchSince = Clock::RealNow();
}

void NetService::EndSearch(std::string_view how)
{
    if (_visit.SearchSince < 0)
        return;
    Analytics::Log("league_search", {{"end", how}, {"s", RoundHalfEvenToInt(static_cast<double>(SearchSeconds()))}});
    _visit.SearchSince = -1;
}

std::string NetService::PartyId() const
{
    const NetPeer* local = LocalPeer();
    return local && !local->Party.empty() ? local->Party : _partyOverride;
}

std::vector<std::string> NetService::PartyMates() const
{
    std::vector<std::string> mates;
    const std::string party = RoomGone() ? std::string() : PartyId();
    for (const PeerPtr& peer : _visit.Roster)
        if (!party.empty() && peer->Party == party && peer->Id != LocalId())
            mates.push_back(peer->Id);
    return mates;
}

std::int32_t NetService::HostPartyLeague()
{
    if (!_channel || _room.Id.empty())
        return 0;
    const bool again = _mode == LobbyMode::Public;
    const auto members = static_cast<std::int32_t>(_visit.Roster.size());
    const std::int32_t friends = again ? PartyMatesInRoom() : IsHost() ? members - 1 : 0;
    if (!again && friends < 1)
        return 0;
    if (_state == NetState::Connecting) // it is asked for already
        return friends;
    _mode = LobbyMode::Public;
    MarkSearchStarted();
    NetLog::Write(Format("parti Lig Yarisi'na giriyor: {0} arkadas{1}", friends, again ? " (rovans)" : ""));
    Queue(_room.Id);
    return friends;
}

void NetService::OnFollow(const std::string& room, bool merge)
{
    if (room.empty() || room == _room.Id)
        return;
    if (merge)
        OnMerge(room);
    else if (!InRace() && !_visit.IsResultDue)
        Follow(room);
    else
    {
        _visit.NextRoom = room;
        NetLog::Write("parti lideri lig odasina gecti: yaris bitince takip");
    }
}

void NetService::Follow(const std::string& room)
{
    const std::string leader =
        _room.Snapshot && _room.Snapshot->Mode == LobbyMode::Private ? _room.Snapshot->Owner : PartyId();
    NetLog::Write("parti lideri lig odasina gecti: takip ediliyor " + NetLog::Room(room));
    PartyCalled(leader);
    CloseRaceLink();
    _seat = {};
    _visit.NextRace.reset();
    _visit.Leader.clear();
    _mode = LobbyMode::Public;
    MarkSearchStarted();
    JoinRoomMatch(room);
}

void NetService::OnMerge(const std::string& room)
{
    if (!Matchmade() || _state != NetState::Lobby)
        return;
    NetLog::Write("lig odalari birlesti: " + NetLog::Room(room));
    _visit.IsMoving = true;
    JoinRoomMatch(room);
}

bool NetService::RetryAfterMove(const std::string& error)
{
    if (!_visit.IsMoving || !Matchmade())
        return false;
    _visit.IsMoving = false;
    if (error == "version" || error == "maintenance" || error == "replaced")
        return false;
    NetLog::Write(Format("tasinan odaya girilemedi ({0}): yeniden araniyor", error));
    Search(_mode);
    return true;
}

bool NetService::IsElementTaken(std::int32_t element) const
{
    const auto bots = LobbyBots();
    return std::ranges::any_of(_visit.Roster, [&](const PeerPtr& peer)
                               { return peer->Element == element && peer->Id != LocalId(); }) ||
           std::ranges::any_of(bots, [&](const RoomBot& bot) { return bot.Element == element; });
}

bool NetService::RequestElement(std::int32_t element)
{
    if (!IsElement(element))
        return false;
    _localElement = element; // also of who is still on the way in
    if (!InLobbyRoom() || IsElementTaken(element))
        return false;
    SendPick(element);
    return true;
}

std::string NetService::LookTextOf(std::int32_t element)
{
    _sentLookElement = element;
    return RoomWire::LookText(Core::Meta::Looks::Of(SaveService::State(), element), element);
}

void NetService::SendPick(std::int32_t element)
{
    const std::int32_t known = IsElement(element) ? element : 0;
    Send(RoomOp::Pick, RoomWire::Pick(known, LookTextOf(known)));
}

std::int32_t NetService::LookElement() const
{
    const NetPeer* local = LocalPeer();
    const std::int32_t element = local && local->Element >= 0 ? local->Element : _localElement;
    return IsElement(element) ? element : 0;
}

std::string NetService::MyLookText()
{
    return LookTextOf(LookElement());
}

// The room may give the player another character than they asked for. One with a look that wasn't the last to be sent
// is left alone: that was said before the room heard of the player's latest pick.
void NetService::ResendLookIfReassigned()
{
    const NetPeer* local = LocalPeer();
    if (InLobbyRoom() && local && local->Element >= 0 && local->LookElement == _sentLookElement &&
        local->Element != _sentLookElement)
        SendPick(local->Element);
}

void NetService::SetTrack(std::int32_t world, std::int32_t level)
{
    _hostWorld = world;
    _hostLevel = LobbyRules::RoomLevel(world, level);
    _visit.HasNewSettings = true;
    PushSettings();
}

void NetService::PushSettings()
{
    if (!_visit.HasNewSettings || !IsHost() || !InLobbyRoom() || Series())
        return;
    _visit.HasNewSettings = false;
    Send(RoomOp::Settings, RoomWire::Settings(_hostWorld, _hostLevel, Match, _visit.Plan));
}

void NetService::CastVote(std::int32_t candidate)
{
    if (!_visit.Vote || candidate < 0 || candidate >= _visit.Vote->Count || !_channel)
        return;
    _visit.LocalVote = candidate;
    Send(RoomOp::Vote, RoomWire::Vote(candidate));
    VoteChanged();
}

// Shown at once: who sees nothing presses again, and takes it back.
void NetService::RequestReady(bool ready)
{
    if (!InLobbyRoom() || _mode != LobbyMode::Private)
        return;
    _room.Ready = Room::Word{.IsReady = ready, .SaidAt = Now()};
    Send(RoomOp::Ready, RoomWire::Ready(ready));
    KeepReady();
    RosterChanged();
}

// What the room tells may be older than what the player has said.
void NetService::KeepReady()
{
    NetPeer* const local = LocalPeer();
    if (!_room.Ready || !_room.Snapshot || !local)
        return;
    if (_room.Snapshot->Stage != RoomStage::Lobby)
        _room.Ready.reset();
    else
        local->Ready = _room.Ready->IsReady;
}

// The line may have swallowed the word. A room that knows it and says otherwise is right.
void NetService::TickReady()
{
    constexpr double patience = 1.5; // seconds
    constexpr std::int32_t most = 3;
    auto& word = _room.Ready;
    const std::int32_t seat = word && _room.Snapshot ? _room.Snapshot->IndexOf(LocalId()) : -1;
    if (seat < 0 || !InLobbyRoom())
        return;
    const bool told = _room.Snapshot->Members[static_cast<std::size_t>(seat)].Ready;
    const bool isHeard = told == word->IsReady;
    if (isHeard && _room.SnapshotAt > word->SaidAt)
        word.reset();
    else if (Now() - word->SaidAt < patience)
        return;
    else if (!isHeard && word->Times < most)
    {
        Send(RoomOp::Ready, RoomWire::Ready(word->IsReady));
        word->SaidAt = Now();
        ++word->Times;
    }
    else
    {
        word.reset();
        LocalPeer()->Ready = told;
        RosterChanged();
    }
}

void NetService::HostStart(std::int32_t world, std::int32_t level)
{
    if (!IsHost() || !_channel)
        return;
    if (world != _hostWorld || LobbyRules::RoomLevel(world, level) != _hostLevel)
        SetTrack(world, level);
    Send(RoomOp::Start);
}

void NetService::SetRoomPlan(std::optional<TournamentPlan> plan)
{
    if (SeriesActive())
        return;
    _visit.Plan = PlanOfSeries(std::move(plan));
    _visit.HasNewSettings = true;
    PushSettings();
    RosterChanged();
}

RoomChange NetService::HostChangeRoom(const MatchConfig& match, std::optional<TournamentPlan> plan, std::int32_t world,
                                      std::int32_t level)
{
    if (!IsHost() || SeriesActive() || _state != NetState::Lobby || StartPending())
        return RoomChange::Refused;
    plan = PlanOfSeries(std::move(plan));
    level = LobbyRules::RoomLevel(world, level);
    const bool sameTracks = plan && _visit.Plan ? plan->SameTracks(*_visit.Plan) : !plan && !_visit.Plan;
    const bool sameRace = world == _hostWorld && level == _hostLevel && match.Seats == Match.Seats &&
                          match.Fill == Match.Fill && match.Skill == Match.Skill;
    const bool samePick = !plan || (_visit.Plan && plan->Pick == _visit.Plan->Pick);
    if (sameTracks && sameRace && samePick)
        return RoomChange::Unchanged;

    Match = match;
    _hostWorld = world;
    _hostLevel = level;
    _visit.Plan = std::move(plan);
    _visit.HasNewSettings = true;
    PushSettings();
    RosterChanged();
    return sameTracks && sameRace ? RoomChange::Updated : RoomChange::ReadyReset;
}

bool NetService::IsHost() const
{
    return _room.Snapshot && _room.Snapshot->Mode == LobbyMode::Private && !_room.Snapshot->Owner.empty() &&
           _room.Snapshot->Owner == LocalId();
}

bool NetService::CanStart() const
{
    return _state == NetState::Lobby && LobbyRules::CanStart(_mode, static_cast<std::int32_t>(_visit.Roster.size()));
}

std::int32_t NetService::PlayersNeeded() const
{
    return LobbyRules::PlayersNeeded(_mode);
}

std::int32_t NetService::LocalElement() const
{
    const NetPeer* local = LocalPeer();
    return local ? local->Element : -1;
}

bool NetService::LocalReady() const
{
    const NetPeer* local = LocalPeer();
    return local && local->Ready && !IntermissionActive();
}

std::int32_t NetService::ReadyCount() const
{
    const auto seats =
        std::min<std::ptrdiff_t>(LobbyRules::MaxPlayers, static_cast<std::ptrdiff_t>(_visit.Roster.size()));
    return static_cast<std::int32_t>(
        std::count_if(_visit.Roster.begin(), _visit.Roster.begin() + seats, [](const PeerPtr& p) { return p->Ready; }));
}

bool NetService::AllReady() const
{
    const std::int32_t humans = std::min(LobbyRules::MaxPlayers, static_cast<std::int32_t>(_visit.Roster.size()));
    std::array<bool, LobbyRules::MaxPlayers> ready{};
    for (std::size_t i = 0; i < static_cast<std::size_t>(humans); ++i)
        ready[i] = _visit.Roster[i]->Ready;
    return LobbyRules::AllReady(ready, humans);
}

std::int32_t NetService::BotFillSecondsLeft() const
{
    if (!_room.Snapshot || _room.Snapshot->Fill < 0 || !Matchmade() || _state != NetState::Lobby)
        return -1;
    return std::max(0, _room.Snapshot->Fill - TruncateToInt(Now() - _room.SnapshotAt));
}

std::vector<RoomBot> NetService::LobbyBots() const
{
    if (!_room.Snapshot || !Matchmade() || _state != NetState::Lobby || RematchWaiting())
        return {};
    return _room.Snapshot->Bots;
}

std::vector<NetService::PeerPtr> NetService::InLobby() const
{
    std::vector<PeerPtr> people = _visit.Roster;
    if (RematchWaiting())
        std::erase_if(people, [this, mates = PartyMates()](const PeerPtr& peer)
                      { return peer->Id != LocalId() && std::ranges::find(mates, peer->Id) == mates.end(); });
    return people;
}

std::optional<Core::Clan::ClanRoomHead> NetService::RoomClan() const
{
    if (!_room.Snapshot || _state != NetState::Lobby)
        return {};
    return _room.Snapshot->Clan;
}

// A line that is lost without a word shows where the room counts: then it speaks every second.
bool NetService::IsReachable() const
{
    constexpr double MostSilence = 4; // seconds
    if (!_channel)
        return true;
    const auto& room = _room.Snapshot;
    const bool counts = room && (room->Stage == RoomStage::Lobby || room->Stage == RoomStage::Break) &&
                        (room->Countdown > 0 || (room->Vote && room->Vote->Active()));
    return _channel->Ready() && !(counts && Now() - _room.SnapshotAt > MostSilence);
}

bool NetService::RoomRaceRunning() const
{
    const NetPeer* local = LocalPeer();
    return _room.Snapshot && _room.Snapshot->Stage == RoomStage::Race && !(local && local->InRace);
}

bool NetService::HasMissedRace() const
{
    if (!Matchmade() || _state != NetState::Lobby || !_room.Snapshot || RematchWaiting())
        return false;
    const RoomSnapshot& room = *_room.Snapshot;
    return room.Stage == RoomStage::Results || (room.Stage == RoomStage::Race && room.RaceRid == _endedRid);
}

std::optional<TournamentPlan> NetService::ActivePlan() const
{
    if (Series())
        return Series()->Plan;
    return _visit.Plan;
}
}
