#include <cmath>
#include <initializer_list>
#include <type_traits>

#include "Base/Numbers.h"

#include "Core/Clan/ClanCodec.h"
#include "Core/Clan/ClanFields.h"
#include "Core/Clan/ClanFlag.h"
#include "Core/Clan/ClanMessages.h"
#include "Core/Net/Rating.h"

namespace Tornik::Core::Clan::ClanCodec
{
namespace
{
constexpr std::size_t ChestLevels = 5;

Value Answer(std::string_view json)
{
    return Meta::MiniJson::ParseObject(json);
}
// None unless the backend says that it went well.
Value Success(std::string_view json)
{
    Value reply = Answer(json);
    return Bool(reply, "ok") ? reply : Value();
}

ClanRole RoleOf(const Value& object)
{
    const std::string word = Text(object, "role");
    return word == "leader" ? ClanRole::Leader : word == "deputy" ? ClanRole::Deputy : ClanRole::Member;
}
ClanEntry EntryOf(const Value& object)
{
    const std::string word = Text(object, "entry");
    return word == "request" ? ClanEntry::Request : word == "closed" ? ClanEntry::Closed : ClanEntry::Open;
}

std::optional<ClanCard> Card(const Value& raw)
{
    ClanCard card;
    card.Cid = Text(raw, "cid");
    card.Name = Text(raw, "name");
    card.Tag = Text(raw, "tag", MaxTag);
    card.Flag = Text(raw, "flag");
    card.Lang = Text(raw, "lang", MaxTag);
    card.Entry = EntryOf(raw);
    card.League = Int(raw, "league", -1, Net::Rating::LeagueCount - 1, -1);
    card.Count = Int(raw, "count", 0, 100);
    card.Emblems = Int(raw, "emblems", 0, 255);
    card.Decor = Int(raw, "decor", 0, 255);
    card.Active = Int(raw, "act", 0, 100);
    card.Asked = Bool(raw, "asked");
    card.Pin = Int(raw, "pin", 0, ClanMessages::PinCount);
    if (card.Cid.empty())
        return {};
    return card;
}

// What `read` makes of each row; rows that it gives none for are left out.
template <typename Read>
auto Rows(const Value& list, Read read)
{
    using Result = std::invoke_result_t<Read, const Value&>;
    if constexpr (requires { typename Result::value_type; })
    {
        std::vector<typename Result::value_type> rows;
        EachRow(list,
                [&](const Value& raw)
                {
                    if (auto row = read(raw))
                        rows.push_back(std::move(*row));
                });
        return rows;
    }
    else
    {
        std::vector<Result> rows;
        EachRow(list, [&](const Value& raw) { rows.push_back(read(raw)); });
        return rows;
    }
}

ClanMemberRow MemberRow(const Value& raw)
{
    return {Text(raw, "u"), Text(raw, "nick"), RoleOf(raw), Ms(raw, "at"), Bool(raw, "idle")};
}
ClanPendingRow PendingRow(const Value& raw)
{
    return {Text(raw, "u"), Text(raw, "nick"), Ms(raw, "at")};
}
ClanChestRow ChestRow(const Value& raw)
{
    ClanChestRow row;
    row.Week = Int(raw, "week", 0, MaxInt);
    row.Level = Int(raw, "lv", 0, 5);
    row.Coins = Int(raw, "coins", 0, MaxCount);
    row.Emblem = Int(raw, "emblem", -1, 255, -1);
    row.Decor = Int(raw, "decor", -1, 255, -1);
    row.Points = Int(raw, "p", 0, MaxInt);
    row.Racers = Int(raw, "k", 0, 1000);
    row.Mine = Int(raw, "mine", 0, 1000);
    row.Cid = Text(raw, "cid");
    row.Name = Text(raw, "name");
    row.Why = Text(raw, "why");
    row.Frame = Bool(raw, "frame");
    row.Paid = Bool(raw, "paid");
    return row;
}

// A list that is longer than the chest has levels is of another kind.
std::vector<std::int32_t> ChestCounts(const Value& list, std::int32_t max)
{
    return list.Items().size() <= ChestLevels ? Counts(list, max) : std::vector<std::int32_t>();
}

ClanWeekView WeekOf(const Value& raw)
{
    ClanWeekView week;
    week.Week = Int(raw, "week", 0, MaxInt);
    week.Points = Int(raw, "p", 0, MaxInt);
    week.Goal = Int(raw, "g", 0, MaxCount);
    week.GoalKind = Int(raw, "goal", 0, 2);
    week.Target = Int(raw, "target", 0, MaxCount);
    week.Racers = Int(raw, "k", 0, 1000);
    week.Level = Int(raw, "lv", 0, 5);
    week.Mine = Int(raw, "mine", 0, 1000);
    week.Races = Int(raw, "n", 0, 1000);
    week.Limit = Int(raw, "limit", 0, 1000);
    week.EndMs = Ms(raw, "end");
    week.Levels = ChestCounts(raw["levels"], MaxInt);
    return week;
}

ClanPlace Place(const Value& raw)
{
    ClanPlace place;
    place.Rank = Int(raw, "rank", 0, MaxCount);
    place.Points = Int(raw, "p", 0, MaxInt);
    const Value& up = raw["up"];
    if (place.Rank > 1 && up.IsObject())
    {
        place.HasUp = true;
        place.UpRank = Int(up, "rank", 0, MaxCount);
        place.UpPoints = Int(up, "p", 0, MaxInt);
    }
    return place;
}

std::optional<ClanMeet> MeetOf(const Value& raw)
{
    constexpr std::size_t mostAnswers = 30;
    ClanMeet meet;
    meet.Id = Int(raw, "id", 0, MaxInt);
    meet.Kind = Int(raw, "k", 0, 3);
    meet.My = Int(raw, "my", 0, 3);
    meet.AtMs = Ms(raw, "at");
    meet.AllMs = Ms(raw, "all");
    meet.EndMs = Ms(raw, "end");
    meet.By = Text(raw, "by");
    meet.Nick = Text(raw, "nick");
    meet.Room = Text(raw, "room", MaxRoom);
    meet.RoomState = Int(raw, "st", 0, 2, 2);
    if (meet.Id <= 0 || meet.Kind <= 0 || meet.AtMs <= 0 || meet.AtMs >= meet.EndMs)
        return {};
    if (const auto counts = Counts(raw["n"]); counts.size() == meet.Counts.size())
        std::ranges::copy(counts, meet.Counts.begin());
    for (const Value& entry : raw["who"].Items())
    {
        ClanMeetAnswer answer{Text(entry, "u"), Int(entry, "a", 0, 3)};
        if (meet.Who.size() < mostAnswers && !answer.Uid.empty() && answer.Answer > 0)
            meet.Who.push_back(std::move(answer));
    }
    return meet;
}

std::vector<std::int32_t> Tips(const Value& list)
{
    std::vector<std::int32_t> tips;
    for (const Value& item : list.Items())
    {
        const double* number = item.AsNumber();
        const std::int32_t tip = number && *number == std::trunc(*number) ? TruncateToInt(*number) : 0;
        if (ClanMessages::IsTip(tip) && std::ranges::find(tips, tip) == tips.end())
            tips.push_back(tip);
    }
    return tips;
}

void ReadNewer(ClanView& view, const Value& clan, const Value& me)
{
    if (Int(me, "v", 0, 1000) < 2)
        return;
    view.V11 = true;
    view.Unread = Int(me, "unread", 0, MaxCount);
    view.Top = Int(me, "top", 0, MaxInt);
    view.Notify = Int(me, "notify", 0, 2);
    view.Muted = Ids(me["mute"], MaxMuted);
    if (!view.Clan)
        return;
    view.Tips = Tips(clan["tips"]);
    view.DeputyCap = Int(clan["caps"], "deputies", 0, 100);
    if (clan["rank"].IsObject())
        view.Place = Place(clan["rank"]);
    view.Meet = MeetOf(clan["meet"]);
    if (view.Week)
    {
        const Value& week = clan["week"];
        view.Week->NextGoalKind = Int(week["next"], "goal", 0, 2, -1);
        view.Week->NextTarget = Int(week["next"], "target", 0, MaxCount);
        view.Week->Coins = ChestCounts(week["coins"], MaxCount);
    }
}
}

std::optional<ClanView> View(std::string_view json)
{
    const Value reply = Success(json);
    if (!reply)
        return {};
    const Value& clan = reply["clan"];
    const Value& me = reply["me"];
    ClanView view;
    view.Clan = Card(clan);
    if (view.Clan)
    {
        view.Members = Rows(clan["members"], MemberRow);
        view.Requests = Rows(clan["requests"], PendingRow);
        view.Invites = Rows(clan["invites"], PendingRow);
        if (clan["week"].IsObject())
            view.Week = WeekOf(clan["week"]);
        view.Badge = Int(clan, "badge", 0, MaxBadge);
        view.FlagWaitMs = Ms(clan, "flagWait");
        view.NameWaitMs = Ms(clan, "nameWait");
    }
    view.MyCid = Text(me, "cid");
    view.MyRole = RoleOf(me);
    view.CooldownMs = Ms(me, "cooldown");
    view.InvitedTo = Rows(me["invites"], Card);
    view.Chests = Rows(me["chests"], ChestRow);
    ReadNewer(view, clan, me);
    return view;
}

std::optional<ClanFindView> Find(std::string_view json)
{
    const Value reply = Success(json);
    if (!reply)
        return {};
    return ClanFindView{Rows(reply["best"], Card), Rows(reply["list"], Card)};
}

std::optional<ClanRankView> Rank(std::string_view json)
{
    const Value reply = Success(json);
    if (!reply)
        return {};
    const Value& me = reply["me"];
    ClanRankView view;
    view.Week = Int(reply, "week", 0, MaxInt);
    view.EndMs = Ms(reply, "end");
    view.Rows = Rows(reply["list"],
                     [](const Value& raw) -> std::optional<ClanRankRow>
                     {
                         auto card = Card(raw);
                         if (!card)
                             return {};
                         return ClanRankRow{Int(raw, "rank", 1, MaxCount, 1), Int(raw, "p", 0, MaxInt),
                                            Int(raw, "badge", 0, MaxBadge), std::move(*card)};
                     });
    view.MyRank = Int(me, "rank", 0, MaxCount);
    view.MyPoints = Int(me, "p", 0, MaxInt);
    if (me.Find("up"))
        view.MyPlace = Place(me);
    return view;
}

namespace
{
// The member "why" of a reply, or that there was none.
std::string WhyOf(const Value& reply)
{
    return reply ? Text(reply, "why") : "network";
}
}

ClanClaim Claim(std::string_view json)
{
    const Value reply = Answer(json);
    ClanClaim claim;
    claim.Ok = Bool(reply, "ok");
    claim.Frame = Bool(reply, "frame");
    claim.Why = WhyOf(reply);
    claim.Cid = Text(reply, "cid");
    claim.Week = Int(reply, "week", 0, MaxInt);
    claim.Level = Int(reply, "lv", 0, 5);
    claim.Coins = Int(reply, "coins", 0, MaxCount);
    claim.Emblem = Int(reply, "emblem", -1, 255, -1);
    claim.Decor = Int(reply, "decor", -1, 255, -1);
    claim.Wallet = Ms(reply, "wallet");
    return claim;
}

ClanFlagCheck FlagCheck(std::string_view json)
{
    constexpr std::size_t parts = 6;
    const Value reply = Answer(json);
    ClanFlagCheck check{Bool(reply, "ok"), WhyOf(reply), Card(reply["clan"]), Int(reply, "same", 0, 6), {}};
    for (const Value& part : reply["diff"].Items())
        if (const std::string* name = part.AsText(); name && check.Diff.size() < parts)
            check.Diff.push_back(*name);
    return check;
}

std::vector<std::string> Flags(std::string_view json)
{
    std::vector<std::string> codes;
    const Value reply = Answer(json);
    for (const Value& item : reply["flags"].Items())
        if (const std::string* code = item.AsText(); code && ClanFlag::TryDecode(*code))
            codes.push_back(*code);
    return codes;
}

ClanReply Reply(std::string_view json)
{
    const Value raw = Answer(json);
    ClanReply reply;
    reply.Ok = Bool(raw, "ok");
    reply.Why = WhyOf(raw);
    reply.Cid = Text(raw, "cid");
    reply.LeftMs = Ms(raw, "left");
    reply.Id = Int(raw, "id", 0, MaxInt);
    reply.Value = raw.Find("pin") ? Int(raw, "pin", 0, ClanMessages::PinCount) : Int(raw, "notify", 0, 2);
    reply.My = Int(raw, "my", 0, 5);
    // Five are those of the reactions, three those of the answers to a meet.
    const Value& counts = raw["re"].IsList() ? raw["re"] : raw["n"];
    if (counts.Items().size() == 5 || counts.Items().size() == 3)
        reply.Counts = Counts(counts);
    reply.Muted = Ids(raw["mute"], MaxMuted);
    return reply;
}

ClanRoomTicket RoomTicket(std::string_view json)
{
    const Value reply = Answer(json);
    return {Bool(reply, "ok"), WhyOf(reply), Text(reply, "room", MaxRoom), Text(reply, "inv"), Ms(reply, "exp")};
}

std::optional<ClanLine> PlayerLine(std::string_view json, std::string_view uid)
{
    const Value reply = Answer(json);
    std::optional<ClanLine> line;
    bool found = uid.empty();
    EachRow(reply["players"],
            [&](const Value& player)
            {
                if (found || Meta::MiniJson::Str(player, "id") != uid)
                    return;
                found = true;
                const Value& clan = player["clan"];
                if (auto badge = Badge(clan))
                    line = ClanLine{std::move(*badge), Text(clan, "name"), Int(clan, "count", 0, 100),
                                    Int(clan, "rank", 0, MaxCount)};
            });
    if (line && (line->Name.empty() || line->Count < 1))
        line.reset();
    return line;
}
}
