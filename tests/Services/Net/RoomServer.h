#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "Core/Meta/Save/MiniJson.h"
#include "Core/Net/LobbyRules.h"
#include "Core/Net/RoomMessages.h"
#include "Services/Backend/PayOffice.h"
#include "Services/Net/IRoomChannel.h"
#include "TestReferee.h"
#include "TicketOffice.h"

namespace Tornik::Tests
{
// The backend's rooms inside this program: private ones with their countdown, plan and series, matchmade ones with vote
// and bots. Races run on the relay, whose referee says how they ended. What players and rooms say to each other takes
// its time, in order, and arrives in a Tick.
class RoomServer
{
public:
    static constexpr double LineSeconds = 0.1; // each way

    RoomServer(TestRelay& relay, TicketOffice& tickets) : _relay(relay), _tickets(tickets) {}

    [[nodiscard]] std::shared_ptr<Services::Net::IRoomChannel> ChannelOf(const std::string& user);
    void Tick(double now);

    // The game's functions that are about rooms; none for another one. An error is a refusal.
    [[nodiscard]] std::optional<std::string> Call(const std::string& user, const std::string& function,
                                                  const std::string& body, std::string& error);

    void Merge(const std::string& room, const std::string& into); // moves the players of a matchmade lobby
    void Close(const std::string& room); // as when the server has started anew: it knows nothing of it

    bool Holds = false;      // what players should hear waits, as when a line is slow
    double FillSeconds = 10; // until bots fill a matchmade lobby
    double BreakSeconds = Core::Net::LobbyRules::BreakSeconds;
    std::string Refusal;                                // why nobody may join; empty when everyone may
    std::string Unreached;                              // the player whom the next start of a race doesn't reach
    std::map<std::string, std::string> DistanceReports; // by player
    std::function<std::string(const std::string& user)> NickOf = [](const std::string& user) { return user; };
    // What it has to do with clans: what to show of a player's one, whom to tell of its rooms, and who has finished.
    std::function<std::string(const std::string& user)> ClanOf = [](const std::string&) { return std::string(); };
    std::function<void(const std::string& user, const std::string& room)> ClanRoomOpened;
    std::function<std::string(const std::vector<std::string>& users)> Raced;
    // What it has to do with money: who may race in the cup, and how a race went.
    std::function<std::string(const std::string& user)> WhyNoCup;
    std::function<void(const std::string& user)> CupRaceBegun;
    std::function<void(const std::string& race, Core::Modes::LobbyMode mode,
                       const std::vector<PayOffice::Runner>& runners)>
        Ended;
    [[nodiscard]] std::int32_t StateOf(const std::string& room) const; // 0 open, 1 racing, 2 none

private:
    class Channel;
    struct Member
    {
        std::string User;
        std::string Room;
        std::string Nick;
        std::string Look;
        std::string Party;
        std::int32_t Element = 0;
        std::int32_t Rating = 0;
        Core::Net::Skill Skill;
        bool Ready = false;
        bool AtResults = false;
        bool InRace = false;
        bool HasMissedStart = false; // of the race that runs
        bool Away = false;
        std::int32_t Vote = -1;
        std::weak_ptr<Channel> Line;
    };
    struct Race
    {
        std::string Id;
        Core::Net::RaceSetup Setup;
        std::string Text;               // of its announcement, without the ticket
        std::vector<std::string> Seats; // users, then bots
        std::set<std::string> Left;

        [[nodiscard]] std::string IdOf(std::int32_t seat) const;
    };
    struct Room
    {
        std::string Id;
        Core::Modes::LobbyMode Mode = Core::Modes::LobbyMode::Private;
        Core::Net::RoomStage Stage = Core::Net::RoomStage::Lobby;
        std::string Owner;
        std::string Clan; // whose room it is
        double Skill = 0; // of those in a matchmade room together
        std::vector<Member> Members;
        std::vector<Core::Net::RoomBot> Bots;
        std::int32_t World = 0;
        std::int32_t Level = 2;
        Core::Modes::MatchConfig Match;
        std::optional<Core::Modes::TournamentPlan> Plan;
        std::unique_ptr<Core::Modes::TournamentState> Series;
        Core::Net::LobbyCountdown Countdown;
        std::optional<Core::Net::VoteInfo> Vote;
        double Deadline = -1; // of the vote, the bots or the break
        std::int32_t SecondsTold = -1;
        std::optional<Race> Running;
        bool IsExpected = true; // nobody has come yet
        bool Changed = false;   // to be told
    };

    struct Letter
    {
        double Due = 0;
        std::function<void()> Open;
    };
    using Letters = std::deque<Letter>;
    void Post(std::function<void()> open) { _toPlayers.push_back({_now + LineSeconds, std::move(open)}); }
    void Take(std::function<void()> open) { _fromPlayers.push_back({_now + LineSeconds, std::move(open)}); }
    void OpenDue(Letters& letters) const;
    void Tell(const Member& member, Core::Net::RoomOp operation, const std::string& text);
    Room& Open(Core::Modes::LobbyMode mode);
    Room* Find(const std::string& id);
    Room* RoomWith(const std::string& user);
    static Member* MemberOf(Room& room, const std::string& user);
    static std::int32_t FreeElement(const Room& room, const Member& member, std::int32_t wanted);

    // What the channels ask for. Texts are answers: a room or why not.
    std::string Create(const std::string& body, std::string& error);
    std::string Queue(const std::string& user, const std::string& body, std::string& error);
    std::string Join(const std::shared_ptr<Channel>& line, const std::string& id,
                     const std::map<std::string, std::string>& meta);
    void Leave(const std::string& user);
    void Hear(const std::string& user, const std::string& id, Core::Net::RoomOp operation, const std::string& text);
    [[nodiscard]] std::string Servers() const;

    static void ReadSettings(Room& room, const Core::Meta::MiniJson::Value& settings);

    void TickRoom(Room& room);
    void TickPrivate(Room& room);
    void TickMatchmade(Room& room);
    void TickBreak(Room& room);
    void FillWithBots(Room& room);
    void StartNext(Room& room); // as the settings or the plan say
    void Start(Room& room, std::int32_t world, std::int32_t level);
    void EndRace(Room& room, const Core::RaceSim& race);
    void SendTicket(const Room& room, const Member& member);
    [[nodiscard]] std::int32_t SecondsLeft(const Room& room) const;
    [[nodiscard]] std::string ClansText(const std::vector<Member>& members) const;
    [[nodiscard]] std::string RaceText(const Room& room) const;
    [[nodiscard]] std::vector<PayOffice::Runner> RunnersOf(const Room& room, const Core::RaceSim& race) const;
    [[nodiscard]] std::string ResultText(const Room& room, const Core::RaceSim& race) const;
    [[nodiscard]] std::string StateText(const Room& room) const;
    [[nodiscard]] static std::string SeriesText(const Core::Modes::TournamentState& series);

    TestRelay& _relay;
    TicketOffice& _tickets;
    double _now = 0;
    std::deque<Room> _rooms;
    Letters _fromPlayers;
    Letters _toPlayers;
    std::map<std::string, std::string> _parties; // leaders by player
    std::int32_t _races = 0;
};
}
