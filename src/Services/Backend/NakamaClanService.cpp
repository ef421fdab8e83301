#include "Services/Backend/NakamaClanService.h"

#include <algorithm>

#include "Core/Clan/ClanCodec.h"
#include "Core/Clan/ClanMessages.h"
#include "Services/Answer.h"
#include "Services/Net/NetLog.h"

namespace Tornik::Services::Backend
{
using namespace Clan;

NakamaClanService::NakamaClanService(std::shared_ptr<PlatformSession> session, std::shared_ptr<SocialFeed> social)
    : _session(std::move(session)), _social(std::move(social))
{
    _subscriptions.push_back(_session->AccountChanged().Subscribe([this] { Forget(); }));
    _subscriptions.push_back(_social->SocketChanged.Subscribe(
        [this](bool isUp)
        {
            if (isUp)
                return Refresh({});
            _online.clear(); // the next connection tells anew who is there
            _changed();
        }));
    _subscriptions.push_back(_social->StatusChanged.Subscribe([this](const std::string& uid, const auto& presence)
                                                              { OnStatus(uid, presence.has_value()); }));
    _subscriptions.push_back(_social->ClanRoomCalled.Subscribe([this](const Notification& call) { OnRoomCall(call); }));
    _subscriptions.push_back(_social->ClanNews.Subscribe([this](const Notification& news) { OnNews(news); }));
}

void NakamaClanService::Forget()
{
    _current.reset();
    _online.clear();
    _unread.Reset(0, 0);
    _changed();
}

void NakamaClanService::Adopt(ClanView view)
{
    _current = std::move(view);
    _unread.Reset(HearsNews() ? _current->Unread : 0, _current->Top);
    std::vector<std::string> others;
    for (const ClanMemberRow& member : _current->Members)
        if (member.Uid != _session->UserId())
            others.push_back(member.Uid);
    std::erase_if(_online, [this](const std::string& uid) { return !IsMember(uid); });
    if (!others.empty())
        _social->FollowAlso(others);
    _changed();
}

Task<std::optional<ClanView>> NakamaClanService::RefreshAsync()
{
    const auto self = shared_from_this();
    const std::int64_t question = ++_asked;
    const CallReply reply = co_await _session->Call("clan_get", ClanCodec::GetBody());
    std::optional<ClanView> view;
    if (reply.Ok())
        view = ClanCodec::View(reply.Payload);
    if (!view)
        co_return view;
    if (_current && question <= _known)
        co_return _current;
    _known = question;
    Adopt(*view);
    co_return view;
}
void NakamaClanService::Refresh(Done<std::optional<ClanView>> done)
{
    const auto refreshed = RefreshAsync();
    refreshed.Then([refreshed, done = std::move(done)] { Answer(done, refreshed.Result()); });
}

// Members and their presence.

bool NakamaClanService::IsMember(const std::string& uid) const
{
    return _current && std::ranges::find(_current->Members, uid, &ClanMemberRow::Uid) != _current->Members.end();
}
bool NakamaClanService::IsOnline(const std::string& uid) const
{
    return !uid.empty() && (uid == _session->UserId() || _online.contains(uid));
}
void NakamaClanService::OnStatus(const std::string& uid, bool isThere)
{
    if (IsMember(uid) && (isThere ? _online.insert(uid).second : _online.erase(uid) > 0))
        _changed();
}

// News.

void NakamaClanService::OnNews(const Notification& notification)
{
    auto item = ClanCodec::News(notification.Content, notification.SenderId);
    if (item && _current && !_current->InClan())
        Refresh({}); // a clan has let the player in
    if (!item || !HearsNews() || (!item->Card.Uid.empty() && item->Card.Uid == _session->UserId()))
        return;
    if (!item->Off)
    {
        const bool isMeet = item->Card.Kind == ClanFeedKind::Meet;
        Count(std::move(*item));
        if (isMeet)
            Refresh({});
        return;
    }
    if (_current->Meet && _current->Meet->Id == item->Card.Id)
    {
        _current->Meet.reset();
        _changed();
    }
    _news(*item);
}

void NakamaClanService::Count(ClanNewsItem item)
{
    item.Kind = ClanNews::Decide(item.Card, _session->UserId(), _current->Muted, _current->Notify);
    if (_unread.Add(item.Card, item.Kind))
        _changed();
    _news(item);
}

void NakamaClanService::OnRoomCall(const Notification& notification)
{
    const auto call = ClanCodec::Call(notification.Content, notification.SenderId);
    if (!call || call->From == _session->UserId())
        return;
    Net::NetLog::Write("klan odasi cagrisi oda " + Net::NetLog::Room(call->Room));
    _roomCalled(*call);
    if (!HearsNews())
        return;
    ClanNewsItem item;
    item.Card.Kind = ClanFeedKind::Room;
    item.Card.Uid = call->From;
    item.Card.Nick = call->Nick;
    item.Card.Room = call->Room;
    item.Card.AtMs = _social->ServerNowMs();
    Count(std::move(item));
}
}
