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
using Core::Social::FriendState;
namespace PlatformCodec = Core::Social::PlatformCodec;
namespace SocialRules = Core::Social::SocialRules;

namespace
{
auto FindEntry(std::vector<FriendEntry>& entries, std::string_view id)
{
    return std::ranges::find_if(entries, [id](const FriendEntry& entry) { return entry.Card.Id == id; });
}
}

NakamaFriendsService::NakamaFriendsService(std::shared_ptr<PlatformSession> session) : _session(std::move(session))
{
    ReadRecent();
    _accountChanged = _session->AccountChanged().Subscribe([this] { OnAccountChanged(); });
}

void NakamaFriendsService::ForgetLists()
{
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
    const std::int32_t known = _actsDone;
    const CallReply reply = co_await _session->Call("friends", "{}");
    if (known != _acts) // the lists are older than what the player did, after which they are read again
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

bool NakamaFriendsService::SendRequest(PlayerCard card)
{
    if (card.Id.empty() || card.Id == _session->UserId() || _blocked.contains(card.Id))
        return false;
    if (FindEntry(_friends, card.Id) != _friends.end())
        return true;
    if (_friends.size() >= SocialRules::MaxFriends)
        return false;
    if (FindEntry(_requests, card.Id) != _requests.end())
    {
        Accept(card.Id);
        return true;
    }
    const std::string id = card.Id;
    _friends.push_back({std::move(card), FriendState::OutgoingRequest});
    _changed();
    Apply("istek", &PlatformSession::AddFriend, id).Forget();
    return true;
}

void NakamaFriendsService::Accept(std::string id)
{
    const auto request = FindEntry(_requests, id);
    if (request == _requests.end())
        return;
    FriendEntry entry = std::move(*request);
    _requests.erase(request);
    entry.State = FriendState::Friend;
    _friends.push_back(std::move(entry));
    _changed();
    Apply("kabul", &PlatformSession::AddFriend, std::move(id)).Forget();
}

void NakamaFriendsService::RemoveEntries(const std::string& id)
{
    for (auto* entries : {&_friends, &_requests})
        std::erase_if(*entries, [&](const FriendEntry& entry) { return entry.Card.Id == id; });
}
void NakamaFriendsService::Remove(std::string id)
{
    RemoveEntries(id);
    _changed();
    Apply("kaldirma", &PlatformSession::DeleteFriend, std::move(id)).Forget();
}

void NakamaFriendsService::Block(std::string id)
{
    RemoveEntries(id);
    _blocked.insert(id);
    if (std::erase_if(_recent, [&](const PlayerCard& card) { return card.Id == id; }) > 0)
        WriteRecent();
    _changed();
    Apply("engel", &PlatformSession::BlockFriend, std::move(id)).Forget();
}

// Whatever comes of it, the backend's lists tell in the end.
Task<> NakamaFriendsService::Apply(const char* what, Relation change, std::string id)
{
    const auto self = shared_from_this();
    ++_acts;
    try
    {
        co_await ((*_session).*change)(std::move(id));
    }
    catch (const std::exception& error)
    {
        GameLog::Warn(std::string("Arkadaslar (platform): ") + what + " olmadi: " + error.what());
    }
    ++_actsDone;
    co_await RefreshAsync();
}

void NakamaFriendsService::Report(std::string id, std::string reason)
{
    Analytics::Log("player_report", {{"reason", reason}});
    _session->Call("report_player", Core::Meta::MiniJson::Body().Add("target", id).Add("reason", reason)).Forget();
}
}
