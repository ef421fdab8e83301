#include <algorithm>

#include "Core/Clan/ClanCodec.h"
#include "Core/Clan/ClanMessages.h"
#include "Services/Backend/Answering.h"
#include "Services/Backend/NakamaClanService.h"

// What the player asks of the backend.
namespace Tornik::Services::Backend
{
using namespace Clan;

namespace
{
// Why a call that the backend didn't carry out gives nothing.
const char* ReasonOf(const CallReply& reply)
{
    return reply.Status == 0 ? "network" : "refused";
}

template <typename T>
T Refusal(const CallReply& reply)
{
    T none{};
    if constexpr (requires { none.Why; })
        none.Why = ReasonOf(reply);
    return none;
}
}

template <typename T, typename Read>
void NakamaClanService::View(const char* id, std::string body, Read read, Done<T> done) const
{
    const auto readReply = [read = std::move(read)](const CallReply& reply)
    { return reply.Ok() ? T(read(reply.Payload)) : Refusal<T>(reply); };
    AnswerFrom(_session, id, std::move(body), readReply, std::move(done));
}

void NakamaClanService::Act(const char* id, std::string body, Then then, Replied done)
{
    ActAsync(id, std::move(body), then, std::move(done)).Forget();
}
void NakamaClanService::ActV11(const char* id, std::string body, Then then, Replied done)
{
    if (IsV11())
        Act(id, std::move(body), then, std::move(done));
    else
        Answer(done, ClanReply::Failed("old"));
}
Task<> NakamaClanService::ActAsync(const char* id, std::string body, Then then, Replied done)
{
    const auto self = shared_from_this();
    const CallReply call = co_await _session->Call(id, std::move(body));
    ClanReply reply = call.Ok() ? ClanCodec::Reply(call.Payload) : ClanReply::Failed(ReasonOf(call));
    if (reply.Ok && then == Then::Refresh)
        (void)co_await RefreshAsync();
    Answer(done, std::move(reply));
}

void NakamaClanService::ActLatest(const char* id, const std::string& thing, std::string body, Replied done)
{
    if (!IsV11())
        return Answer(done, ClanReply::Failed("old"));
    const auto [wish, isFirst] = _wishes.try_emplace(thing);
    wish->second.Body = std::move(body);
    wish->second.Waiting.push_back(std::move(done));
    if (isFirst)
        SendLatest(id, thing).Forget();
}
Task<> NakamaClanService::SendLatest(const char* id, std::string thing)
{
    const auto self = shared_from_this();
    const Wish& wish = _wishes.at(thing);
    std::string sent;
    CallReply call;
    do
    {
        sent = wish.Body;
        call = co_await _session->Call(id, sent);
    } while (call.Status != 0 && wish.Body != sent);
    const ClanReply reply = call.Ok() ? ClanCodec::Reply(call.Payload) : ClanReply::Failed(ReasonOf(call));
    const auto ended = _wishes.extract(thing);
    for (const Replied& done : ended.mapped().Waiting)
        Answer(done, reply);
}

void NakamaClanService::Get(std::string cid, Done<std::optional<ClanView>> done)
{
    View("clan_get", ClanCodec::GetBody(cid), ClanCodec::View, std::move(done));
}
void NakamaClanService::Find(std::string lang, Done<std::optional<ClanFindView>> done)
{
    View("clan_find", ClanCodec::Lang(lang), ClanCodec::Find, std::move(done));
}
void NakamaClanService::Rank(Done<std::optional<ClanRankView>> done)
{
    View("clan_rank", "{}", ClanCodec::Rank, std::move(done));
}
void NakamaClanService::Line(std::string uid, Done<std::optional<ClanLine>> done)
{
    if (!uid.empty())
    {
        std::string body = ClanCodec::Players(uid);
        View(
            "players", std::move(body),
            [uid = std::move(uid)](std::string_view json) { return ClanCodec::PlayerLine(json, uid); },
            std::move(done));
    }
    else
        Answer(done, {});
}

void NakamaClanService::Create(std::string name, std::string tag, std::string flag, ClanEntry entry,
                               std::int32_t league, std::string lang, Replied done)
{
    Act("clan_create", ClanCodec::Create(name, tag, flag, entry, league, lang), Then::Refresh, std::move(done));
}
void NakamaClanService::Join(std::string cid, Replied done)
{
    Act("clan_join", ClanCodec::Cid(cid), Then::Refresh, std::move(done));
}
void NakamaClanService::Request(std::string cid, Replied done)
{
    Act("clan_request", ClanCodec::Cid(cid), Then::Nothing, std::move(done));
}
void NakamaClanService::CancelRequest(std::string cid, Replied done)
{
    Act("clan_request_cancel", ClanCodec::Cid(cid), Then::Nothing, std::move(done));
}
void NakamaClanService::Approve(std::string uid, bool accept, Replied done)
{
    Act("clan_approve", ClanCodec::Approve(uid, accept), Then::Refresh, std::move(done));
}
void NakamaClanService::Invite(std::string uid, Replied done)
{
    Act("clan_invite", ClanCodec::Target(uid), Then::Refresh, std::move(done));
}
void NakamaClanService::Leave(Replied done)
{
    Act("clan_leave", "{}", Then::Refresh, std::move(done));
}
void NakamaClanService::Kick(std::string uid, Replied done)
{
    Act("clan_kick", ClanCodec::Target(uid), Then::Refresh, std::move(done));
}
void NakamaClanService::SetRole(std::string uid, bool deputy, Replied done)
{
    Act("clan_role", ClanCodec::Role(uid, deputy), Then::Refresh, std::move(done));
}
void NakamaClanService::Transfer(std::string uid, Replied done)
{
    Act("clan_transfer", ClanCodec::Target(uid), Then::Refresh, std::move(done));
}

void NakamaClanService::Settings(ClanEntry entry, std::int32_t league, std::string lang, Replied done)
{
    Act("clan_settings", ClanCodec::Settings(entry, league, lang), Then::Refresh, std::move(done));
}
void NakamaClanService::Rename(std::string name, std::string tag, Replied done)
{
    Act("clan_rename", ClanCodec::Rename(name, tag), Then::Refresh, std::move(done));
}
void NakamaClanService::SetFlag(std::string code, Replied done)
{
    Act("clan_flag_set", ClanCodec::FlagBody(code), Then::Refresh, std::move(done));
}
void NakamaClanService::CheckFlag(std::string code, Done<ClanFlagCheck> done)
{
    View("clan_flag_check", ClanCodec::FlagBody(code), ClanCodec::FlagCheck, std::move(done));
}
void NakamaClanService::SuggestFlags(Done<std::optional<std::vector<std::string>>> done)
{
    View("clan_flag_suggest", "{}", ClanCodec::Flags, std::move(done));
}
void NakamaClanService::Claim(std::int32_t week, Done<ClanClaim> done)
{
    View<ClanClaim>("clan_claim", ClanCodec::Week(week), ClanCodec::Claim,
                    [self = shared_from_this(), done = std::move(done)](ClanClaim claim)
                    {
                        if (claim.Ok)
                            self->Refresh({});
                        Answer(done, std::move(claim));
                    });
}
void NakamaClanService::JoinRoom(std::string room, Done<ClanRoomTicket> done)
{
    View("clan_room_join", ClanCodec::Room(room), ClanCodec::RoomTicket, std::move(done));
}

void NakamaClanService::Feed(Done<std::optional<std::vector<ClanFeedCard>>> done)
{
    const auto cards = [](std::string_view json)
    {
        auto view = ClanCodec::FeedView(json);
        return view ? std::optional(std::move(view->Cards)) : std::nullopt;
    };
    View("clan_feed", "{}", cards, std::move(done));
}
void NakamaClanService::ReadFeed(bool seen, Done<std::optional<ClanFeedView>> done)
{
    View<std::optional<ClanFeedView>>(
        "clan_feed", IsV11() ? ClanCodec::FeedBody(seen) : "{}", ClanCodec::FeedView,
        [self = shared_from_this(), seen, done = std::move(done)](std::optional<ClanFeedView> view)
        {
            if (view && view->V11 && seen)
            {
                std::int32_t top = 0;
                for (const ClanFeedCard& card : view->Cards)
                    top = std::max(top, card.Id);
                if (self->_unread.Seen(top))
                    self->_changed();
            }
            Answer(done, std::move(view));
        });
}

void NakamaClanService::Say(std::int32_t message, Replied done)
{
    if (ClanMessages::Valid(message) || (ClanMessages::IsTip(message) && IsV11()))
        Act("clan_say", ClanCodec::Say(message), Then::Nothing, std::move(done));
    else
        Answer(done, ClanReply::Failed("invalid"));
}
void NakamaClanService::Say(std::int32_t message, std::string toUid, Replied done)
{
    if (toUid.empty())
        Say(message, std::move(done));
    else if (IsV11() && !ClanMessages::IsSpoken(message))
        Answer(done, ClanReply::Failed("invalid"));
    else
        ActV11("clan_say", ClanCodec::Say(message, toUid), Then::Nothing, std::move(done));
}
void NakamaClanService::React(std::int32_t cardId, std::int32_t reaction, Replied done)
{
    ActLatest("clan_react", "card " + std::to_string(cardId), ClanCodec::React(cardId, reaction), std::move(done));
}
void NakamaClanService::Meet(std::int32_t kind, std::int64_t atMs, Replied done)
{
    ActV11("clan_meet", ClanCodec::Meet(kind, atMs), Then::Refresh, std::move(done));
}
void NakamaClanService::MeetAnswer(std::int32_t meetId, std::int32_t answer, Replied done)
{
    ActLatest("clan_meet_answer", "date " + std::to_string(meetId), ClanCodec::MeetAnswer(meetId, answer),
              [self = shared_from_this(), meetId, done = std::move(done)](ClanReply reply)
              {
                  auto* meet = self->_current && self->_current->Meet ? &*self->_current->Meet : nullptr;
                  if (reply.Ok && meet && meet->Id == meetId && reply.Counts.size() == meet->Counts.size())
                  {
                      std::ranges::copy(reply.Counts, meet->Counts.begin());
                      meet->My = reply.My;
                      self->_known = self->_asked; // what was asked before doesn't know of it
                      self->_changed();
                  }
                  Answer(done, std::move(reply));
              });
}
void NakamaClanService::MeetCancel(std::int32_t meetId, Replied done)
{
    ActV11("clan_meet_cancel", ClanCodec::MeetCancel(meetId), Then::Refresh, std::move(done));
}
void NakamaClanService::Pin(std::int32_t notice, Replied done)
{
    ActV11("clan_pin", ClanCodec::Pin(notice), Then::Refresh, std::move(done));
}
void NakamaClanService::Mute(std::string uid, bool on, Replied done)
{
    ActV11("clan_mute", ClanCodec::Mute(uid, on), Then::Refresh, std::move(done));
}
void NakamaClanService::Prefs(std::int32_t notify, Replied done)
{
    ActV11("clan_prefs", ClanCodec::Prefs(notify), Then::Refresh,
           [self = shared_from_this(), notify, done = std::move(done)](ClanReply reply)
           {
               if (reply.Ok && self->_current) // the line may have gone before the clan came
                   self->_current->Notify = notify;
               Answer(done, std::move(reply));
           });
}
}
