#include <algorithm>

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
    card.Add("u", user).Add("nick", Of(user).Nick).Add("at", now);
    if (!isOff)
        clan.Feed.push_back({now, user, card});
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
    Clan& clan = _clans.at(cid);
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
    Clan& clan = _clans.at(cid);
    std::erase(clan.Members, user);
    clan.Deputies.erase(user);
    if (clan.Members.empty())
        _clans.erase(cid);
}

std::string SocialOffice::ClanGet(const std::string& user, const Value& body)
{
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
    if (clan.Race)
    {
        const Meet& meet = *clan.Race;
        const auto answered = [&](std::int32_t answer)
        { return std::to_string(std::ranges::count(meet.Answers, answer, [](const auto& a) { return a.second; })); };
        const auto my = meet.Answers.find(user);
        details.Add("meet", Body()
                                .Add("id", meet.Id)
                                .Add("k", meet.Kind)
                                .Add("at", meet.AtMs)
                                .Add("all", meet.AtMs + HourMs / 12)
                                .Add("end", meet.AtMs + HourMs)
                                .Add("by", meet.By)
                                .Add("my", my == meet.Answers.end() ? 0 : my->second)
                                .AddRaw("n", JsonList({answered(1), answered(2), answered(3)})));
    }
    return reply.AddRaw("clan", card.substr(0, card.size() - 1) + "," + details.Members() + "}");
}

std::string SocialOffice::ClanFind(const std::string& user, const Value&)
{
    std::vector<std::string> list;
    for (const auto& [cid, clan] : _clans)
        list.push_back(ClanCard(cid, clan, user));
    return Body().Add("ok", true).AddRaw("best", "[]").AddRaw("list", JsonList(list));
}
std::string SocialOffice::ClanRank(const std::string& user, const Value&)
{
    std::vector<std::string> list;
    for (const auto& [cid, clan] : _clans)
    {
        const std::string card = ClanCard(cid, clan, user);
        list.push_back(card.substr(0, card.size() - 1) + ",\"rank\":" + std::to_string(list.size() + 1) + ",\"p\":0}");
    }
    return Body().Add("ok", true).Add("week", 1).AddRaw("list", JsonList(list)).AddRaw("me", "{}");
}

std::string SocialOffice::ClanCreate(const std::string& user, const Value& body)
{
    using namespace Core::Clan;
    if (ClanOf(user))
        return No("member");
    if (ClanNames::JudgeName(Str(body, "name")) != ClanNameVerdict::Ok ||
        ClanNames::JudgeTag(Str(body, "tag")) != ClanNameVerdict::Ok)
        return No("name");
    const auto flag = ClanFlag::TryDecode(Str(body, "flag"));
    if (!flag || flag->Judge() != ClanFlagVerdict::Ok)
        return No("flag");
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
std::string SocialOffice::ClanClaim(const std::string&, const Value&)
{
    return No("none"); // nobody has raced for a chest
}

std::string SocialOffice::ClanFeed(const std::string& user, const Value& body)
{
    const Clan* clan = ClanOf(user);
    if (!clan)
        return No("none");
    std::vector<std::string> cards;
    for (const FeedCard& card : clan->Feed)
        cards.push_back(card.Json);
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
    const std::int32_t message = Int(body, "n", 0);
    Write(user, *clan,
          Body()
              .Add("k", message > 12 ? "tip" : "say")
              .Add("id", ++_ids)
              .Add("n", message)
              .AddIfAny("to", Str(body, "to")));
    return Ok();
}
std::string SocialOffice::ClanReact(const std::string&, const Value& body)
{
    return Body().Add("ok", true).Add("my", Int(body, "r", 0)).AddRaw("re", "[1,0,0,0,0]");
}

void SocialOffice::CallClan(const std::string& user, const std::string& room)
{
    if (const Clan* clan = ClanOf(user))
        for (const std::string& member : clan->Members)
            if (member != user)
                _tell(member, 120, user, Body().Add("room", room).Add("from", user).Add("nick", Of(user).Nick));
}
std::string SocialOffice::ClanRoomJoin(const std::string& user, const Value& body)
{
    return ClanOf(user) ? std::string(Body().Add("ok", true).Add("room", Str(body, "room"))) : No("none");
}

std::string SocialOffice::ClanMeet(const std::string& user, const Value& body)
{
    Clan* clan = ClanOf(user);
    if (!clan || clan->Race)
        return No("meet");
    clan->Race = Meet{++_ids, Int(body, "k", 0), Num(body, "at", 0), user, {{user, 1}}};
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
