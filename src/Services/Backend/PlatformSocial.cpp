/*
 * Keeps one socket to the backend up and passes on what comes over it. Frame drives it: unless
 * paused or deleting the account, it starts Connect once the socket is down and the wait is over,
 * and repeats what is due on an open one. TryConnect opens the socket, sends the player's status,
 * refreshes the friends, sets the clock by Hello and then reads the stored notifications.
 * Presences gather in _sessions and go to friends and feed as one status for each user. By
 * _connecting, _closing and _paused, OnClosed tells whether a drop calls for Backoff.
 */
#include "Services/Backend/PlatformSocial.h"

#include <algorithm>
#include <cmath>

#include "Core/Clan/ClanCodec.h"
#include "Core/Meta/News/OpsRules.h"
#include "Core/Social/PlatformCodec.h"
#include "Engine/Clock.h"
#include "Engine/Scene/Scene.h"
#include "Services/AppLifecycle.h"
#include "Services/Backend/AccountDeletion.h"
#include "Services/Backend/Busy.h"
#include "Services/GameLog.h"

namespace Tornik::Services::Backend
{
namespace MiniJson = Core::Meta::MiniJson;
namespace ClanCodec = Core::Clan::ClanCodec;
namespace PlatformCodec = Core::Social::PlatformCodec;

namespace
{
class FrameLoop final : public Component
{
public:
    explicit FrameLoop(std::shared_ptr<PlatformSocial> social) : _social(std::move(social)) {}
    void Frame() override { _social->Frame(); }
    // CloseSocket holds the object itself, so the closing can outlast this component.
    void Destroyed() override { _social->CloseSocket().Forget(); }

private:
    const std::shared_ptr<PlatformSocial> _social;
};

double Now()
{
    return Clock::Frame().Real;
}

// Who plays on one of several devices is playing.
Core::Social::Presence Best(const std::map<std::string, Core::Social::Presence>& sessions)
{
    // The map must not be empty, or this reads past its end. Seen adds a session first, and
    // OnPresences checks.
    return std::ranges::max_element(sessions, {}, [](const auto& session) { return session.second; })->second;
}

void Warn(const char* what, const std::exception& error)
{
    GameLog::Warn(std::string(what) + ": " + error.what());
}
}

void PlatformSocial::Launch(Parts parts)
{
    // The coroutines call shared_from_this, so the object must be owned by a shared_ptr.
    Scenes::Kept().Add("PlatformSocial").Add<FrameLoop>(std::make_shared<PlatformSocial>(std::move(parts)));
}

PlatformSocial::PlatformSocial(Parts parts) : _parts(std::move(parts))
{
    // Taken from the member, since the parameter has been moved from. The handlers below hold a
    // bare this, so their subscriptions are kept in a member and go with the object.
    const auto& [session, socket, feed, friends, invites, online] = _parts;
    _subscriptions.push_back(friends->ListChanged().Subscribe([this] { FollowFriends(); }));
    _subscriptions.push_back(
        friends->PresenceChanged().Subscribe([this](Presence presence) { SendStatus(presence).Forget(); }));
    _subscriptions.push_back(session->AccountChanged().Subscribe([this] { OnAccountChanged(); }));
    _subscriptions.push_back(AppLifecycle::PauseChanged().Subscribe([this](bool paused) { SetPaused(paused); }));
    _subscriptions.push_back(
        feed->FollowAlso.Subscribe([this](const std::vector<std::string>& ids) { Follow(ids).Forget(); }));
    _subscriptions.push_back(
        socket->Notified.Subscribe([this](const Notification& notification) { OnLiveNotification(notification); }));
    _subscriptions.push_back(
        socket->PresencesChanged.Subscribe([this](const auto& left, const auto& came) { OnPresences(left, came); }));
    _subscriptions.push_back(socket->Closed.Subscribe([this] { OnClosed(); }));
}

void PlatformSocial::Frame()
{
    if (_paused || AccountDeletion::Running)
        return;
    const bool isConnected = _parts.Socket->IsConnected();
    if (!isConnected && !_connecting && Now() >= _retryAt)
        Connect().Forget();
    if (isConnected && Now() >= _profileAt)
    {
        _profileAt = Now() + ProfileCheckSeconds;
        _parts.Friends->SayWishes();
        _parts.Friends->PublishIfChanged().Forget();
    }
    // TryConnect has asked once already. If that brought nothing usable, it is repeated here every
    // 10 seconds.
    if (isConnected && !_helloDone && !_connecting && Now() >= _helloAt)
    {
        _helloAt = Now() + HelloRetrySeconds;
        Hello().Forget();
    }
}

Task<> PlatformSocial::Connect()
{
    const auto self = shared_from_this();
    {
        const Busy connecting(_connecting);
        try
        {
            co_await TryConnect();
        }
        catch (const std::exception& error)
        {
            Warn("Platform soketi baglanamadi", error);
            Backoff();
        }
    }
    // OnClosed only notes a drop during connecting. TryConnect may have reset _failures by then,
    // and _retryAt has passed, so without this wait the next frame would connect again at once.
    if (std::exchange(_droppedWhileConnecting, false) && !_parts.Socket->IsConnected() && !_paused)
        Backoff();
}

Task<> PlatformSocial::TryConnect()
{
    const auto self = shared_from_this();
    const auto& [session, socket, feed, friends, invites, online] = _parts;
    // A new connection waits until the old one has closed, but no longer than 5 seconds.
    for (const double until = Now() + CloseWaitSeconds; _closing && Now() < until;)
        co_await NextFrame();
    if (_failures > 1)
    {
        // After two failures in a row a plain call tests whether the backend answers, before the
        // socket is tried. Its reply isn't used for the clock; Hello does that.
        const CallReply reply = co_await session->Call("hello", "{}");
        if (reply.Status == 0) // a refusal shows that somebody is there
            co_return Backoff();
    }
    _droppedWhileConnecting = false;
    co_await session->Connect(socket);
    // A pause during connecting found no open socket to close, so it is made good here.
    if (_paused)
    {
        co_await CloseSocket();
        co_return;
    }
    _failures = 0;
    _profileAt = 0; // what nobody heard is said at once
    feed->SocketChanged(true);
    co_await SendStatus(friends->CurrentPresence());
    (void)co_await friends->RefreshAsync();
    // Must come before the stored notifications are read: invitations are judged by ServerNowMs,
    // which needs the offset that Hello sets.
    if (!_helloDone)
        co_await Hello();
    co_await DrainNotifications();
    if (online)
        online();
}

void PlatformSocial::Backoff()
{
    ++_failures;
    // Doubles with each failure: 2 seconds after the first, 4 after the second, 32 after the
    // fifth. The sixth would give 64 and is cut to 60, as are all later ones.
    _retryAt = Now() + std::min(std::exp2(std::min(_failures, 6)), MaxBackoffSeconds);
}

Task<> PlatformSocial::Hello()
{
    const auto self = shared_from_this();
    const std::int64_t sentAt = Dates::NowMs();
    const CallReply reply = co_await _parts.Session->Call("hello", "{}");
    // A 404 counts as done too, so that Frame doesn't go on asking; it brings no time, and the
    // offset stays as it was.
    if (!reply.Ok() && !reply.IsUnknown())
        co_return;
    const std::int64_t now = MiniJson::Num(MiniJson::ParseObject(reply.Payload), "now", 0);
    if (now > 0)
        _parts.Feed->ClockOffsetMs = Core::Meta::OpsRules::ClockOffset(now, sentAt, Dates::NowMs());
    _helloDone = true;
}

Task<> PlatformSocial::SendStatus(Presence presence)
{
    const auto self = shared_from_this();
    if (!_parts.Socket->IsConnected())
        co_return; // the next connection tells
    try
    {
        co_await _parts.Socket->SetStatus(PlatformCodec::StatusJson(presence));
    }
    catch (const std::exception& error)
    {
        Warn("Durum yayinlanamadi", error);
    }
}

void PlatformSocial::FollowFriends()
{
    Follow(_parts.Friends->FollowIds()).Forget();
}

Task<> PlatformSocial::Follow(std::vector<std::string> ids)
{
    if (ids.empty() || !_parts.Socket->IsConnected())
        co_return;
    const auto self = shared_from_this();
    try
    {
        // 120 ids go out as 50, 50 and 20. When one portion fails, the rest is left out.
        for (std::size_t from = 0; from < ids.size(); from += FollowedAtOnce)
        {
            const auto first = ids.begin() + static_cast<std::ptrdiff_t>(from);
            const auto end = ids.begin() + static_cast<std::ptrdiff_t>(std::min(from + FollowedAtOnce, ids.size()));
            std::vector<std::string> portion(first, end);
            const auto presences = co_await _parts.Socket->Follow(std::move(portion));
            for (const auto& presence : presences)
                Seen(presence);
        }
    }
    catch (const std::exception& error)
    {
        Warn("Arkadas durumlari izlenemedi", error);
    }
}

void PlatformSocial::Seen(const GameServerSocket::Presence& presence)
{
    auto& sessions = _sessions[presence.UserId];
    sessions[presence.SessionId] = PlatformCodec::ParseStatus(presence.Status);
    Status(presence.UserId, Best(sessions));
}

void PlatformSocial::OnPresences(const GameServerSocket::Presences& left, const GameServerSocket::Presences& came)
{
    // Those who left come first. If a session stands in both lists because its status changed, its
    // old entry goes and the new one stays; the other way round the user would end up as gone.
    for (const auto& presence : left)
    {
        const auto user = _sessions.find(presence.UserId);
        if (user == _sessions.end())
            continue;
        auto& sessions = user->second;
        sessions.erase(presence.SessionId);
        if (!sessions.empty())
            Status(presence.UserId, Best(sessions));
        else
        {
            _sessions.erase(user);
            Status(presence.UserId, {});
        }
    }
    for (const auto& presence : came)
        Seen(presence);
}

void PlatformSocial::Status(const std::string& userId, std::optional<Presence> presence)
{
    _parts.Friends->OnStatus(userId, presence);
    _parts.Feed->StatusChanged(userId, presence);
}

// How long an invitation holds is known only by the backend's clock. One that comes before it is read again from where
// it is stored, at the end of the same connecting.
void PlatformSocial::OnLiveNotification(const Notification& notification)
{
    // An invitation put off here isn't deleted either, so DrainNotifications can still find it.
    const bool mustWait = notification.Code == PlatformCodec::RoomInviteCode && _connecting && !_helloDone;
    if (!mustWait && OnNotification(notification))
        DeleteNotifications({notification.Id}).Forget();
}

bool PlatformSocial::OnNotification(const Notification& notification)
{
    // Both callers delete only what gives true. Clan messages and unknown codes stay stored and
    // may turn up again at the next connection; an InviteCode is cleared away with nothing else
    // done.
    switch (notification.Code)
    {
    case ClanCodec::RoomCallCode:
        _parts.Feed->ClanRoomCalled(notification);
        return false;
    case ClanCodec::NewsCode:
        _parts.Feed->ClanNews(notification);
        return false;
    case PlatformCodec::RoomInviteCode:
        _parts.Invites->Handle(notification, _parts.Feed->ServerNowMs());
        return true;
    case PlatformCodec::FriendRequestCode:
    case PlatformCodec::FriendAcceptCode:
        _parts.Friends->Refresh();
        return true;
    case PlatformCodec::InviteCode:
        return true;
    default:
        return false;
    }
}

// What came while nobody was there.
Task<> PlatformSocial::DrainNotifications()
{
    const auto self = shared_from_this();
    try
    {
        std::string cursor;
        // Reads at most 5 pages of 20, so 100 notifications. A page that isn't full is the last:
        // after 20 and then 7 it ends without asking a third time.
        for (int page = 0; page < MaxNotificationPages; ++page)
        {
            const NotificationList list = co_await _parts.Session->ListNotifications(NotificationPage, cursor);
            std::vector<std::string> read;
            for (const Notification& notification : list.Notifications)
                if (OnNotification(notification))
                    read.push_back(notification.Id);
            if (!read.empty())
                DeleteNotifications(std::move(read)).Forget();
            cursor = list.Cursor;
            if (std::ssize(list.Notifications) < NotificationPage || cursor.empty())
                co_return;
        }
    }
    catch (const std::exception& error)
    {
        Warn("Bildirimler okunamadi", error);
    }
}

Task<> PlatformSocial::DeleteNotifications(std::vector<std::string> ids)
{
    try
    {
        co_await _parts.Session->DeleteNotifications(std::move(ids));
    }
    catch (const std::exception& error)
    {
        Warn("Bildirim silinemedi", error);
    }
}

void PlatformSocial::SetPaused(bool paused)
{
    _paused = paused;
    if (paused)
        return CloseSocket().Forget();
    // With the wait and the failures cleared as well, the next frame can connect at once.
    _helloDone = false; // the device's clock may have been set meanwhile
    _retryAt = 0;
    _failures = 0;
}

void PlatformSocial::OnAccountChanged()
{
    _helloDone = false;
    // Frame then connects anew for the new account, and TryConnect waits for this closing to end.
    CloseSocket().Forget();
    _retryAt = 0;
}

void PlatformSocial::ForgetPresences()
{
    _parts.Friends->ClearStatuses();
    _sessions.clear();
}

Task<> PlatformSocial::CloseSocket()
{
    if (!_parts.Socket->IsConnected())
        co_return;
    const auto self = shared_from_this();
    // Before the wait, so that nobody still seems present while the socket closes.
    ForgetPresences();
    const Busy closing(_closing);
    try
    {
        co_await _parts.Socket->Close();
    }
    catch (const std::exception& error)
    {
        Warn("Soket kapatilamadi", error);
    }
}

void PlatformSocial::OnClosed()
{
    ForgetPresences();
    _parts.Feed->SocketChanged(false);
    // During connecting the drop is left to Connect. A closing of our own, or a pause, is no
    // failure and adds no wait.
    if (_connecting)
        _droppedWhileConnecting = true;
    else if (!_paused && !_closing)
        Backoff();
}
}
