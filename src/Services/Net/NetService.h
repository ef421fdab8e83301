#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "Base/Event.h"
#include "Core/Clan/ClanBadge.h"
#include "Core/Modes/Tournament.h"
#include "Core/Net/LockstepSession.h"
#include "Core/Net/RaceReconnect.h"
#include "Core/Net/RejoinRecord.h"
#include "Core/Net/RoomMessages.h"
#include "Core/Net/RoomSeries.h"
#include "Engine/Ref.h"
#include "Engine/Scene/Component.h"
#include "Services/Net/IRoomChannel.h"
#include "Services/Net/RelayDistances.h"
#include "Services/Net/UdpRaceLink.h"

namespace Tornik::Services::Net
{
enum class NetState : std::int32_t
{
    Offline = 0,
    Connecting = 1,
    Connected = 2,
    Lobby = 3,
    Starting = 4, // a race was announced; its scene loads
    Racing = 5,
    Error = 6,
    PostRace = 7,
};
[[nodiscard]] std::string_view NameOf(NetState state);

// What a change of the room by its host did.
enum class RoomChange : std::int32_t
{
    Unchanged = 0,
    Refused = 1,
    Updated = 2,
    ReadyReset = 3
};

// The offer to return to a race that the app had left.
enum class RejoinOffer : std::int32_t
{
    None = 0,
    Checking = 1,
    Ready = 2
};

// One member of the room.
struct NetPeer
{
    std::string Id;
    std::string Name = "?";
    std::int32_t Element = -1;
    std::int32_t Rating = 0;
    bool Ready = false;
    std::string Account;
    std::int32_t Protocol = -1;
    std::string Party;
    std::optional<Core::Meta::Look> Look;
    std::int32_t LookElement = -1; // the character that the look is for
    std::int32_t LookVersion = 0;  // another number whenever the look changes
    bool Away = false;
    bool AtResults = false;
    bool InRace = false;
    std::optional<Core::Clan::ClanBadge> Clan;
    std::string LookText;
};

// The player's place online: the search for a race, the room with its members, vote and settings, the race with its
// link to the relay, results, series, rematch, and the way back after an interruption. One for the whole run; menus,
// race and results find it in the service registry. Every answer that belongs to a room already left is dropped.
class NetService final : public Component, public Core::Net::ILockstepLink
{
public:
    void Created() override;
    void Frame() override;
    void Destroyed() override;

    // ---- Connection and the local player
    void Connect();
    void ConnectWith(std::shared_ptr<IRoomChannel> channel);
    void Disconnect();
    void SetLocalProfile(std::string name, std::int32_t element, std::int32_t rating, std::string account);
    void SetLocalSkill(double mu, double sigma);
    [[nodiscard]] std::string LocalId() const { return _channel ? _channel->UserId() : std::string(); }

    [[nodiscard]] bool IsReachable() const; // false while the backend is away, or nothing comes from the room
    [[nodiscard]] NetState State() const { return _state; }
    [[nodiscard]] const std::string& Error() const { return _error; }
    [[nodiscard]] Core::Modes::LobbyMode Mode() const { return _mode; }
    // In the room's order.
    [[nodiscard]] const std::vector<std::shared_ptr<NetPeer>>& Roster() const { return _visit.Roster; }
    [[nodiscard]] bool IsEntering() const // a room
    {
        return _visit.OnceConnected || _visit.WantsRoom || _creating || !_room.Joining.empty();
    }
    [[nodiscard]] bool Online() const { return InRace() || _state == NetState::PostRace; }
    [[nodiscard]] double Now() const;
    std::function<double()> ClockOverride; // seconds

    Event<> RosterChanged;
    Event<> VoteChanged;
    Event<> SeriesChanged;
    Event<> RaceStarting;
    Event<const std::string&> Notice;      // a code for the lobby to show
    Event<const std::string&> PartyCalled; // the leader who is followed
    [[nodiscard]] static Event<const Core::Net::RoomResult&>& ResultArrived();
    static std::optional<std::string> PendingNotice; // for the next menu that opens; whoever shows it takes it

    // ---- Rooms
    void CreateRoom();
    void CreateClanRoom();
    void JoinRoom(const std::string& room, const std::string& invite = {});
    void Leave(); // out of everything online
    [[nodiscard]] const std::string& RoomCode() const { return _room.Id; }

    // ---- Search and party
    void QuickMatch();
    void CupMatch();
    std::int32_t HostPartyLeague(); // how many friends come along; 0 when refused
    void SetParty(std::string leaderAccountId) { _partyOverride = std::move(leaderAccountId); }
    [[nodiscard]] std::string PartyId() const;
    [[nodiscard]] std::vector<std::string> PartyMates() const;
    [[nodiscard]] std::int32_t PartyMatesInRoom() const { return static_cast<std::int32_t>(PartyMates().size()); }
    [[nodiscard]] float SearchSeconds() const;
    [[nodiscard]] bool MergeMoving() const { return _visit.IsMoving && !_room.Joining.empty(); }
    [[nodiscard]] bool RematchWaiting() const { return !_visit.RematchFrom.empty() || !_visit.Leader.empty(); }
    // For whoever of a party wants another race before its leader, who takes everybody along: waits in the lobby for as
    // long as the leader reads the results. False when there is nobody to wait for.
    bool AwaitLeader();
    [[nodiscard]] const NetPeer* AwaitedLeader() const { return FindPeer(_visit.Leader); }
    [[nodiscard]] std::int32_t BotFillSecondsLeft() const; // -1 when no bots are coming
    // Only the backend could know these, and it doesn't tell: they are the same for everybody.
    [[nodiscard]] std::int32_t PartyTopRating() const { return 0; }
    [[nodiscard]] std::int32_t PartyTopSkill() const { return 0; }
    [[nodiscard]] std::int32_t Searchers() const { return 0; }
    [[nodiscard]] bool SearchWidened() const { return false; }

    // ---- Lobby
    bool RequestElement(std::int32_t element);
    [[nodiscard]] bool IsElementTaken(std::int32_t element) const;
    void SetTrack(std::int32_t world, std::int32_t level);
    void CastVote(std::int32_t candidate);
    void RequestReady(bool ready);
    void HostStart(std::int32_t world, std::int32_t level);
    RoomChange HostChangeRoom(const Core::Modes::MatchConfig& match, std::optional<Core::Modes::TournamentPlan> plan,
                              std::int32_t world, std::int32_t level);
    void SetRoomPlan(std::optional<Core::Modes::TournamentPlan> plan);
    [[nodiscard]] bool IsHost() const;
    [[nodiscard]] bool CanStart() const;
    [[nodiscard]] std::int32_t PlayersNeeded() const;
    [[nodiscard]] std::string IncompatiblePeerName() const { return {}; } // the backend keeps versions apart
    [[nodiscard]] std::int32_t LocalElement() const;
    [[nodiscard]] bool LocalReady() const;
    [[nodiscard]] std::int32_t ReadyCount() const;
    [[nodiscard]] bool AllReady() const;
    [[nodiscard]] std::int32_t CountdownSeconds() const { return _room.Snapshot ? _room.Snapshot->Countdown : 0; }
    [[nodiscard]] bool HostOverrideAvailable() const { return IsHost() && _room.Snapshot->Override; }
    [[nodiscard]] bool StartPending() const
    {
        return _room.Snapshot && _room.Snapshot->Pending && _state == NetState::Lobby;
    }
    // Who stands in the lobby. Whoever waits for another race with their party stands there with it alone.
    [[nodiscard]] std::vector<std::shared_ptr<NetPeer>> InLobby() const;
    [[nodiscard]] std::vector<Core::Net::RoomBot> LobbyBots() const;
    [[nodiscard]] std::optional<Core::Clan::ClanRoomHead> RoomClan() const;
    [[nodiscard]] std::int32_t TrackWorld() const { return _hostWorld; }
    [[nodiscard]] std::int32_t TrackLevel() const { return _hostLevel; }
    [[nodiscard]] const std::optional<Core::Modes::TournamentPlan>& RoomPlan() const { return _visit.Plan; }
    [[nodiscard]] std::optional<Core::Modes::TournamentPlan> ActivePlan() const;
    [[nodiscard]] const std::optional<Core::Net::VoteInfo>& Vote() const { return _visit.Vote; }
    [[nodiscard]] std::int32_t LocalVote() const { return _visit.LocalVote; }
    [[nodiscard]] bool RoomRaceRunning() const; // without the local player
    // A matchmade room races once: whoever stands in its lobby after that was kept from the race.
    [[nodiscard]] bool HasMissedRace() const;
    Core::Modes::MatchConfig Match = Core::Modes::MatchConfig::League();

    // ---- The race
    void MarkRacing();
    void BeginRaceLink(); // on the first online step
    void PollNow();
    void SendInputs(const Core::Net::LockstepSession& session, std::int32_t startTick,
                    std::span<const std::uint8_t> frames) override;
    void ReportChecksum(std::int32_t tick, std::uint64_t checksum);
    void SetRaceCaughtUp(bool caughtUp);
    void EndRace();
    void LeaveRace(bool finished);
    void MarkBotFinished(std::int32_t slot) { _race.FinishedByBots.insert(slot); }
    [[nodiscard]] bool LeftRace(std::int32_t slot) const;
    static void ClearRejoinRecord();
    void DebugBlackout(double seconds);

    [[nodiscard]] const std::optional<Core::Net::StartInfo>& Start() const { return _seat.Start; }
    [[nodiscard]] const std::shared_ptr<Core::Net::LockstepSession>& Lockstep() const { return _seat.Lockstep; }
    [[nodiscard]] std::int32_t LocalSlot() const { return _seat.Slot; }
    [[nodiscard]] const Core::Net::RejoinRecord::SeatLook& StartLook(std::int32_t seat) const;
    [[nodiscard]] Core::Net::LinkPhase RacePhase() const;
    [[nodiscard]] Core::Net::RaceProtocol::RejectReason RaceGoneReason() const;
    [[nodiscard]] std::int32_t RaceInterruptions() const { return _link ? _link->Interruptions() : 0; }
    [[nodiscard]] bool RaceLinkFailed() const { return _link && _link->Failed(); }
    [[nodiscard]] bool UsingRaceServer() const { return _link != nullptr; }
    [[nodiscard]] std::string RaceLinkSummary() const { return _link ? _link->Summary() : std::string(); }
    [[nodiscard]] std::string LiveRaceSummary() const;
    [[nodiscard]] const std::string& RaceRid() const { return _race.Rid; }
    [[nodiscard]] const std::vector<std::optional<Core::Clan::ClanBadge>>& RaceClans() const { return _race.Clans; }
    [[nodiscard]] const std::optional<Core::Clan::ClanRoomHead>& RaceClanHead() const { return _race.ClanHead; }
    [[nodiscard]] const std::optional<Core::Net::RoomResult>& LastResult() const { return _lastResult; }
    // 1 once the relay's referee has seen another race than this device, for the race's report.
    [[nodiscard]] std::int32_t DesyncCount() const { return _seat.Lockstep && _seat.Lockstep->ServerDesync(); }
    // What was reported of the race's last minute, by tick: tells from where on two devices part.
    [[nodiscard]] const std::map<std::int32_t, std::uint64_t>& OwnChecksums() const { return _race.OwnChecksums; }

    // ---- Series, rematch and the way back
    bool ReturnToRoom();
    void ApplyPending(); // what the room asked for during the race, and until its results are there
    void ReportRace(std::span<const Core::Modes::RaceOutcome> outcomes);
    void SeriesReadyLocal();
    [[nodiscard]] bool SeriesIsReady(const std::string& id) const;
    void HostStartSeries(const Core::Modes::TournamentPlan& plan, const std::optional<Core::Modes::MatchConfig>& match);
    void ClearSeries();
    void MarkSeriesRaceStart(std::int32_t playedAtStart) { _series.BeginRace(playedAtStart); }
    // The room leads a series by itself; its host's screens say when they would go on.
    void HostStartNextRace() {}
    void HostBeginIntermission() {}
    void ReopenRoom() {}
    [[nodiscard]] const Core::Modes::TournamentState* Series() const { return _series.Table(); }
    [[nodiscard]] bool SeriesActive() const { return Series() && !Series()->Done(); }
    [[nodiscard]] std::int32_t SeriesRaceIndex() const { return Series() ? Series()->PlayedRaces : 0; }
    [[nodiscard]] bool IntermissionActive() const
    {
        return _room.Snapshot && _room.Snapshot->Stage == Core::Net::RoomStage::Break;
    }
    [[nodiscard]] std::int32_t SeriesReadyCount() const;
    [[nodiscard]] bool SeriesEveryoneReady() const;
    [[nodiscard]] bool SeriesBreakEndedEarly() const { return _series.HasBreakEndedEarly(); }
    [[nodiscard]] bool RoomGone() const
    {
        return _state == NetState::PostRace && _room.Id.empty() && _room.Joining.empty();
    }

    bool ProbeRejoin(); // whether there may be a race to return to
    void AcceptRejoin();
    void DeclineRejoin();
    [[nodiscard]] RejoinOffer Offer() const { return _offerState; }
    [[nodiscard]] const std::optional<Core::Net::RejoinRecord>& OfferRecord() const { return _offer; }

    [[nodiscard]] std::int32_t RaceServerRttMs() const; // as measured from the lobby; -1 when it wasn't
    [[nodiscard]] std::int32_t FloorRttMs() const;      // -1 until the link has enough samples
    [[nodiscard]] std::string RttSummary() const { return _link ? _link->Summary() : "rtt yok"; }

private:
    using PeerPtr = std::shared_ptr<NetPeer>;

    [[nodiscard]] bool InRace() const { return _state == NetState::Starting || _state == NetState::Racing; }
    [[nodiscard]] bool Matchmade() const;
    [[nodiscard]] NetPeer* FindPeer(const std::string& id) const;
    [[nodiscard]] NetPeer* LocalPeer() const { return FindPeer(LocalId()); }
    [[nodiscard]] bool InLobbyRoom() const { return _channel && _channel->Ready() && _state == NetState::Lobby; }
    void WhenConnected(std::function<void()> action);
    void Fail(const std::string& message);
    void Send(Core::Net::RoomOp operation, const std::string& json = "{}") const;

    void OnChannelReady();
    void OnRoomMessage(Core::Net::RoomOp operation, const std::string& json);
    void OnRoomLeft(const std::string& reason);
    void OnPause(bool paused);
    void KeepAwakeWhileOnline();

    void AskForRoom(bool clan);
    void TickCreate();
    void JoinRoomMatch(const std::string& room, const std::string& invite = {});
    void OnJoined(const std::string& room, const std::string& error);
    void OnJoinFailed(const std::string& error);
    void TickJoinDeadline();
    void LeaveRoomMatch();

    void OnState(std::optional<Core::Net::RoomSnapshot> state);
    void ApplyMembers(const Core::Net::RoomSnapshot& state);
    void ApplyVote(const Core::Net::RoomSnapshot& state);
    void TickStatePhase(const Core::Net::RoomSnapshot& state);

    void Search(Core::Modes::LobbyMode mode);
    void SearchAlone();
    void Queue(const std::string& from);
    void AskForMatch(const std::string& from, NetState before, std::int32_t tries);
    void OnQueueRefused(const std::string& error, const std::string& from, NetState before);
    void TickSearch();
    void MarkSearchStarted();
    void EndSearch(std::string_view how);
    void OnFollow(const std::string& room, bool merge);
    void Follow(const std::string& room);
    void OnMerge(const std::string& room);
    bool RetryAfterMove(const std::string& error);

    void SendPick(std::int32_t element);
    [[nodiscard]] std::string LookTextOf(std::int32_t element);
    [[nodiscard]] std::int32_t LookElement() const; // the character that the player shows
    [[nodiscard]] std::string MyLookText();
    void ResendLookIfReassigned();
    void PushSettings();

    void OnRace(std::optional<Core::Net::RoomRace> race);
    void ApplyRace(Core::Net::RoomRace race);
    void RaiseRaceStarting();
    void TickRaceServer();
    void TickMissedStart();
    void KeepReady();
    void TickReady();
    void TickAwaitedLeader();
    void SaveRejoinRecord();
    void CloseRaceLink();
    void OnResult(const std::optional<Core::Net::RoomResult>& result);
    void OnRoomError(const std::string& code);

    void ApplySeries(const Core::Modes::SeriesInfo& info);
    void SayAgain(const Core::Net::RoomSnapshot& state) const;
    void TryRematch();
    void TickRejoin();
    void DropOffer(bool sendLeave);
    void ResetRejoin();
    void ForgetOffer();
    void TickDistances();

    // ---- What there is to remember, by how long it holds: each is forgotten whole.

    // One room, from the wish to join it until the player is out or moves on to another.
    struct Room
    {
        std::string Id;      // once it has let the player in
        std::string Joining; // before that
        double JoinSince = 0;
        std::optional<Core::Net::RoomSnapshot> Snapshot;
        double SnapshotAt = 0;
        struct Word // that the room hasn't repeated yet
        {
            bool IsReady = false;
            double SaidAt = 0;
            std::int32_t Times = 1;
        };
        std::optional<Word> Ready; // the player's own
    };
    // From one Leave to the next, through all rooms that follow each other.
    struct Visit
    {
        std::function<void()> OnceConnected; // what waits for the channel
        bool WantsRoom = false;              // of their own, as soon as nothing else is asked for
        std::vector<PeerPtr> Roster;
        std::optional<Core::Net::RoomStage> LastStage;
        std::optional<Core::Modes::TournamentPlan> Plan;
        bool HasNewSettings = false; // that the room hasn't heard of
        std::optional<Core::Net::VoteInfo> Vote;
        std::int32_t LocalVote = -1;
        double SearchSince = -1; // real time; -1 when nothing is searched
        bool IsMoving = false;   // into the room that this one was merged with
        std::string RematchFrom; // the room whose race has to be over before the party searches on
        std::string Leader;      // who is awaited for another race; they still read the results
        double LeaderSeenAt = 0; // by the room
        std::string NextRoom;    // to follow the party's leader into, after the race
        std::optional<Core::Net::RoomRace> NextRace;
        bool IsResultDue = false; // a race has ended, and nobody is there yet to follow the room
    };
    // The player's seat in a race, until it is over for them or another one begins.
    struct Seat
    {
        std::optional<Core::Net::StartInfo> Start;
        std::shared_ptr<Core::Net::LockstepSession> Lockstep;
        std::int32_t Slot = -1;
    };
    // What results show of the last race, until the next one begins.
    struct Race
    {
        std::string Rid{};
        std::vector<std::optional<Core::Clan::ClanBadge>> Clans{};
        std::optional<Core::Clan::ClanRoomHead> ClanHead{};
        Core::Net::StartInfo::Seats<Core::Net::RejoinRecord::SeatLook> Looks{};
        std::set<std::int32_t> Left{}; // seats
        std::set<std::int32_t> FinishedByBots{};
        std::map<std::int32_t, std::uint64_t> OwnChecksums{}; // by tick
    };
    Room _room;
    Visit _visit;
    Seat _seat;
    Race _race;

    // Connection
    std::shared_ptr<IRoomChannel> _channel;
    std::array<Subscription, 3> _channelEvents;
    Subscription _pauses;
    std::int32_t _generation = 0; // counts rooms left: answers to older requests are dropped
    bool _creating = false;       // a room was asked for
    bool _createClan = false;
    NetState _state = NetState::Offline;
    std::string _error;
    Core::Modes::LobbyMode _mode = Core::Modes::LobbyMode::Private;
    bool _awake = false;
    RelayDistances _distances;

    // The local player
    std::string _localName = "Oyuncu";
    std::string _localAccount;
    std::int32_t _localElement = 0;
    std::int32_t _localRating = 0;
    Core::Net::Skill _localSkill;
    std::int32_t _sentLookElement = -1;   // the character whose look the room was last given
    std::int32_t _joinedLookElement = -1; // and on entering: with that one a lost line leads in again
    std::int32_t _hostWorld = 0;          // of the track that rooms of the player's own begin with
    std::int32_t _hostLevel = 2;
    std::string _partyOverride;

    // Races
    std::unique_ptr<UdpRaceLink> _link;
    std::string _endedRid;
    double _knewAllRacesAt = 0; // when the room last ran no race that the player has a seat in and knows nothing of
    std::optional<Core::Net::RoomResult> _lastResult;
    Core::Net::RoomSeries _series;

    // The way back
    std::optional<Core::Net::RejoinRecord> _offer;
    RejoinOffer _offerState = RejoinOffer::None;
    double _offerSince = 0;
};
}
