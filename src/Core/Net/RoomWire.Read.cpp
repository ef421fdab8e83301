#include "Core/Net/RoomWire.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <set>

#include "Base/Text.h"
#include "Core/Meta/Save/MiniJson.h"
#include "Core/Net/LobbyRules.h"
#include "Core/Net/RaceTicket.h"
#include "Core/Net/Rating.h"
#include "Core/Race/ElementAssignment.h"

namespace Tornik::Core::Net
{
namespace
{
using Meta::MiniJson::ParseObject;
using Meta::MiniJson::Str;
using Meta::MiniJson::Value;

constexpr std::int64_t MaxUint32 = std::numeric_limits<std::uint32_t>::max();
constexpr std::int64_t MaxInt32 = std::numeric_limits<std::int32_t>::max();

bool IsWhole(const Value& value, std::int64_t low, std::int64_t high)
{
    const double* number = value.AsNumber();
    return number && *number >= static_cast<double>(low) && *number <= static_cast<double>(high) &&
           *number == std::floor(*number);
}

std::int64_t Long(const Value& object, std::string_view key, std::int64_t low, std::int64_t high, std::int64_t fallback)
{
    const Value& value = object[key];
    return IsWhole(value, low, high) ? std::min(static_cast<std::int64_t>(std::min(*value.AsNumber(), 9.2e18)), high)
                                     : fallback;
}

std::int32_t Int(const Value& object, std::string_view key, std::int32_t low, std::int32_t high, std::int32_t fallback)
{
    return static_cast<std::int32_t>(Long(object, key, low, high, fallback));
}

std::string NameOr(std::string name)
{
    return name.empty() ? "?" : name;
}

// Lists of an exact length; none when an entry is off.
std::optional<std::vector<std::string>> Strings(const Value& object, std::string_view key, std::size_t count)
{
    const Value& list = object[key];
    if (!list.IsList() || list.Items().size() != count)
        return {};
    std::vector<std::string> texts;
    for (const Value& item : list.Items())
    {
        if (!item.AsText() || Text::Length16(*item.AsText()) > RoomWire::MaxLookChars)
            return {};
        texts.push_back(*item.AsText());
    }
    return texts;
}

template <typename Number = std::int32_t>
std::optional<std::vector<Number>> Numbers(const Value& object, std::string_view key, std::size_t count,
                                           std::int64_t low, std::int64_t high)
{
    const Value& list = object[key];
    if (!list.IsList() || list.Items().size() != count)
        return {};
    std::vector<Number> numbers;
    for (const Value& item : list.Items())
    {
        if (!IsWhole(item, low, high))
            return {};
        numbers.push_back(static_cast<Number>(*item.AsNumber()));
    }
    return numbers;
}

Modes::LobbyMode ModeOf(std::string_view text)
{
    return text == "pub" ? Modes::LobbyMode::Public : text == "cup" ? Modes::LobbyMode::Cup : Modes::LobbyMode::Private;
}

std::optional<RoomStage> StageOf(std::string_view text)
{
    static constexpr std::string_view names[] = {"lobby", "race", "post", "break"};
    const auto found = std::ranges::find(names, text);
    if (found == std::end(names))
        return {};
    return static_cast<RoomStage>(found - names);
}

Modes::MatchConfig MatchOf(const Value& object)
{
    return Modes::MatchConfig::Friendly(Int(object, "n", 2, 8, 4),
                                        static_cast<Modes::SeatFill>(Int(object, "f", 0, 1, 0)),
                                        static_cast<Modes::BotSkill>(Int(object, "k", 0, 2, 1)));
}

std::optional<Modes::TournamentPlan> PlanOf(const Value& value)
{
    const std::size_t races = value["worlds"].Items().size();
    if (races < 1 || races > static_cast<std::size_t>(Modes::TournamentPlan::MaxRaces))
        return {};
    const auto worlds = Numbers(value, "worlds", races, 0, 255);
    const auto levels = Numbers(value, "levels", races, 1, 255);
    if (!worlds || !levels)
        return {};
    return Modes::TournamentPlan::Of(static_cast<Modes::TrackPick>(Int(value, "pick", 0, 2, 2)), *worlds, *levels);
}

std::optional<VoteInfo> VoteOf(const Value& value, const RoomSnapshot& room)
{
    const std::size_t given = value["w"].Items().size();
    const auto worlds = Numbers(value, "w", given, 0, 255);
    const auto levels = Numbers(value, "l", given, 1, 255);
    if (given == 0 || !worlds || !levels)
        return {};
    VoteInfo vote;
    const std::size_t count = std::min(given, VoteInfo::MaxCandidates);
    vote.Count = static_cast<std::int32_t>(count);
    vote.SecondsLeft = Int(value, "left", 0, 600, 0);
    std::copy_n(worlds->begin(), count, vote.Worlds.begin());
    std::copy_n(levels->begin(), count, vote.Levels.begin());

    std::size_t seat = 0;
    const auto take = [&](const std::string& id)
    {
        if (seat < VoteInfo::Seats)
            vote.Votes[seat++] = Int(value["votes"], id, 0, vote.Count - 1, -1);
    };
    for (const RoomMember& member : room.Members)
        take(member.Uid);
    for (const RoomBot& bot : room.Bots)
        take(bot.Id);
    return vote;
}

std::optional<Modes::SeriesInfo> SeriesOf(const Value& value)
{
    constexpr std::size_t maxRows = 16;
    constexpr std::size_t maxPlaces = 10;
    const auto plan = PlanOf(value["plan"]);
    if (!plan || !value["rows"].IsList() || value["rows"].Items().size() > maxRows)
        return {};
    Modes::SeriesInfo series;
    series.Plan = *plan;
    series.PlayedRaces = Int(value, "played", 0, 10, 0);
    std::size_t races = 0;
    for (const Value& item : value["rows"].Items())
    {
        Modes::TournamentRow& row = series.Rows.emplace_back();
        row.Id = Str(item, "id");
        if (row.Id.empty())
            return {};
        row.Name = Str(item, "name");
        row.Bot = item["bot"].IsTrue();
        row.Points = Int(item, "points", 0, 100000, 0);
        row.Wins = Int(item, "wins", 0, 1000, 0);
        row.Races = Int(item, "races", 0, 1000, 0);
        row.Seconds = static_cast<float>(Int(item, "ms", 0, MaxInt32, 0)) / 1000.0f;
        for (const Value& place : item["pos"].Items())
        {
            const double* number = place.AsNumber();
            if (row.Places.size() < maxPlaces)
                row.Places.push_back(number && *number >= 1 && *number <= 8 ? static_cast<std::int32_t>(*number) : 0);
        }
        races = std::max(races, row.Places.size());
    }
    for (Modes::TournamentRow& row : series.Rows)
        row.Places.resize(races);
    return series;
}

bool ReadMembers(const Value& list, RoomSnapshot& room)
{
    for (const Value& item : list.Items())
    {
        RoomMember& member = room.Members.emplace_back();
        member.Uid = Str(item, "uid");
        member.Name = NameOr(Str(item, "name"));
        member.Look = Str(item, "look");
        member.Party = Str(item, "party");
        const std::int32_t element = Int(item, "el", -1, 255, -1);
        member.Element = element < ElementAssignment::Count ? element : -1;
        member.Rating = Int(item, "rating", 0, 65535, 0);
        member.Ready = item["ready"].IsTrue();
        member.Away = item["away"].IsTrue();
        member.AtResults = item["res"].IsTrue();
        member.InRace = item["race"].IsTrue();
        member.Clan = Clan::ClanCodec::Badge(item["clan"]);
        if (member.Uid.empty() || Text::Length16(member.Look) > RoomWire::MaxLookChars)
            return false;
    }
    return true;
}

bool ReadBots(const Value& list, RoomSnapshot& room)
{
    std::set<std::string> ids;
    for (const RoomMember& member : room.Members)
        ids.insert(member.Uid);
    for (const Value& item : list.Items())
    {
        RoomBot& bot = room.Bots.emplace_back();
        bot.Id = Str(item, "id");
        bot.Name = NameOr(Str(item, "name"));
        bot.Element = Int(item, "el", 0, ElementAssignment::Count - 1, 0);
        bot.Rating = Int(item, "rating", 0, 65535, 0);
        bot.Seed = static_cast<std::uint32_t>(Long(item, "seed", 0, MaxUint32, 0));
        if (bot.Id.empty() || !ids.insert(bot.Id).second)
            return false;
    }
    return true;
}

std::optional<SeatTicket> TicketOf(const Value& value, std::int32_t humans)
{
    constexpr int longestTicket = 1200;
    SeatTicket ticket;
    ticket.Ticket = Str(value, "ticket");
    ticket.Host = Str(value, "host");
    ticket.Rid = Str(value, "rid");
    ticket.Port = Int(value, "port", 0, 65535, 0);
    ticket.Slot = Int(value, "slot", -1, 3, -1);
    ticket.Exp = Long(value, "exp", 0, std::numeric_limits<std::int64_t>::max(), 0);
    const auto readKey = [&](const char* name, RaceProtocol::Key& key)
    {
        const auto bytes = RaceTicket::FromBase64Url(Str(value, name));
        if (!bytes || bytes->size() != key.size())
            return false;
        std::ranges::copy(*bytes, key.begin());
        return true;
    };
    if (ticket.Ticket.empty() || Text::Length16(ticket.Ticket) > longestTicket || !RoomWire::ValidHost(ticket.Host) ||
        ticket.Port < 1 || !RaceTicket::Id(ticket.Rid) || ticket.Slot < 0 || ticket.Slot >= humans ||
        !readKey("slotKey", ticket.SlotKey) || !readKey("roomKey", ticket.RoomKey))
        return {};
    return ticket;
}

// Fills the human seats; false when one is off.
bool ReadHumans(const Value& race, StartInfo& start, std::vector<std::string>& looks)
{
    const auto humans = static_cast<std::size_t>(start.PlayerCount);
    const auto ids = Strings(race, "ids", humans);
    const auto names = Strings(race, "names", humans);
    const auto texts = Strings(race, "looks", humans);
    const auto parties = Numbers(race, "parties", humans, 0, LobbyRules::MaxPlayers);
    const auto& skills = race["skills"].Items();
    if (!ids || !names || !texts || !parties || skills.size() != humans)
        return false;
    for (std::size_t seat = 0; seat < humans; ++seat)
    {
        const auto& skill = skills[seat].Items();
        if (!RaceTicket::Id((*ids)[seat]) || skill.size() != 3 ||
            !std::ranges::all_of(skill, [](const Value& v) { return v.AsNumber(); }))
            return false;
        const Skill read = {*skill[0].AsNumber(), *skill[1].AsNumber()};
        if (!std::isfinite(read.Mu) || !std::isfinite(read.Sigma) || read.Sigma <= 0)
            return false;
        start.Ids[seat] = (*ids)[seat];
        start.Names[seat] = NameOr((*names)[seat]);
        start.Parties[seat] = (*parties)[seat];
        start.Skills[seat] = read;
        start.SkillKnown[seat] = *skill[2].AsNumber() == 1;
    }
    looks = *texts;
    return true;
}

// The bots that pose as players, if there are any. They sit behind the humans and fill the race.
bool ReadHiddenBots(const Value& race, StartInfo& start, const std::vector<std::int32_t>& elements)
{
    const auto humans = static_cast<std::size_t>(start.PlayerCount);
    const std::size_t bots = elements.size() - humans;
    if (bots == 0)
        return true;
    const auto levels = Numbers(race, "b", bots, 0, 100);
    const auto names = Strings(race, "bn", bots);
    const auto ratings = Numbers(race, "br", bots, 0, 100000);
    const auto seeds = Numbers<std::uint32_t>(race, "bs", bots, 0, MaxUint32);
    const std::int32_t seats = Int(race, "n", 0, 8, 0);
    if (!levels || !names || !ratings || !seeds || start.Match.Fill != Modes::SeatFill::Bot ||
        static_cast<std::int32_t>(elements.size()) != seats)
        return false;
    start.Match.BotLevels = *levels;
    start.Match.BotElements.emplace(elements.begin() + start.PlayerCount, elements.end());
    for (std::size_t bot = 0; bot < bots; ++bot)
    {
        start.BotNames[bot] = NameOr((*names)[bot]);
        start.BotRatings[bot] = (*ratings)[bot];
        start.BotSeeds[bot] = (*seeds)[bot];
    }
    return true;
}
}

std::optional<RoomSnapshot> RoomWire::ParseState(std::string_view json)
{
    constexpr std::size_t seats = LobbyRules::MaxPlayers;
    const Value state = ParseObject(json);
    const Value& members = state["members"];
    if (!members.IsList() || members.Items().size() > seats)
        return {};
    RoomSnapshot room;
    room.Mode = ModeOf(Str(state, "t"));
    room.Owner = Str(state, "owner");
    room.CupLeague = Int(state, "lg", -1, Rating::LeagueCount - 1, -1);
    room.Countdown = Int(state, "cd", 0, 600, 0);
    room.Override = state["override"].IsTrue();
    room.Pending = state["pending"].IsTrue();
    room.Fill = Int(state, "fill", -1, 600, -1);
    const auto stage = StageOf(Str(state, "st"));
    if (!stage || !ReadMembers(members, room) || members.Items().size() + state["bots"].Items().size() > seats ||
        !ReadBots(state["bots"], room))
        return {};

    room.Stage = *stage;
    room.World = Int(state["track"], "w", 0, 255, 0);
    room.Level = Int(state["track"], "l", 1, 255, 1);
    if (state["match"].IsObject())
        room.Match = MatchOf(state["match"]);
    room.Plan = PlanOf(state["plan"]);
    room.Vote = VoteOf(state["vote"], room);
    if (state["series"].IsObject())
    {
        room.Series = SeriesOf(state["series"]);
        if (!room.Series)
            return {};
    }
    room.RaceRid = Str(state["race"], "rid");
    if (room.Mode == Modes::LobbyMode::Private)
        room.Clan = Clan::ClanCodec::Head(state["clan"]);
    return room;
}

std::optional<RoomRace> RoomWire::ParseRace(std::string_view json)
{
    const Value message = ParseObject(json);
    const Value& race = message["race"];
    RoomRace result;
    StartInfo& start = result.Start;
    start.PlayerCount = Int(race, "h", 0, LobbyRules::MaxPlayers, 0);
    const std::size_t seats = static_cast<std::size_t>(start.PlayerCount) + race["b"].Items().size();
    if (!race.IsObject() || !message["ticket"].IsObject() || start.PlayerCount < 1 || seats > StartInfo::MaxSeats)
        return {};

    start.World = Int(race, "w", -1, 255, -1);
    start.Level = Int(race, "l", -1, 255, -1);
    start.Seed = static_cast<std::uint32_t>(Long(race, "s", 0, MaxUint32, 0));
    start.Delay = Int(race, "d", 0, 12, 0);
    start.Match = MatchOf(race);
    const auto elements = Numbers(race, "e", seats, 0, ElementAssignment::Count - 1);
    if (start.World < 0 || start.Level < 1 || start.Delay < 1 ||
        Int(race, "n", 0, 8, 0) < std::max(start.PlayerCount, 2) || !elements ||
        !ReadHumans(race, start, result.Looks) || !ReadHiddenBots(race, start, *elements))
        return {};
    std::ranges::copy(*elements, start.Elements.begin());

    auto ticket = TicketOf(message["ticket"], start.PlayerCount);
    if (!ticket)
        return {};
    result.Ticket = std::move(*ticket);
    start.ServerHost = result.Ticket.Host;
    start.ServerPort = result.Ticket.Port;
    start.Key = result.Ticket.RoomKey;
    result.Mode = ModeOf(Str(race, "mode"));
    result.SeriesRace = Int(race, "series", -1, 10, -1);
    result.Tuning = static_cast<std::uint32_t>(Long(race, "t", 0, MaxUint32, 0));
    result.Clans = Clan::ClanCodec::Badges(race["clans"], start.PlayerCount);
    return result;
}

std::optional<RoomResult> RoomWire::ParseResult(std::string_view json)
{
    constexpr std::int32_t seats = 8;
    const Value message = ParseObject(json);
    const Value& entrants = message["entrants"];
    RoomResult result;
    result.Rid = Str(message, "rid");
    result.Void = message["void"].IsTrue();
    if (!entrants.IsList() || entrants.Items().size() > static_cast<std::size_t>(seats) || !RaceTicket::Id(result.Rid))
        return {};
    for (const Value& item : entrants.Items())
    {
        RoomEntrant& entrant = result.Entrants.emplace_back();
        entrant.Slot = Int(item, "slot", 0, 7, 0);
        entrant.Rank = Int(item, "rank", -1, 8, -1);
        entrant.Ms = Int(item, "ms", 0, MaxInt32, 0);
        entrant.Id = Str(item, "id");
        entrant.Bot = item["bot"].IsTrue();
        entrant.Finished = item["fin"].IsTrue();
        entrant.Counted = item["counted"].IsTrue();
        entrant.Left = item["left"].IsTrue();
        if (entrant.Id.empty())
            return {};
    }
    if (message["series"].IsObject())
    {
        result.Series = SeriesOf(message["series"]);
        if (!result.Series)
            return {};
    }
    result.Clans = Clan::ClanCodec::Badges(message["clans"], seats);
    result.ClanPoints = Clan::ClanCodec::Points(message["clan"]);
    return result;
}

std::string RoomWire::ParseError(std::string_view json)
{
    return Str(ParseObject(json), "code");
}
std::string RoomWire::ParseFollow(std::string_view json)
{
    return RoomId(Str(ParseObject(json), "room"));
}
bool RoomWire::ParseFollowMerge(std::string_view json)
{
    return Int(ParseObject(json), "m", 0, 1, 0) == 1;
}
std::string RoomWire::ParseRoomReply(std::string_view json)
{
    return ParseFollow(json);
}

bool RoomWire::ParseInviteReply(std::string_view json, std::string& reason)
{
    const Value reply = ParseObject(json);
    reason = Str(reply, "reason");
    return reply["ok"].IsTrue();
}

std::vector<RaceServerInfo> RoomWire::ParseServers(std::string_view json)
{
    constexpr std::size_t most = 16;
    std::vector<RaceServerInfo> servers;
    const Value reply = ParseObject(json);
    for (const Value& item : reply["servers"].Items())
    {
        RaceServerInfo server{Str(item, "id"), Str(item, "host"), Str(item, "region"), Int(item, "port", 0, 65535, 0)};
        if (servers.size() < most && RaceTicket::Id(server.Id) && ValidHost(server.Host) && server.Port > 0)
            servers.push_back(std::move(server));
    }
    return servers;
}

bool RoomWire::IsRoomId(std::string_view text)
{
    constexpr std::size_t idLength = 36; // a unique id, then the node that holds the room
    const auto allowed = [](char c)
    {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' || c == '.' ||
               c == '_';
    };
    return text.size() >= idLength + 2 && text.size() <= 101 && text[idLength] == '.' &&
           std::ranges::all_of(text, allowed);
}

std::string RoomWire::RoomId(std::string_view text)
{
    return IsRoomId(text) ? std::string(text) : std::string();
}

bool RoomWire::ValidHost(std::string_view text)
{
    const auto allowed = [](char c)
    {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' || c == '.' ||
               c == ':';
    };
    return !text.empty() && text.size() <= 253 && std::ranges::all_of(text, allowed);
}
}
