/*
 * Runs the room service in memory: players create, find and join rooms, get ready or vote, race,
 * and come back for results. A Channel wraps each player's calls and hands them to the server,
 * which answers through posted callbacks. Tick drives everything: it opens the due letters from
 * the players, moves each room on by its stage, tells the members about changes, and then opens
 * the letters to the players. A room goes from lobby to race, then to a break while its series
 * lasts, or else to the results. The relay and its referee decide when a race is over, and EndRace
 * passes on the outcome.
 */
#include "RoomServer.h"

#include <algorithm>

#include "Base/Dates.h"
#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Core/Meta/Cups/LiveCup.h"
#include "Core/Meta/Save/MiniJson.h"
#include "Core/Meta/Season/DayIndex.h"

namespace Tornik::Tests
{
using namespace Core::Net;
using namespace Core::Modes;
using namespace Core::Meta::MiniJson;

namespace
{
constexpr std::int32_t Worlds = 5;
constexpr std::int32_t Delay = 3;
// Members and bots together stay within this number: Join refuses a player or removes a bot, and
// FillWithBots stops here.
constexpr std::size_t Seats = LobbyRules::MaxPlayers;

std::string DataLockText()
{
    return FormatNumber(std::int64_t{RoomWire::DataLock}, "X8");
}

bool IsSameVersion(const Value& body)
{
    // A body without "pv" counts as version 0. Both the protocol number and the data lock have to
    // match.
    return Int(body, "pv", 0) == RaceProtocol::ProtocolVersion && Str(body, "dl") == DataLockText();
}

std::vector<std::int32_t> ReadNumbers(const Value& list)
{
    std::vector<std::int32_t> numbers;
    // An entry that is not a number becomes 0 instead of being skipped, so later entries keep
    // their places. Fractions are cut off: 2.9 gives 2.
    for (const Value& item : list.Items())
        numbers.push_back(TruncateToInt(item.AsNumber() ? *item.AsNumber() : 0));
    return numbers;
}

}

// One player's connection. Members hold it only weakly, so it ends when its owner lets go, and
// Tick then marks the member as away. Each queued call captures a shared pointer to the channel to
// keep it alive until the call has run. The server is held by plain reference and has to outlive
// its channels.
class RoomServer::Channel final : public Services::Net::IRoomChannel, public std::enable_shared_from_this<Channel>
{
public:
    Channel(RoomServer& server, std::string user) : _server(server), _user(std::move(user)) {}

    [[nodiscard]] bool Ready() const override { return true; }
    [[nodiscard]] std::string UserId() const override { return _user; }
    [[nodiscard]] std::string Room() const override { return _room; }

    void Create(const std::string& body, RoomAnswer done) override
    {
        _server.Take(
            [this, self = shared_from_this(), body, done]
            {
                std::string error;
                const std::string room = _server.Create(body, error);
                // Copies are captured because room and error are locals that are gone by the time
                // a posted answer runs. An empty error means success.
                _server.Post([=] { done(room, error); });
            });
    }
    void Queue(const std::string& body, RoomAnswer done) override
    {
        _server.Take(
            [this, self = shared_from_this(), body, done]
            {
                std::string error;
                const std::string room = _server.Queue(_user, body, error);
                _server.Post([=] { done(room, error); });
            });
    }
    void Join(const std::string& room, const std::map<std::string, std::string>& meta, ErrorAnswer done) override
    {
        // Set before the server has answered, because Tell delivers only to a channel whose Room
        // matches, and Send addresses its messages by this id.
        _room = room;
        _server.Take(
            [this, self = shared_from_this(), room, meta, done]
            {
                const std::string error = _server.Join(self, room, meta);
                // The player may have asked for another room in the meantime. If they ask for A
                // and then B, the refusal of A must not clear B.
                if (!error.empty() && _room == room)
                    _room.clear();
                _server.Post([=] { done(error); });
            });
    }
    void Send(RoomOp operation, const std::string& json) override
    {
        // The room id is copied at the time of sending, so a later change of _room does not
        // redirect the message.
        _server.Take([this, self = shared_from_this(), room = _room, operation, json]
                     { _server.Hear(_user, room, operation, json); });
    }
    void LeaveRoom() override
    {
        // Has to come before the clearing, since Send reads _room to address the message.
        Send(RoomOp::LeaveRoom, "{}");
        _room.clear();
    }
    void Servers(TextAnswer done) override
    {
        _server.Post([done, text = _server.Servers()] { done(text); });
    }

private:
    RoomServer& _server;
    std::string _user;
    std::string _room; // as soon as it is asked for
};

// Each call gives a new channel, so one user can have several. Join decides which of them the room
// talks to.
std::shared_ptr<Services::Net::IRoomChannel> RoomServer::ChannelOf(const std::string& user)
{
    return std::make_shared<Channel>(*this, user);
}

std::optional<std::string> RoomServer::Call(const std::string& user, const std::string& function,
                                            const std::string& body, std::string& error)
{
    if (function == "race_servers")
        return Servers();
    // No value means the function is not handled here, which differs from a refused request: that
    // one fills error and returns an empty room id.
    if (function != "room_create" && function != "queue_join")
        return {};
    const std::string room = function == "room_create" ? Create(body, error) : Queue(user, body, error);
    // A refused request gives an empty id, for which Find returns null, so no clan room is
    // announced for it.
    if (Room* const made = Find(room); made && function == "room_create" && ParseObject(body)["clan"].IsTrue())
    {
        made->Clan = ClanOf(user);
        ClanRoomOpened(user, room);
    }
    return "{\"room\":" + Quote(room) + "}";
}

void RoomServer::Tell(const Member& member, RoomOp operation, const std::string& text)
{
    // Line and room are captured as they are now and checked again on delivery, since the member
    // may have moved or been removed by then.
    Post(
        [line = member.Line, room = member.Room, operation, text]
        {
            if (const auto open = line.lock(); open && open->Room() == room) // nobody listens to a room they have left
                open->Message(operation, text);
        });
}

RoomServer::Room& RoomServer::Open(LobbyMode mode)
{
    const std::string id = Crypto::RandomId();
    // Queue goes on using a pointer to another room after calling this, so _rooms must be a
    // container whose elements stay in place when one is added.
    Room& room = _rooms.emplace_back();
    // Cuts the random id into groups of 8, 4, 4, 4 and the rest. It needs at least 20 characters,
    // because substr throws when it starts past the end.
    room.Id = Format("{0}-{1}-{2}-{3}-{4}.node1", id.substr(0, 8), id.substr(8, 4), id.substr(12, 4), id.substr(16, 4),
                     id.substr(20));
    room.Mode = mode;
    // A negative deadline means none, and SecondsLeft shows it as 0. For matchmade rooms this
    // first deadline is when bots fill the empty seats.
    room.Deadline = LobbyRules::Matchmade(mode) ? _now + FillSeconds : -1;
    if (mode == LobbyMode::Cup)
    {
        // The cup track comes from the calendar week through Dates::NowMs, not from the _now that
        // Tick is given.
        const auto day = static_cast<std::int32_t>(Dates::NowMs() / Dates::DayMs);
        const Core::LevelRef track = Core::Meta::LiveCup::TrackFor(Core::Meta::WeekIndex::FromDay(day));
        room.World = track.WorldIndex;
        room.Level = track.LevelIndex;
    }
    return room;
}

// Answers 2 for a room that is not there, 1 for one that is racing and 0 otherwise. A room still
// waiting for its first player counts as there while IsExpected is set.
std::int32_t RoomServer::StateOf(const std::string& room) const
{
    const auto found = std::ranges::find(_rooms, room, &Room::Id);
    const bool isThere = found != _rooms.end() && (found->IsExpected || !found->Members.empty());
    return !isThere ? 2 : found->Stage == RoomStage::Race ? 1 : 0;
}

RoomServer::Room* RoomServer::Find(const std::string& id)
{
    const auto room = std::ranges::find(_rooms, id, &Room::Id);
    return room == _rooms.end() ? nullptr : &*room;
}

// The pointer goes into a vector, so it is good only until somebody joins or leaves the room.
RoomServer::Member* RoomServer::MemberOf(Room& room, const std::string& user)
{
    const auto member = std::ranges::find(room.Members, user, &Member::User);
    return member == room.Members.end() ? nullptr : &*member;
}

// A user sits in one room at most, because Join takes them out of any other room first. The first
// match is therefore the only one.
RoomServer::Room* RoomServer::RoomWith(const std::string& user)
{
    for (Room& room : _rooms)
        if (MemberOf(room, user))
            return &room;
    return nullptr;
}

std::int32_t RoomServer::FreeElement(const Room& room, const Member& member, std::int32_t wanted)
{
    std::vector<std::int32_t> taken;
    // A member's own element does not count as taken, so they can pick it again. They are
    // recognised by address: pass the entry from room.Members, not a copy. An unrelated Member
    // makes all elements in use count.
    for (const Member& other : room.Members)
        taken.push_back(&other == &member ? LobbyRules::None : other.Element);
    for (const RoomBot& bot : room.Bots)
        taken.push_back(bot.Element);
    return LobbyRules::Assign(taken, static_cast<std::int32_t>(taken.size()), LobbyRules::None, wanted);
}

// Nobody is seated here. The first player to join a private room without an owner becomes its
// owner.
std::string RoomServer::Create(const std::string& body, std::string& error)
{
    const Value request = ParseObject(body);
    if (!IsSameVersion(request))
    {
        error = "version";
        return {};
    }
    Room& room = Open(LobbyMode::Private);
    ReadSettings(room, request);
    return room.Id;
}

// Serves both a new room and a later change by the host. Missing fields fall back to the defaults
// given here, not to the room's current values, so a change has to carry every setting.
void RoomServer::ReadSettings(Room& room, const Value& settings)
{
    const auto plan =
        TournamentPlan::Of(static_cast<TrackPick>(Int(settings["plan"], "pick", 2)),
                           ReadNumbers(settings["plan"]["worlds"]), ReadNumbers(settings["plan"]["levels"]));
    room.World = Int(settings, "w", 0);
    // Needs the world just read, since the level is settled for that world.
    room.Level = LobbyRules::RoomLevel(room.World, Int(settings, "l", 0));
    room.Match = MatchConfig::Friendly(Int(settings, "n", 4), static_cast<SeatFill>(Int(settings, "f", 0)),
                                       static_cast<BotSkill>(Int(settings, "k", 1)));
    // A plan of one race or none is dropped, and the room then plays its plain World and Level.
    room.Plan = plan.Races() > 1 ? std::optional(plan) : std::nullopt;
}

// Finds or opens a room but seats nobody, so the caller still has to join the returned id. A
// player coming from a room takes their party along to a new one; anyone else gets the first open
// room that suits their skill.
std::string RoomServer::Queue(const std::string& user, const std::string& body, std::string& error)
{
    const Value request = ParseObject(body);
    const std::string from = Str(request, "from");
    const LobbyMode mode = Str(request, "mode") == "cup" ? LobbyMode::Cup : LobbyMode::Public;
    Room* const old = Find(from);
    // The first failing check gives the answer. WhyNoCup comes last, and an empty text from it
    // means the user may enter.
    if (!IsSameVersion(request))
        error = "version";
    else if (old && old->Stage == RoomStage::Race)
        error = "race not over";
    else if (old && (old->Mode == LobbyMode::Private ? old->Owner : _parties[user]) != user)
        error = "not a party leader";
    else if (mode == LobbyMode::Cup && WhyNoCup)
        error = WhyNoCup(user);
    if (!error.empty())
        return {};

    if (old)
    {
        const std::string room = Open(mode).Id;
        // Everybody in a private room goes along. From a matchmade room only those whose recorded
        // leader is this user do, as strangers may share it.
        for (const Member& member : old->Members)
            if (old->Mode == LobbyMode::Private || _parties[member.User] == user)
            {
                // Recorded for the leader too, because the leader check above looks up the user's
                // own entry when they queue again from a matchmade room.
                _parties[member.User] = user;
                if (member.User != user)
                    Tell(member, RoomOp::Follow, Format("{{\"room\":{0}}}", Quote(room)));
            }
        return room;
    }
    const auto number = [&](const char* name) { return request[name].AsNumber() ? *request[name].AsNumber() : 0; };
    const double skill = MatchWindow::Decode(MatchWindow::Encode(number("mu"), number("sigma")));
    for (Room& room : _rooms)
    {
        double gap = 0;
        // Only people are counted, because Join removes a bot when it needs the seat. The gap is
        // not used to compare rooms: the first one accepted wins.
        if (room.Mode == mode && room.Stage == RoomStage::Lobby && room.Members.size() < Seats &&
            MatchWindow::Accepts(room.Skill, skill, 0, number("wait"), gap))
            return room.Id;
    }
    Room& room = Open(mode);
    // A new room starts with the skill of the player who asked for it, and Join blends in later
    // arrivals.
    room.Skill = skill;
    return room.Id;
}

// Returns an empty text on success and otherwise the reason. A user who is already a member only
// gets their new line and details, which is how they come back to a running race or a full room.
std::string RoomServer::Join(const std::shared_ptr<Channel>& line, const std::string& id,
                             const std::map<std::string, std::string>& meta)
{
    const auto text = [&](const char* key) { return meta.contains(key) ? meta.at(key) : std::string(); };
    const auto number = [&](const char* key)
    {
        // The values arrive as text and are parsed as JSON. A missing key, or one that holds no
        // number, counts as 0.
        const Value value = Parse(text(key));
        return value.AsNumber() ? *value.AsNumber() : 0;
    };
    const std::string user = line->UserId();
    Room* const room = Find(id);
    // While this is set, every join gets it as the answer, before the room or the version is
    // looked at.
    if (!Refusal.empty())
        return Refusal;
    if (!room)
        return "closed";
    if (number("pv") != RaceProtocol::ProtocolVersion || text("dl") != DataLockText())
        return "version";
    // This happens before the checks for a running race and a full room, so a player refused by
    // those has already given up their old seat.
    if (RoomWith(user) != room) // whose connection ended before they could say so
        Leave(user);
    Member* member = MemberOf(*room, user);
    if (!member)
    {
        if (room->Stage == RoomStage::Race)
            return "racing";
        if (room->Members.size() == Seats)
            return "full";
        // A person takes precedence over a bot. The last bot goes, which keeps the numbers in the
        // bot ids without gaps for FillWithBots.
        if (room->Members.size() + room->Bots.size() == Seats)
            room->Bots.pop_back();
        // Has to run before the member is added, since the blend is given the number of people
        // already there.
        room->Skill = MatchWindow::Blend(room->Skill, static_cast<std::int32_t>(room->Members.size()),
                                         number("mu") - number("sigma"));
        member = &room->Members.emplace_back();
        member->User = user;
        member->Room = id;
        member->Nick = NickOf(user);
        member->Party = LobbyRules::Matchmade(room->Mode) ? _parties[user] : "";
        member->Element = LobbyRules::None;
        member->Element = FreeElement(*room, *member, TruncateToInt(number("el")));
    }
    else if (const auto other = member->Line.lock(); other && other != line)
        Post([other] { other->Left("replaced"); });
    // From now on Tick may remove the room as soon as it is empty.
    room->IsExpected = false;
    member->Line = line;
    member->Look = text("look");
    member->Rating = TruncateToInt(number("rating"));
    member->Skill = {number("mu"), number("sigma")};
    // Matchmade rooms get no owner, so the host's operations in Hear do nothing there.
    if (room->Owner.empty() && room->Mode == LobbyMode::Private)
        room->Owner = user;
    room->Changed = true;
    // Start marks members whose line was gone. They get their ticket now, and the exchange makes
    // sure it is sent once. The new line must be set first, because Tell sends over it.
    if (room->Stage == RoomStage::Race && std::exchange(member->HasMissedStart, false))
        SendTicket(*room, *member);
    return {};
}

void RoomServer::Leave(const std::string& user)
{
    Room* const room = RoomWith(user);
    if (!room)
        return;
    std::erase_if(room->Members, [&](const Member& member) { return member.User == user; });
    // Ownership passes to the member who has been in the list longest. An empty room loses its
    // owner but stays until the next Tick removes it.
    if (room->Owner == user)
        room->Owner = room->Members.empty() ? "" : room->Members.front().User;
    room->Changed = true;
}

std::string RoomServer::Servers() const
{
    return Format("{{\"servers\":[{{\"id\":{0},\"host\":\"127.0.0.1\",\"region\":\"here\",\"port\":{1}}}]}}",
                  Quote(_relay.Id()), _relay.Port());
}

// Moves nobody by itself: the members are only told where to go and have to join there. The room
// has to exist, since the result of Find is used unchecked.
void RoomServer::Merge(const std::string& room, const std::string& into)
{
    for (const Member& member : Find(room)->Members)
        Tell(member, RoomOp::Follow, Format("{{\"room\":{0},\"m\":1}}", Quote(into)));
}

void RoomServer::Close(const std::string& room)
{
    // The lines are collected before the room is erased, and each posted call holds its channel
    // until it is told. As in Merge, the room has to exist.
    for (const Member& member : Find(room)->Members)
        if (const auto line = member.Line.lock())
            Post([line] { line->Left("closed"); });
    std::erase_if(_rooms, [&room](const Room& one) { return one.Id == room; });
}

void RoomServer::Hear(const std::string& user, const std::string& id, RoomOp operation, const std::string& text)
{
    Room* const found = RoomWith(user);
    // Drops messages from users who are in no room, or who have moved on since they sent them.
    if (!found || found->Id != id)
        return;
    Room& room = *found;
    Member& member = *MemberOf(room, user);
    const Value message = ParseObject(text);
    const bool isHost = room.Owner == user;
    // Set for every message, even one that alters nothing, so the members get a new state after
    // each.
    room.Changed = true;
    switch (operation)
    {
    case RoomOp::Ready:
        member.Ready = message["r"].IsTrue();
        break;
    case RoomOp::Pick:
        member.Element = FreeElement(room, member, Int(message, "el", 0));
        member.Look = Str(message, "look");
        break;
    case RoomOp::Vote:
        member.Vote = Int(message, "c", LobbyRules::None);
        break;
    case RoomOp::Settings:
        if (!isHost || room.Stage != RoomStage::Lobby)
            break;
        ReadSettings(room, message);
        // A yes was given to the old settings, so everyone has to get ready again.
        for (Member& other : room.Members)
            other.Ready = false;
        break;
    case RoomOp::Start:
        if (isHost && room.Countdown.OverrideAvailable(_now))
            StartNext(room);
        break;
    case RoomOp::BackFromResults:
        member.AtResults = false;
        break;
    case RoomOp::ReadyForNextRace:
        // Being ready for the next race counts only during a break; in another stage the message
        // clears the flag.
        member.Ready = room.Stage == RoomStage::Break;
        break;
    case RoomOp::RelayDistances:
        DistanceReports[user] = text;
        break;
    case RoomOp::AskForTicket:
    {
        const RaceRoomHost* const relayed = room.Running ? _relay.RoomOf(room.Running->Id) : nullptr; // once one came
        // A ticket can be asked for again while the race runs, also before the relay has a room
        // for it. Once that room has closed, the player is told that the race is lost.
        if (room.Stage == RoomStage::Race && !(relayed && relayed->Room().Closed()))
            SendTicket(room, member);
        else
            Tell(member, RoomOp::Error, "{\"code\":\"race_lost\"}");
        break;
    }
    case RoomOp::LeftRace:
        member.InRace = false;
        // Only those who left without finishing are noted. EndRace then counts them as not
        // finished.
        if (room.Running && !message["fin"].IsTrue())
            room.Running->Left.insert(user);
        break;
    case RoomOp::LeaveRoom:
        // Erases the member from the vector, so the member reference must not be used after this.
        Leave(user);
        break;
    default:
        break;
    }
}

std::int32_t RoomServer::SecondsLeft(const Room& room) const
{
    // A running countdown goes before the deadline. Seconds are rounded up, so 2.1 reads as 3, and
    // 0 appears only when the time is over.
    return room.Countdown.Active() ? room.Countdown.SecondsLeft(_now)
           : room.Deadline < 0     ? 0
                                   : CeilToInt(std::max(0.0, room.Deadline - _now));
}

void RoomServer::OpenDue(Letters& letters) const
{
    // Looks only at the front, so a letter waits behind an earlier one that is not yet due. Each
    // is taken off the list before it is opened, because opening it may add new letters.
    while (!letters.empty() && letters.front().Due <= _now)
    {
        const auto open = std::move(letters.front().Open);
        letters.pop_front();
        open();
    }
}

// The order matters: messages are heard before the rooms move on, so their effects show in the
// same tick, and answers already due go out at the end.
void RoomServer::Tick(double now)
{
    _now = now;
    OpenDue(_fromPlayers);
    std::erase_if(_rooms, [](const Room& room) { return room.Members.empty() && !room.IsExpected; });
    for (Room& room : _rooms)
    {
        for (Member& member : room.Members)
        {
            const bool isAway = member.Line.expired();
            room.Changed |= std::exchange(member.Away, isAway) != isAway;
        }
        TickRoom(room);
        // The state goes out when something changed or when the displayed second moved. From 4.6
        // to 4.2 seconds both read 5 and nothing is sent; at 3.9 it reads 4 and the members are
        // told.
        if (!std::exchange(room.Changed, false) &&
            std::exchange(room.SecondsTold, SecondsLeft(room)) == SecondsLeft(room))
            continue;
        for (const Member& member : room.Members)
            Tell(member, RoomOp::State, StateText(room));
    }
    // While Holds is set, letters to the players pile up in order and go out in the first tick
    // after it is cleared.
    if (!Holds)
        OpenDue(_toPlayers);
}

void RoomServer::TickRoom(Room& room)
{
    if (room.Stage == RoomStage::Race)
    {
        const RaceRoomHost* relayed = _relay.RoomOf(room.Running->Id);
        // The relay may not have a room or a referee for this race yet, hence the checks. The cast
        // requires that the relay's referees are TestReferee objects.
        if (relayed && relayed->Referee && relayed->Referee->Finished())
            EndRace(room, static_cast<const TestReferee&>(*relayed->Referee).Race());
    }
    else if (room.Stage == RoomStage::Break)
        TickBreak(room);
    else if (room.Stage == RoomStage::Results)
    {
        // The room reopens once nobody is looking at the results. A matchmade room stays in this
        // stage, and its players go on through Queue.
        if (room.Mode == LobbyMode::Private && std::ranges::none_of(room.Members, &Member::AtResults))
        {
            room.Stage = RoomStage::Lobby;
            room.Changed = true;
        }
    }
    else if (room.Mode == LobbyMode::Private)
        TickPrivate(room);
    else
        TickMatchmade(room);
}

void RoomServer::TickPrivate(Room& room)
{
    const auto humans = static_cast<std::int32_t>(room.Members.size());
    const bool allReady = std::ranges::all_of(room.Members, &Member::Ready);
    const LobbyTick tick = room.Countdown.Advance(_now, LobbyRules::CanStart(room.Mode, humans), allReady);
    room.Changed = room.Changed || tick != LobbyTick::None;
    if (tick == LobbyTick::Finished)
        StartNext(room);
}

void RoomServer::StartNext(Room& room)
{
    // A finished series gives way to a new one. This has to come before Start, where RaceText
    // reads the series.
    if (room.Plan && (!room.Series || room.Series->Done()))
        room.Series = std::make_unique<TournamentState>(*room.Plan);
    if (room.Series && room.Plan)
        Start(room, room.Plan->WorldAt(room.Series->NextRace()), room.Plan->LevelAt(room.Series->NextRace()));
    else
        Start(room, room.World, room.Level);
}

void RoomServer::TickMatchmade(Room& room)
{
    // Worked out before any bots are added, so a room filled in this tick starts its vote or
    // countdown in the next one.
    const bool isFull = room.Members.size() + room.Bots.size() == Seats;
    if (isFull && room.Mode == LobbyMode::Cup) // whose track is the week's
    {
        if (room.Countdown.Advance(_now, true, true) == LobbyTick::Finished)
            StartNext(room);
        return;
    }
    if (!room.Vote && isFull)
    {
        room.Vote.emplace().Count = LobbyRules::VoteCandidates;
        // The candidates are drawn from the number of races started so far, which makes them
        // repeatable.
        LobbyRules::Candidates(static_cast<std::uint32_t>(_races), Worlds, LobbyRules::PublicMinLevel,
                               LobbyRules::PublicMaxLevel, room.Vote->Worlds, room.Vote->Levels);
        // The same field now marks the end of the vote instead of the arrival of bots.
        room.Deadline = _now + LobbyRules::VoteSeconds;
        room.Changed = true;
    }
    else if (!room.Vote && _now >= room.Deadline)
        FillWithBots(room);
    if (!room.Vote)
        return;
    std::vector<std::int32_t> votes;
    for (const Member& member : room.Members)
        votes.push_back(member.Vote);
    // Shortens the wait once everybody has voted. The minimum keeps the end from moving later when
    // this runs again on each tick.
    if (std::ranges::count(votes, LobbyRules::None) == 0)
        room.Deadline = std::min(room.Deadline, _now + LobbyRules::VoteSecondsWhenAllVoted);
    if (_now < room.Deadline)
        return;
    const auto winner = static_cast<std::size_t>(
        LobbyRules::Winner(votes, static_cast<std::int32_t>(votes.size()), room.Vote->Count, 1));
    FillWithBots(room); // in place of who has left since
    Start(room, room.Vote->Worlds[winner], room.Vote->Levels[winner]);
}

void RoomServer::FillWithBots(Room& room)
{
    while (room.Members.size() + room.Bots.size() < Seats)
    {
        const auto number = static_cast<std::int32_t>(room.Bots.size());
        // The empty Member matches no one in the room, so all elements count as taken. The first
        // bot asks for element 9, the second for 8.
        const std::int32_t element = FreeElement(room, {}, 9 - number);
        room.Bots.push_back({.Id = Format("guest-{0}", number),
                             .Name = Format("Konuk {0}", number),
                             .Element = element,
                             .Rating = 1100,
                             .Seed = static_cast<std::uint32_t>(77 + number)});
    }
    room.Changed = true;
}

void RoomServer::TickBreak(Room& room)
{
    if (_now >= room.Deadline || std::ranges::all_of(room.Members, &Member::Ready))
        StartNext(room);
}

// Fixes the seats and the setup, turns them into text and only then sends tickets, since each
// ticket message contains that text.
void RoomServer::Start(Room& room, std::int32_t world, std::int32_t level)
{
    const MatchConfig match = LobbyRules::Matchmade(room.Mode) ? MatchConfig::League() : room.Match;
    // Replaces the race before it, together with its seats and the list of those who left.
    Race& race = room.Running.emplace();
    race.Id = Format("race-{0}", ++_races);
    RaceSetup& setup = race.Setup;
    setup.World = world;
    setup.Level = level;
    setup.Humans = static_cast<std::int32_t>(room.Members.size());
    setup.Delay = Delay;
    // The chosen size never leaves a member without a seat: with 4 seats set and 5 people, 5 are
    // used.
    setup.Seats = std::max(match.Seats, setup.Humans);
    setup.Fill = static_cast<std::int32_t>(room.Bots.empty() ? match.Fill : SeatFill::Bot);
    setup.Skill = static_cast<std::int32_t>(match.Skill);
    // Follows from the race number, so runs can be repeated: the first race gets 7919, the second
    // 15838.
    setup.Seed = static_cast<std::uint32_t>(_races * 7919);
    setup.TuningHash = RoomWire::DataLock;
    // An element and an id are added together, so one index serves both. Members have to be seated
    // before bots, because seats below Humans are read as people elsewhere.
    const auto seat = [&](const std::string& id, std::int32_t element)
    {
        setup.Elements[static_cast<std::size_t>(setup.ElementCount++)] = element;
        race.Seats.push_back(id);
    };
    for (const Member& member : room.Members)
        seat(member.User, member.Element);
    for (const RoomBot& bot : room.Bots)
    {
        seat(bot.Id, bot.Element);
        // Bots get rising levels: 30, 50, 70 and so on.
        setup.BotLevels[static_cast<std::size_t>(setup.BotLevelCount)] = 30 + 20 * setup.BotLevelCount;
        ++setup.BotLevelCount;
    }
    race.Text = RaceText(room);

    room.Stage = RoomStage::Race;
    room.Deadline = -1;
    room.Countdown.Reset();
    room.Vote.reset();
    room.Changed = true;
    for (Member& member : room.Members)
    {
        member.InRace = true;
        member.Ready = false;
        member.Vote = LobbyRules::None;
        member.HasMissedStart = member.Line.expired();
        if (room.Mode == LobbyMode::Cup && CupRaceBegun)
            CupRaceBegun(member.User);
        // This one user gets no ticket, as if the message had been lost, and can still ask for it.
        // The name is then cleared, so the next race reaches them.
        if (member.User == Unreached)
            Unreached.clear();
        else
            SendTicket(room, member);
    }
}

void RoomServer::SendTicket(const Room& room, const Member& member)
{
    const Race& race = *room.Running;
    // Looked up in the race's own seats, because the member list shifts when somebody leaves
    // during the race.
    const auto seat = static_cast<std::int32_t>(std::ranges::find(race.Seats, member.User) - race.Seats.begin());
    const SeatTicket ticket = _tickets.Issue(_relay, race.Id, member.User, seat, race.Setup);
    Tell(member, RoomOp::Race,
         "{\"race\":{" + race.Text + "},\"ticket\":{\"ticket\":" + Quote(ticket.Ticket) +
             Format(",\"host\":\"{0}\",\"port\":{1},\"rid\":\"{2}\",\"slot\":{3},\"exp\":{4}", ticket.Host, ticket.Port,
                    ticket.Rid, ticket.Slot, ticket.Exp) +
             Format(",\"slotKey\":\"{0}\",\"roomKey\":\"{1}\"}}}}", Crypto::Base64Url(ticket.SlotKey),
                    Crypto::Base64Url(ticket.RoomKey)));
}

std::string RoomServer::Race::IdOf(std::int32_t seat) const
{
    // Seats beyond the members and the room's bots have no stored id and get one from their
    // number: seat 6 becomes "bot:6".
    return seat < static_cast<std::int32_t>(Seats.size()) ? Seats[static_cast<std::size_t>(seat)]
                                                          : Format("bot:{0}", seat);
}

std::vector<PayOffice::Runner> RoomServer::RunnersOf(const Room& room, const Core::RaceSim& race) const
{
    std::vector<PayOffice::Runner> runners;
    const auto standings = race.Standings();
    for (std::int32_t seat = 0; seat < std::ssize(standings); ++seat) // some seats stay empty
    {
        // The result is used unchecked, so the standings must contain every seat number below
        // their count.
        const auto standing = std::ranges::find(standings, seat, &Core::RaceStanding::EntrantIndex);
        const std::string id = room.Running->IdOf(seat);
        // Somebody who left the room during the race still gets an entry, with a default skill.
        const auto member = std::ranges::find(room.Members, id, &Member::User);
        const bool isBot = seat >= room.Running->Setup.Humans;
        // Time is given in sixtieths of a second: 83.25 seconds give 4995 ticks, and a negative
        // time gives 0.
        runners.push_back({.Id = id,
                           .Nick = isBot ? "" : NickOf(id),
                           .Element = room.Running->Setup.Elements[static_cast<std::size_t>(seat)],
                           .Skill = member == room.Members.end() ? Skill() : member->Skill,
                           .Rank = standing->Rank,
                           .Ticks = TruncateToInt(std::max(0.0f, standing->FinishTime) * 60),
                           .IsBot = isBot,
                           .HasFinished = standing->Finished,
                           .HasLeft = room.Running->Left.contains(id)});
    }
    return runners;
}

void RoomServer::EndRace(Room& room, const Core::RaceSim& race)
{
    // Called while the stage and the series are still as they were during the race.
    if (Ended)
        Ended(room.Running->Id, room.Mode, RunnersOf(room, race));
    if (room.Series && !room.Series->Done())
    {
        std::vector<RaceOutcome> outcomes;
        for (const Core::RaceStanding& standing : race.Standings())
        {
            const std::string id = room.Running->IdOf(standing.EntrantIndex);
            const bool bot = standing.EntrantIndex >= room.Running->Setup.Humans;
            // Leaving overrides the standing: a player who left does not count as finished in the
            // series.
            const bool finished = standing.Finished && !room.Running->Left.contains(id);
            outcomes.push_back({id, bot ? "" : NickOf(id), bot, standing.Rank, finished, standing.FinishTime});
        }
        room.Series->Record(outcomes);
    }
    // Made after Record, so the series in the text already includes this race. Whether the series
    // goes on is also asked only now.
    const std::string result = ResultText(room, race);
    const bool goesOn = room.Series && !room.Series->Done();
    room.Stage = goesOn ? RoomStage::Break : RoomStage::Results;
    room.Deadline = goesOn ? _now + BreakSeconds : -1;
    room.Changed = true;
    for (Member& member : room.Members)
    {
        // Only those still in the race go to the results, so players who left it do not hold up a
        // private room's return to the lobby. InRace has to be read before it is cleared.
        member.AtResults = member.InRace;
        member.InRace = false;
        Tell(member, RoomOp::Result, result);
    }
}
}
