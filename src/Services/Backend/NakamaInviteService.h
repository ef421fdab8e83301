#pragma once

#include <cstdint>
#include <deque>
#include <memory>

#include "Base/Task.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/Backend/IInviteService.h"
#include "Services/Backend/Notification.h"
#include "Services/Backend/PlatformSession.h"

namespace Tornik::Services::Backend
{
// Invitations travel as notifications of the backend; the socket hands them over.
class NakamaInviteService final : public IInviteService, public std::enable_shared_from_this<NakamaInviteService>
{
public:
    static constexpr std::size_t MaxShown = 64; // notifications that are known when they come again

    NakamaInviteService(std::shared_ptr<PlatformSession> session, std::shared_ptr<IFriendsService> friends);

    Event<const RaceInviteRef&>& Received() override { return _received; }
    void Send(std::string friendId, std::string roomCode, std::function<void(bool)> done) override;
    RaceInviteRef TakePending() override;

    // `serverNowMs` is the backend's time: an invitation keeps the life it has left there.
    void Handle(const Notification& notification, std::int64_t serverNowMs);

private:
    bool Remember(const std::string& id); // false for a known one

    const std::shared_ptr<PlatformSession> _session;
    const std::shared_ptr<IFriendsService> _friends;
    std::deque<std::string> _shown; // the oldest first
    RaceInviteRef _pending;
    Event<const RaceInviteRef&> _received;
    Subscription _accountChanged;
};
}
