#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Base/Task.h"
#include "Services/Backend/GameServerSocket.h"
#include "Services/Backend/NakamaFriendsService.h"
#include "Services/Backend/NakamaInviteService.h"
#include "Services/Backend/PlatformSession.h"
#include "Services/Backend/SocialFeed.h"

namespace Tornik::Services::Backend
{
// Keeps the socket open while the game is in front, and hands what it hears to whom it concerns.
class PlatformSocial final : public std::enable_shared_from_this<PlatformSocial>
{
public:
    static constexpr double ProfileCheckSeconds = 10;
    static constexpr double MaxBackoffSeconds = 60;
    static constexpr double HelloRetrySeconds = 10;
    static constexpr int NotificationPage = 20;
    static constexpr int MaxNotificationPages = 5;    // at each connection
    static constexpr std::size_t FollowedAtOnce = 50; // in one message, for the backend takes none above 4,096 bytes
    static constexpr double CloseWaitSeconds = 5;

    struct Parts
    {
        std::shared_ptr<PlatformSession> Session;
        std::shared_ptr<GameServerSocket> Socket;
        std::shared_ptr<SocialFeed> Feed;
        std::shared_ptr<NakamaFriendsService> Friends;
        std::shared_ptr<NakamaInviteService> Invites;
        std::function<void()> Online; // called each time the socket stands and all that waited was heard
    };

    // Lives for the whole run.
    static void Launch(Parts parts);

    explicit PlatformSocial(Parts parts);

    void Frame();
    void SetPaused(bool paused);
    Task<> CloseSocket();

private:
    using Presence = Core::Social::Presence;

    Task<> Connect();
    Task<> TryConnect();
    void Backoff();
    Task<> Hello();
    void FollowFriends();
    Task<> Follow(std::vector<std::string> ids); // in portions
    Task<> SendStatus(Presence presence);
    void OnPresences(const GameServerSocket::Presences& left, const GameServerSocket::Presences& came);
    void Seen(const GameServerSocket::Presence& presence);
    void Status(const std::string& userId, std::optional<Presence> presence);
    void OnLiveNotification(const Notification& notification);
    bool OnNotification(const Notification& notification); // true: it has been read, and is kept no longer
    Task<> DrainNotifications();
    Task<> DeleteNotifications(std::vector<std::string> ids);
    void OnClosed();
    void OnAccountChanged();
    void ForgetPresences();

    const Parts _parts;
    bool _connecting = false;
    bool _closing = false; // at our wish
    bool _paused = false;
    bool _helloDone = false;
    bool _droppedWhileConnecting = false;
    double _retryAt = 0; // seconds since the start, as the next two
    double _profileAt = 0;
    double _helloAt = 0;
    int _failures = 0;                                                             // in a row
    std::map<std::string, std::map<std::string, Presence>, std::less<>> _sessions; // by user and session
    std::vector<Subscription> _subscriptions;
};
}
