#include "Services/Backend/SocialOffice.h"

#include <algorithm>

#include "Base/Crypto.h"
#include "Base/Dates.h"
#include "Base/Text.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Social/FriendCode.h"
#include "Core/Social/NickRules.h"
#include "Core/Social/SocialRules.h"

namespace Tornik::Tests
{
using namespace Core::Meta::MiniJson;
using namespace Core::Social;

const std::map<std::string, SocialOffice::Answer>& SocialOffice::Functions()
{
    using O = SocialOffice;
    static const std::map<std::string, Answer> functions = {
        {"hello", &O::Hello},
        {"friends", &O::Friends},
        {"friend_find", &O::FriendFind},
        {"players", &O::Players},
        {"profile_set", &O::ProfileSet},
        {"report_player", &O::Report},
        {"nick_check", &O::NickCheck},
        {"nick_claim", &O::NickClaim},
        {"ref_get", &O::RefGet},
        {"ref_enter", &O::RefEnter},
        {"room_invite", &O::RoomInvite},
        {"clan_get", &O::ClanGet},
        {"clan_find", &O::ClanFind},
        {"clan_rank", &O::ClanRank},
        {"clan_create", &O::ClanCreate},
        {"clan_join", &O::ClanJoin},
        {"clan_request", &O::ClanRequest},
        {"clan_request_cancel", &O::ClanRequestCancel},
        {"clan_approve", &O::ClanApprove},
        {"clan_invite", &O::ClanInvite},
        {"clan_leave", &O::ClanLeave},
        {"clan_kick", &O::ClanKick},
        {"clan_role", &O::ClanRole},
        {"clan_transfer", &O::ClanTransfer},
        {"clan_settings", &O::ClanSettings},
        {"clan_rename", &O::ClanRename},
        {"clan_flag_set", &O::ClanFlagSet},
        {"clan_flag_check", &O::ClanFlagCheck},
        {"clan_flag_suggest", &O::ClanFlagSuggest},
        {"clan_claim", &O::ClanClaim},
        {"clan_feed", &O::ClanFeed},
        {"clan_say", &O::ClanSay},
        {"clan_react", &O::ClanReact},
        {"clan_room_join", &O::ClanRoomJoin},
        {"clan_meet", &O::ClanMeet},
        {"clan_meet_answer", &O::ClanMeetAnswer},
        {"clan_meet_cancel", &O::ClanMeetCancel},
        {"clan_pin", &O::ClanPin},
        {"clan_mute", &O::ClanMute},
        {"clan_prefs", &O::ClanPrefs},
    };
    return functions;
}

std::optional<std::string> SocialOffice::Call(const std::string& user, const std::string& function,
                                              const std::string& body)
{
    const auto found = Functions().find(function);
    if (found == Functions().end())
        return {};
    return (this->*found->second)(user, ParseObject(body));
}

SocialOffice::Player& SocialOffice::Of(const std::string& user)
{
    const auto [player, isNew] = _players.try_emplace(user);
    if (isNew)
        player->second.Nick = "Oyuncu " + std::to_string(_players.size());
    return player->second;
}

std::string SocialOffice::No(const char* why)
{
    return Body().Add("ok", false).Add("why", why);
}

std::string SocialOffice::ShortCard(const std::string& user)
{
    const Player& player = Of(user);
    Body card =
        Body().Add("id", user).Add("nick", player.Nick).Add("element", player.Element).Add("rating", player.Rating);
    const std::string clan = ClanLine(user);
    return clan.empty() ? card : card.AddRaw("clan", clan);
}

std::string SocialOffice::Hello(const std::string&, const Value&)
{
    return Body().Add("now", Dates::NowMs());
}

// Friends.

std::string SocialOffice::Friends(const std::string& user, const Value&)
{
    std::vector<std::string> rows;
    std::vector<std::string> blocked;
    for (const auto& [other, relation] : Player(Of(user)).Others)
        if (relation == Relation::Blocked)
            blocked.push_back(Quote(other));
        else
            rows.push_back(Body().AddRaw("card", ShortCard(other)).Add("state", static_cast<int>(relation)));
    return Body()
        .AddRaw("friends", "[" + Text::Join(rows, ",") + "]")
        .AddRaw("blocked", "[" + Text::Join(blocked, ",") + "]");
}

void SocialOffice::AddFriend(const std::string& user, const std::string& other)
{
    Relation& mine = Of(user).Others[other];
    Relation& theirs = Of(other).Others[user];
    if (user == other || theirs == Relation::Blocked || mine == Relation::Friend || mine == Relation::Asks)
        return;
    const bool isAnswer = mine == Relation::Asked;
    mine = isAnswer ? Relation::Friend : Relation::Asks;
    theirs = isAnswer ? Relation::Friend : Relation::Asked;
    _tell(other, isAnswer ? -3 : -2, user, "{}");
}
void SocialOffice::DeleteFriend(const std::string& user, const std::string& other)
{
    Of(user).Others.erase(other);
    if (const auto theirs = Of(other).Others.find(user);
        theirs != Of(other).Others.end() && theirs->second != Relation::Blocked)
        Of(other).Others.erase(theirs);
}
void SocialOffice::BlockFriend(const std::string& user, const std::string& other)
{
    DeleteFriend(user, other);
    Of(user).Others[other] = Relation::Blocked;
}

std::string SocialOffice::FriendFind(const std::string&, const Value& body)
{
    const std::string query = Str(body, "q");
    std::vector<std::string> found;
    for (const auto& [id, player] : _players)
        if (FriendCode::FromId(id) == query || SocialRules::Matches(player.Nick, query))
            found.push_back(ShortCard(id));
    return Body().AddRaw("results", "[" + Text::Join(found, ",") + "]");
}
std::string SocialOffice::Players(const std::string&, const Value& body)
{
    std::vector<std::string> found;
    for (const Value& id : body["ids"].Items())
        if (id.AsText() && _players.contains(*id.AsText()))
            found.push_back(ShortCard(*id.AsText()));
    return Body().AddRaw("players", "[" + Text::Join(found, ",") + "]");
}

std::string SocialOffice::ProfileSet(const std::string& user, const Value& body)
{
    Player& player = Of(user);
    player.Element = Int(body, "element", 0);
    player.Rating = Int(body, "rating", 1000);
    Body card;
    for (const auto& [key, value] : body["card"].Members())
        if (const double* number = value.AsNumber())
            card.Add(key, static_cast<std::int64_t>(*number));
        else if (const std::string* text = value.AsText())
            card.Add(key, *text);
    player.Card = card;
    return "{}";
}
std::string SocialOffice::CardOf(const std::string& user)
{
    return Of(user).Card;
}
std::string SocialOffice::Report(const std::string&, const Value&)
{
    return "{}";
}

// Names.

std::string SocialOffice::NickCheck(const std::string& user, const Value& body)
{
    const std::string key = NickRules::Key(Str(body, "nick"));
    for (const auto& [id, player] : _players)
        if (player.NickKey == key)
            return Body().Add("result", id == user ? "mine" : "taken");
    return Body().Add("result", "available");
}
std::string SocialOffice::NickClaim(const std::string& user, const Value& body)
{
    std::string answer = NickCheck(user, body);
    if (answer.find("taken") != std::string::npos)
        return answer;
    Of(user).Nick = Str(body, "nick");
    Of(user).NickKey = NickRules::Key(Of(user).Nick);
    return Body().Add("result", "ok");
}

// Bringing friends.

std::string SocialOffice::RefGet(const std::string& user, const Value&)
{
    const Player player = Of(user);
    std::vector<std::string> rows;
    for (const auto& [id, other] : _players)
        if (other.InvitedBy == user)
            rows.push_back(Body().Add("id", id).Add("nick", other.Nick).Add("c", true).Add("g", true).Add("l", true));
    const std::int64_t now = Dates::NowMs();
    const std::string window = Body().Add("open", player.InvitedBy.empty()).Add("until", now + 7 * 86'400'000LL);
    Body reply = Body()
                     .AddRaw("window", window)
                     .Add("code", FriendCode::FromId(user))
                     .Add("now", now)
                     .AddRaw("rows", "[" + Text::Join(rows, ",") + "]");
    if (!player.InvitedBy.empty())
        reply.Add("by", Body().Add("id", player.InvitedBy).Add("nick", Of(player.InvitedBy).Nick).Add("c", true));
    return reply;
}
std::string SocialOffice::RefEnter(const std::string& user, const Value& body)
{
    const std::string code = Str(body, "code");
    if (!FriendCode::IsValid(code))
        return No("format");
    if (FriendCode::FromId(user) == code)
        return No("self");
    const auto inviter =
        std::ranges::find_if(_players, [&](const auto& entry) { return FriendCode::FromId(entry.first) == code; });
    if (inviter == _players.end())
        return No("none");
    const std::string by = inviter->first;
    if (Str(body, "pick") != by)
        return Body()
            .Add("ok", true)
            .AddRaw("cands", "[" + std::string(Body().Add("id", by).Add("nick", inviter->second.Nick)) + "]");
    const bool isAgain = Of(user).InvitedBy == by;
    if (!isAgain && !Of(user).InvitedBy.empty())
        return No("taken");
    Of(user).InvitedBy = by;
    Of(user).Others[by] = Of(by).Others[user] = Relation::Friend;
    return Body()
        .Add("ok", true)
        .Add("by", Body().Add("id", by).Add("nick", Of(by).Nick))
        .Add("c", true)
        .Add("again", isAgain)
        .Add("gift", isAgain ? 0 : Core::Meta::LiveConfig().InviteGiftCoins);
}

std::string SocialOffice::RoomInvite(const std::string& user, const Value& body)
{
    const std::string to = Str(body, "to");
    const auto& others = Of(user).Others;
    const bool isMate = ClanOf(user) && ClanOf(to) == ClanOf(user);
    if (const auto relation = others.find(to);
        !isMate && (relation == others.end() || relation->second != Relation::Friend))
        return Body().Add("ok", false).Add("reason", "not friends");
    const std::string id = Crypto::RandomId();
    const std::string uuid =
        id.substr(0, 8) + "-" + id.substr(8, 4) + "-" + id.substr(12, 4) + "-" + id.substr(16, 4) + "-" + id.substr(20);
    _tell(to, 102, user,
          Body()
              .Add("from", user)
              .Add("nick", Of(user).Nick)
              .Add("room", Str(body, "room"))
              .Add("inv", uuid)
              .Add("exp", Dates::NowMs() / 1000 + 60));
    return Body().Add("ok", true);
}
}
