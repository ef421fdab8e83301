#include "Services/Backend/NakamaFriendsService.h"

#include <algorithm>

#include "Core/Meta/Save/JsonBody.h"
#include "Core/Social/PlatformCodec.h"
#include "Core/Social/SocialRules.h"
#include "Services/Analytics.h"
#include "Services/Backend/Busy.h"
#include "Services/GameLog.h"

namespace Tornik::Services::Backend
{
namespace PlatformCodec = Core::Social::PlatformCodec;
namespace SocialRules = Core::Social::SocialRules;

NakamaFriendsService::NakamaFriendsService(std::shared_ptr<PlatformSession> session) : _session(std::move(session))
{
    ReadRecent();
    ReadWishes();
    _accountChanged = _session->AccountChanged().Subscribe([this] { OnAccountChanged(); });
}

void NakamaFriendsService::ForgetLists()
{
    ++_accounts;
    _wishes.clear();
    WriteWishes();
    _friends.clear();
    _requests.clear();
    _blocked.clear();
    _online.clear();
    _published.clear();
    _cardBody.clear();
}
void NakamaFriendsService::OnAccountChanged()
{
    ForgetLists();
    _changed();
}

Task<bool> NakamaFriendsService::RefreshAsync()
{
    const auto self = shared_from_this();
    if (_refreshing)
    {
        _refreshAgain = true;
        co_return true;
    }
    const Busy refreshing(_refreshing);
    bool isRead = false;
    do
    {
        _refreshAgain = false;
        isRead = co_await FetchAsync();
    } while (_refreshAgain);
    co_return isRead;
}

Task<bool> NakamaFriendsService::FetchAsync()
{
    const auto self = shared_from_this();
    const std::int32_t known = _wishesEnded;
    const CallReply reply = co_await _session->Call("friends", "{}");
    if (known != _wishesEnded) // the lists may be older than what was done meanwhile, and are read again
        co_return true;
    auto lists = reply.Ok() ? PlatformCodec::ParseFriends(reply.Payload) : std::nullopt;
    if (!lists)
        co_return false;
    for (auto* entries : {&lists->Friends, &lists->Requests})
        for (FriendEntry& entry : *entries)
            entry.Presence = StatusOf(entry.Card.Id);
    _friends = std::move(lists->Friends);
    _requests = std::move(lists->Requests);
    _blocked = std::move(lists->Blocked);
    for (const Wish& wish : _wishes)
        Foresee(wish);
    SocialRules::SortFriends(_friends);
    _changed();
    _listChanged();
    co_return true;
}

Presence NakamaFriendsService::StatusOf(const std::string& id) const
{
    const auto status = _online.find(id);
    return status == _online.end() ? Presence::Offline : status->second;
}

void NakamaFriendsService::OnStatus(const std::string& userId, std::optional<Presence> presence)
{
    if (userId.empty())
        return;
    if (presence)
        _online[userId] = *presence;
    else
        _online.erase(userId);
    const Presence status = StatusOf(userId);
    bool isChanged = false;
    for (auto* entries : {&_friends, &_requests})
        for (FriendEntry& entry : *entries)
            if (entry.Card.Id == userId && entry.Presence != status)
            {
                entry.Presence = status;
                isChanged = true;
            }
    if (!isChanged)
        return;
    SocialRules::SortFriends(_friends);
    _changed();
}

void NakamaFriendsService::ClearStatuses()
{
    _online.clear();
    for (auto* entries : {&_friends, &_requests})
        for (FriendEntry& entry : *entries)
            entry.Presence = Presence::Offline;
    _changed();
}

std::vector<std::string> NakamaFriendsService::FollowIds() const
{
    std::vector<std::string> ids;
    for (const auto* entries : {&_friends, &_requests})
        for (const FriendEntry& entry : *entries)
            ids.push_back(entry.Card.Id);
    return ids;
}

void NakamaFriendsService::SetPresence(Presence presence)
{
    if (presence == _presence)
        return;
    _presence = presence;
    _presenceChanged(presence);
}
void NakamaFriendsService::SetWatching(bool watching)
{
    if (watching == _watching)
        return;
    _watching = watching;
    if (watching)
        Refresh();
}

void NakamaFriendsService::Report(std::string id, std::string reason)
{
    Analytics::Log("player_report", {{"reason", reason}});
    _session->Call("report_player", Core::Meta::MiniJson::Body().Add("target", id).Add("reason", reason)).Forget();
}
}
