#include <algorithm>
#include <array>
#include <utility>

#include "Base/Dates.h"
#include "Base/Text.h"
#include "Core/Clan/ClanFlag.h"
#include "Core/Clan/ClanNames.h"
#include "Services/Backend/SocialOffice.h"

namespace Tornik::Tests
{
using namespace Core::Meta::MiniJson;

namespace
{
constexpr std::int64_t HourMs = 3'600'000;
constexpr std::int64_t LeaveMs = 24 * HourMs; // until the next clan
constexpr std::int64_t SayMs = 3000;
constexpr std::size_t MostMembers = 30;
constexpr std::int32_t MostRaces = 30; // of a member that count in a week
constexpr std::size_t Reactions = 5;

std::string Wait(const char* why, std::int64_t leftMs)
{
    return Body().Add("ok", false).Add("why", why).Add("left", leftMs);
}

std::string Ok()
{
    return Body().Add("ok", true);
}
std::string JsonList(const std::vector<std::string>& items)
{
    return "[" + Text::Join(items, ",") + "]";
}
}

SocialOffice::Clan* SocialOffice::ClanOf(const std::string& user)
{
    const auto clan = _clans.find(Of(user).Clan);
    return clan == _clans.end() ? nullptr : &clan->second;
}
SocialOffice::Clan* SocialOffice::ClanBy(const Value& body)
{
    const auto clan = _clans.find(Str(body, "cid"));
    return clan == _clans.end() ? nullptr : &clan->second;
}
bool SocialOffice::Leads(const Clan& clan, const std::string& user)
{
    return clan.Members.front() == user || clan.Deputies.contains(user);
}

std::string SocialOffice::ClanCard(const std::string& cid, const Clan& clan, const std::string& user)
{
    return Body()
        .Add("cid", cid)
        .Add("name", clan.Name)
        .Add("tag", clan.Tag)
        .Add("flag", clan.Flag)
        .Add("lang", clan.Lang)
        .Add("entry", clan.Entry)
        .Add("league", clan.League)
        .Add("count", clan.Members.size())
        .Add("asked", clan.Requests.contains(user))
        .Add("pin", clan.Pin);
}
std::string SocialOffice::ClanLine(const std::string& user)
{
    const Clan* clan = ClanOf(user);
    if (!clan)
        return {};
    return Body()
        .Add("cid", Of(user).Clan)
        .Add("tag", clan->Tag)
        .Add("flag", clan->Flag)
        .Add("name", clan->Name)
        .Add("count", clan->Members.size())
        .Add("rank", 1);
}

// A card of the feed; the others hear of it at once.
void SocialOffice::Write(const std::string& user, Clan& clan, Body card, bool isOff)
{
    const std::int64_t now = Dates::NowMs();
    if (!user.empty()) // else it's the clan itself that speaks
        card.Add("u", user).Add("nick", Of(user).Nick);
    card.Add("at", now);
    if (!isOff)
    {
        const Value raw = ParseObject(std::string(card));
        clan.Feed.push_back({now, user, card, Int(raw, "id", 0), Str(raw, "room"), {}});
    }
    if (isOff)
        card.Add("off", true);
    for (const std::string& member : clan.Members)
        if (member != user)
            _tell(member, 121, user, card);
}

std::string SocialOffice::Enter(const std::string& user, const std::string& cid)
{
    if (ClanOf(user))
        return No("member");
    if (const std::int64_t left = Of(user).LeftMs + LeaveMs - Dates::NowMs(); Of(user).LeftMs > 0 && left > 0)
        return Wait("cooldown", left);
    Clan& clan = _clans.at(cid);
    if (clan.Members.size() >= MostMembers)
        return No("full");
    clan.Members.push_back(user);
    clan.Requests.erase(user);
    clan.Invites.erase(user);
    Of(user).Clan = cid;
    Write(user, clan, Body().Add("k", "join").Add("id", ++_ids));
    return Body().Add("ok", true).Add("cid", cid);
}
void SocialOffice::Quit(const std::string& user)
{
    const std::string cid = std::exchange(Of(user).Clan, {});
    Of(user).LeftMs = Dates::NowMs();
    Clan& clan = _clans.at(cid);
    std::erase(clan.Members, user);
    clan.Deputies.erase(user);
    if (clan.Members.empty())
        _clans.erase(cid);
}

// ---- The week

void SocialOffice::CloseWeeks()
{
    const auto week = static_cast<std::int32_t>((Dates::NowMs() - _begunMs) / WeekMs);
    if (std::exchange(_week, week) == week)
        return;
    for (auto& [cid, clan] : _clans)
    {
        const std::int32_t level = ChestLevel(clan);
        for (const std::string& member : clan.Members)
            if (level > 0)
                Of(member).Chests.push_back(Body()
                                                .Add("week", week)
                                                .Add("lv", level)
                                                .Add("coins", 100 * level)
                                                .Add("p", clan.Points)
                                                .Add("k", clan.Races.size())
                                                .Add("mine", clan.Races.contains(member) ? clan.Races.at(member) : 0)
                                                .Add("cid", cid)
                                                .Add("name", clan.Name)
                                                .Add("why", clan.Races.contains(member) ? "" : "no_race")
                                                .Members());
        clan.Points = 0;
        clan.Races.clear();
    }
}

std::int32_t SocialOffice::ChestLevel(const Clan& clan) const
{
    return static_cast<std::int32_t>(
        std::ranges::count_if(ChestLevels, [&clan](std::int32_t points) { return points <= clan.Points; }));
}

std::int32_t SocialOffice::PointsLeft(const Clan& clan) const
{
    const auto next = std::ranges::upper_bound(ChestLevels, clan.Points);
    return next == ChestLevels.end() ? 0 : *next - clan.Points;
}

std::string SocialOffice::WeekOf(const Clan& clan, const std::string& user) const
{
    std::vector<std::string> levels;
    for (const std::int32_t level : ChestLevels)
        levels.push_back(std::to_string(level));
    const auto mine = clan.Races.find(user);
    return Body()
        .Add("week", _week + 1)
        .Add("p", clan.Points)
        .Add("target", 300)
        .Add("k", clan.Races.size())
        .Add("lv", ChestLevel(clan))
        .Add("mine", mine == clan.Races.end() ? 0 : mine->second)
        .Add("limit", MostRaces)
        .Add("end", _begunMs + (_week + 1) * WeekMs)
        .AddRaw("levels", JsonList(levels))
        .AddRaw("coins", "[100,200,300,400,500]");
}

std::string SocialOffice::BookRace(const std::vector<std::string>& users)
{
    CloseWeeks();
    std::map<std::string, std::int32_t> gains;
    for (std::size_t place = 0; place < users.size(); ++place)
        if (Clan* const clan = ClanOf(users[place]); clan && ++clan->Races[users[place]] <= MostRaces)
        {
            constexpr std::array<std::int32_t, 3> More = {5, 3, 1};
            const std::int32_t before = ChestLevel(*clan);
            const std::int32_t gain = 10 + (place < More.size() ? More[place] : 0);
            clan->Points += gain;
            gains[Of(users[place]).Clan] += gain;
            if (const std::int32_t level = ChestLevel(*clan); level > before)
                Write({}, *clan, Body().Add("k", "chest").Add("id", ++_ids).Add("lv", level));
        }
    Body reply;
    for (const auto& [cid, points] : gains)
        reply.Add(cid, Body().Add("p", points));
    return reply;
}

std::string SocialOffice::ClanClaim(const std::string& user, const Value& body)
{
    for (std::string& chest : Of(user).Chests)
        if (const Value row = ParseObject("{" + chest + "}"); Int(row, "week", 0) == Int(body, "week", 0))
        {
            if (row["paid"].IsTrue() || !Str(row, "why").empty())
                return No("none");
            const std::string content = std::exchange(chest, chest + ",\"paid\":true");
            return "{\"ok\":true," + content + "}";
        }
    return No("none");
}

// ---- What the player is told

std::int32_t SocialOffice::RoomState(const std::string& room) const
{
    return room.empty() || !StateOfRoom ? 2 : StateOfRoom(room);
}

std::string SocialOffice::MeetOf(const Clan& clan, const std::string& user)
{
    const Meet& meet = *clan.Race;
    const auto answered = [&](std::int32_t answer)
    { return std::to_string(std::ranges::count(meet.Answers, answer, [](const auto& a) { return a.second; })); };
    std::vector<std::string> who;
    for (const auto& [member, answer] : meet.Answers)
        who.push_back(Body().Add("u", member).Add("a", answer));
    const auto my = meet.Answers.find(user);
    return Body()
        .Add("id", meet.Id)
        .Add("k", meet.Kind)
        .Add("at", meet.AtMs)
        .Add("all", meet.AtMs + HourMs / 12)
        .Add("end", meet.AtMs + HourMs)
        .Add("by", meet.By)
        .Add("nick", Of(meet.By).Nick)
        .Add("my", my == meet.Answers.end() ? 0 : my->second)
        .AddIfAny("room", meet.Room)
        .Add("st", RoomState(meet.Room))
        .AddRaw("n", JsonList({answered(1), answered(2), answered(3)}))
        .AddRaw("who", JsonList(who));
}

std::string SocialOffice::ClanGet(const std::string& user, const Value& body)
{
    CloseWeeks();
    const std::string mine = Of(user).Clan;
    const std::string cid = Str(body, "cid").empty() ? mine : Str(body, "cid");
    std::vector<std::string> invites;
    for (const auto& [id, clan] : _clans)
        if (clan.Invites.contains(user))
            invites.push_back(ClanCard(id, clan, user));
    const Clan* own = ClanOf(user);
    const auto isUnread = [&](const FeedCard& card) { return card.By != user && card.AtMs > Of(user).ReadMs; };
    std::vector<std::string> muted;
    for (const std::string& id : Of(user).Muted)
        muted.push_back(Quote(id));
    std::vector<std::string> chests;
    for (const std::string& chest : Of(user).Chests)
        chests.push_back("{" + chest + "}");
    Body me = Body()
                  .Add("cid", mine)
                  .Add("role", !own                           ? ""
                               : own->Members.front() == user ? "leader"
                               : own->Deputies.contains(user) ? "deputy"
                                                              : "member")
                  .Add("v", 2)
                  .Add("unread", own ? std::ranges::count_if(own->Feed, isUnread) : 0)
                  .Add("top", own ? _ids : 0)
                  .Add("notify", Of(user).Notify)
                  .AddRaw("mute", JsonList(muted))
                  .AddRaw("chests", JsonList(chests))
                  .AddRaw("invites", JsonList(invites));
    Body reply = Body().Add("ok", true).Add("me", me);
    const auto found = _clans.find(cid);
    if (found == _clans.end())
        return reply;
    const Clan& clan = found->second;
    const auto rows = [this](const auto& users, const auto& more)
    {
        std::vector<std::string> list;
        for (const std::string& id : users)
            list.push_back(more(Body().Add("u", id).Add("nick", Of(id).Nick), id));
        return JsonList(list);
    };
    const auto plain = [](Body row, const std::string&) { return row; };
    const auto withRole = [&](Body row, const std::string& id) {
        return row.Add("role", clan.Members.front() == id   ? "leader"
                               : clan.Deputies.contains(id) ? "deputy"
                                                            : "member");
    };
    const std::string card = ClanCard(cid, clan, user);
    Body details;
    details.AddRaw("members", rows(clan.Members, withRole))
        .AddRaw("requests", rows(clan.Requests, plain))
        .AddRaw("invites", rows(clan.Invites, plain));
    if (clan.Race && clan.Race->AtMs + HourMs > Dates::NowMs())
        details.AddRaw("meet", MeetOf(clan, user));
    details.AddRaw("week", WeekOf(clan, user)).AddRaw("tips", "[13,14]").AddRaw("caps", "{\"deputies\":3}");
    return reply.AddRaw("clan", card.substr(0, card.size() - 1) + "," + details.Members() + "}");
}

std::string SocialOffice::ClanFind(const std::string& user, const Value&)
{
    std::vector<std::string> best;
    std::vector<std::string> list;
    for (const auto& [cid, clan] : _clans)
        if (cid != Of(user).Clan)
            (best.size() < 3 ? best : list).push_back(ClanCard(cid, clan, user));
    return Body().Add("ok", true).AddRaw("best", JsonList(best)).AddRaw("list", JsonList(list));
}
std::string SocialOffice::ClanRank(const std::string& user, const Value&)
{
    CloseWeeks();
    std::vector<std::string> order;
    for (const auto& [cid, clan] : _clans)
        if (clan.Points > 0)
            order.push_back(cid);
    std::ranges::stable_sort(order, std::greater(), [this](const std::string& cid) { return _clans.at(cid).Points; });
    std::vector<std::string> list;
    for (const std::string& cid : order)
    {
        const std::string card = ClanCard(cid, _clans.at(cid), user);
        list.push_back(card.substr(0, card.size() - 1) + ",\"rank\":" + std::to_string(list.size() + 1) +
                       ",\"p\":" + std::to_string(_clans.at(cid).Points) + "}");
    }
    const auto own = std::ranges::find(order, Of(user).Clan);
    Body me;
    if (own != order.end())
        me.Add("rank", own - order.begin() + 1).Add("p", _clans.at(*own).Points);
    return Body()
        .Add("ok", true)
        .Add("week", _week + 1)
        .Add("end", _begunMs + (_week + 1) * WeekMs)
        .AddRaw("list", JsonList(list))
        .Add("me", me);
}

std::string SocialOffice::ClanCreate(const std::string& user, const Value& body)
{
    using namespace Core::Clan;
    if (ClanOf(user))
        return No("member");
    if (ClanNames::JudgeName(Str(body, "name")) != ClanNameVerdict::Ok ||
        ClanNames::JudgeTag(Str(body, "tag")) != ClanNameVerdict::Ok)
        return No("name_invalid");
    for (const auto& [cid, clan] : _clans)
        if (clan.Name == Str(body, "name") || clan.Tag == Str(body, "tag"))
            return No(clan.Tag == Str(body, "tag") ? "tag_taken" : "name_taken");
    const auto flag = ClanFlag::TryDecode(Str(body, "flag"));
    if (!flag || flag->Judge() != ClanFlagVerdict::Ok)
        return No("flag_invalid");
    if (const std::int64_t left = Of(user).LeftMs + LeaveMs - Dates::NowMs(); Of(user).LeftMs > 0 && left > 0)
        return Wait("cooldown", left);
    const std::string cid = "clan" + std::to_string(++_ids);
    Clan& clan = _clans[cid];
    clan.Name = Str(body, "name");
    clan.Tag = Str(body, "tag");
    clan.Flag = Str(body, "flag");
    (void)Enter(user, cid);
    return ClanSettings(user, body);
}
std::string SocialOffice::ClanSettings(const std::string& user, const Value& body)
{
    Clan* clan = ClanOf(user);
    if (!clan || !Leads(*clan, user))
        return No("role");
    clan->Entry = Str(body, "entry");
    clan->League = Int(body, "league", -1);
    clan->Lang = Str(body, "lang");
    return Ok();
}
std::string SocialOffice::ClanRename(const std::string& user, const Value& body)
{
    Clan* clan = ClanOf(user);
    if (!clan || clan->Members.front() != user)
        return No("role");
    if (const std::string name = Str(body, "name"); !name.empty())
        clan->Name = name;
    if (const std::string tag = Str(body, "tag"); !tag.empty())
        clan->Tag = tag;
    return Ok();
}

std::string SocialOffice::ClanJoin(const std::string& user, const Value& body)
{
    const Clan* clan = ClanBy(body);
    if (!clan)
        return No("gone");
    return clan->Entry == "open" || clan->Invites.contains(user) ? Enter(user, Str(body, "cid")) : No("closed");
}
std::string SocialOffice::ClanRequest(const std::string& user, const Value& body)
{
    Clan* clan = ClanBy(body);
    if (!clan)
        return No("gone");
    clan->Requests.insert(user);
    return Ok();
}
std::string SocialOffice::ClanRequestCancel(const std::string& user, const Value& body)
{
    if (Clan* clan = ClanBy(body))
        clan->Requests.erase(user);
    return Ok();
}
std::string SocialOffice::ClanApprove(const std::string& user, const Value& body)
{
    Clan* clan = ClanOf(user);
    const std::string other = Str(body, "u");
    if (!clan || !Leads(*clan, user))
        return No("role");
    if (clan->Requests.erase(other) == 0)
        return No("gone");
    return body["ok"].IsTrue() ? Enter(other, Of(user).Clan) : Ok();
}
std::string SocialOffice::ClanInvite(const std::string& user, const Value& body)
{
    Clan* clan = ClanOf(user);
    if (!clan || !Leads(*clan, user))
        return No("role");
    clan->Invites.insert(Str(body, "u"));
    return Ok();
}
std::string SocialOffice::ClanLeave(const std::string& user, const Value&)
{
    if (!ClanOf(user))
        return No("none");
    Quit(user);
    return Ok();
}
std::string SocialOffice::ClanKick(const std::string& user, const Value& body)
{
    Clan* clan = ClanOf(user);
    const std::string other = Str(body, "u");
    if (!clan || !Leads(*clan, user) || ClanOf(other) != clan || clan->Members.front() == other)
        return No("role");
    Quit(other);
    Write(user, *clan, Body().Add("k", "kick").Add("id", ++_ids).Add("to", other).Add("tn", Of(other).Nick));
    return Ok();
}
std::string SocialOffice::ClanRole(const std::string& user, const Value& body)
{
    Clan* clan = ClanOf(user);
    const std::string other = Str(body, "u");
    if (!clan || clan->Members.front() != user || ClanOf(other) != clan)
        return No("role");
    if (Str(body, "role") == "deputy")
        clan->Deputies.insert(other);
    else
        clan->Deputies.erase(other);
    return Ok();
}
std::string SocialOffice::ClanTransfer(const std::string& user, const Value& body)
{
    Clan* clan = ClanOf(user);
    const auto other = clan ? std::ranges::find(clan->Members, Str(body, "u")) : std::vector<std::string>::iterator();
    if (!clan || clan->Members.front() != user || other == clan->Members.end())
        return No("role");
    std::iter_swap(clan->Members.begin(), other);
    return Ok();
}

std::string SocialOffice::ClanFlagSet(const std::string& user, const Value& body)
{
    Clan* clan = ClanOf(user);
    if (!clan || !Leads(*clan, user) || !Core::Clan::ClanFlag::TryDecode(Str(body, "flag")))
        return No("flag");
    clan->Flag = Str(body, "flag");
    return Ok();
}
std::string SocialOffice::ClanFlagCheck(const std::string& user, const Value& body)
{
    using Core::Clan::ClanFlag;
    const auto flag = ClanFlag::TryDecode(Str(body, "flag"));
    if (!flag)
        return No("flag");
    for (const auto& [cid, clan] : _clans)
        if (const auto other = ClanFlag::TryDecode(clan.Flag);
            other && cid != Of(user).Clan && ClanFlag::TooSimilar(*flag, *other))
            return Body()
                .Add("ok", false)
                .Add("why", "similar")
                .AddRaw("clan", ClanCard(cid, clan, user))
                .Add("same", ClanFlag::SameParts(*flag, *other));
    return Ok();
}
std::string SocialOffice::ClanFlagSuggest(const std::string&, const Value&)
{
    return Body().Add("ok", true).AddRaw("flags", R"(["0004020011160000000000","0106030013160000000000"])");
}
std::string SocialOffice::Counts(const FeedCard& card)
{
    std::vector<std::string> counts;
    for (std::size_t i = 1; i <= Reactions; ++i)
        counts.push_back(std::to_string(std::ranges::count(card.Reactions, static_cast<std::int32_t>(i),
                                                           [](const auto& given) { return given.second; })));
    return JsonList(counts);
}
std::string SocialOffice::ClanFeed(const std::string& user, const Value& body)
{
    const Clan* clan = ClanOf(user);
    if (!clan)
        return No("none");
    std::vector<std::string> cards;
    for (const FeedCard& card : clan->Feed)
    {
        const auto my = card.Reactions.find(user);
        Body more = Body().AddRaw("re", Counts(card)).Add("my", my == card.Reactions.end() ? 0 : my->second);
        if (!card.Room.empty())
            more.Add("st", RoomState(card.Room));
        cards.push_back(card.Json.substr(0, card.Json.size() - 1) + "," + more.Members() + "}");
    }
    const std::int64_t read = Of(user).ReadMs;
    if (body["seen"].IsTrue())
        Of(user).ReadMs = Dates::NowMs();
    Body reply = Body().Add("ok", true).AddRaw("cards", JsonList(cards));
    return Int(body, "v", 0) >= 2 ? reply.Add("read", read) : reply;
}
std::string SocialOffice::ClanSay(const std::string& user, const Value& body)
{
    Clan* clan = ClanOf(user);
    if (!clan)
        return No("none");
    if (Dates::NowMs() - std::exchange(Of(user).SaidMs, Dates::NowMs()) < SayMs)
        return No("slow");
    const std::int32_t message = Int(body, "n", 0);
    Write(user, *clan,
          Body()
              .Add("k", message > 12 ? "tip" : "say")
              .Add("id", ++_ids)
              .Add("n", message)
              .Add("v", PointsLeft(*clan))
              .AddIfAny("to", Str(body, "to")));
    return Ok();
}
std::string SocialOffice::ClanReact(const std::string& user, const Value& body)
{
    Clan* clan = ClanOf(user);
    const auto card =
        clan ? std::ranges::find(clan->Feed, Int(body, "id", 0), &FeedCard::Id) : std::vector<FeedCard>::iterator();
    if (!clan || card == clan->Feed.end())
        return No("none");
    if (card->By == user)
        return No("own");
    const std::int32_t reaction = Int(body, "r", 0);
    card->Reactions[user] = reaction;
    return Body().Add("ok", true).Add("my", reaction).AddRaw("re", Counts(*card));
}

void SocialOffice::CallClan(const std::string& user, const std::string& room)
{
    Clan* const clan = ClanOf(user);
    if (!clan)
        return;
    const std::int64_t now = Dates::NowMs();
    if (clan->Race && clan->Race->AtMs <= now)
        clan->Race->Room = room;
    Body call = Body().Add("room", room).Add("from", user).Add("nick", Of(user).Nick);
    Body card = Body().Add("k", "room").Add("id", ++_ids).Add("u", user).Add("nick", Of(user).Nick);
    clan->Feed.push_back({now, user, card.Add("room", room).Add("at", now), _ids, room, {}});
    for (const std::string& member : clan->Members)
        if (member != user)
            _tell(member, 120, user, call);
}
std::string SocialOffice::ClanRoomJoin(const std::string& user, const Value& body)
{
    const std::string room = Str(body, "room");
    if (!ClanOf(user))
        return No("none");
    if (const std::int32_t state = RoomState(room); state != 0)
        return No(state == 1 ? "racing" : "no_room");
    return Body().Add("ok", true).Add("room", room).Add("inv", "clan");
}

std::string SocialOffice::ClanMeet(const std::string& user, const Value& body)
{
    Clan* clan = ClanOf(user);
    if (!clan || !Leads(*clan, user))
        return No("role");
    if (clan->Race && clan->Race->AtMs + HourMs > Dates::NowMs())
        return No("meet_open");
    if (Num(body, "at", 0) < Dates::NowMs() - HourMs / 60)
        return No("time");
    clan->Race = Meet{++_ids, Int(body, "k", 0), Num(body, "at", 0), user, {{user, 1}}, {}};
    Write(user, *clan,
          Body().Add("k", "meet").Add("id", clan->Race->Id).Add("n", clan->Race->Kind).Add("t", clan->Race->AtMs));
    return Body().Add("ok", true).Add("id", clan->Race->Id);
}
std::string SocialOffice::ClanMeetAnswer(const std::string& user, const Value& body)
{
    Clan* clan = ClanOf(user);
    if (!clan || !clan->Race || clan->Race->Id != Int(body, "id", 0))
        return No("gone");
    auto& answers = clan->Race->Answers;
    answers[user] = Int(body, "a", 0);
    std::vector<std::string> counts;
    for (std::int32_t answer = 1; answer <= 3; ++answer)
        counts.push_back(std::to_string(std::ranges::count(answers, answer, [](const auto& a) { return a.second; })));
    return Body().Add("ok", true).Add("my", answers[user]).AddRaw("n", JsonList(counts));
}
std::string SocialOffice::ClanMeetCancel(const std::string& user, const Value& body)
{
    Clan* clan = ClanOf(user);
    if (!clan || !clan->Race || clan->Race->Id != Int(body, "id", 0))
        return No("gone");
    const Meet meet = *std::exchange(clan->Race, std::nullopt);
    Write(user, *clan, Body().Add("k", "meet").Add("id", meet.Id).Add("n", meet.Kind).Add("t", meet.AtMs), true);
    return Ok();
}
std::string SocialOffice::ClanPin(const std::string& user, const Value& body)
{
    Clan* clan = ClanOf(user);
    if (!clan || !Leads(*clan, user))
        return No("role");
    clan->Pin = Int(body, "n", 0);
    Write(user, *clan, Body().Add("k", "pin").Add("id", ++_ids).Add("n", clan->Pin));
    return Body().Add("ok", true).Add("pin", clan->Pin);
}
std::string SocialOffice::ClanMute(const std::string& user, const Value& body)
{
    if (body["on"].IsTrue())
        Of(user).Muted.insert(Str(body, "u"));
    else
        Of(user).Muted.erase(Str(body, "u"));
    return Ok();
}
std::string SocialOffice::ClanPrefs(const std::string& user, const Value& body)
{
    Of(user).Notify = Int(body, "notify", 0);
    return Body().Add("ok", true).Add("notify", Of(user).Notify);
}
}
