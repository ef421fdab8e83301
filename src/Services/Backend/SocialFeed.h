#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Base/Dates.h"
#include "Base/Event.h"
#include "Core/Social/PresenceRules.h"
#include "Services/Backend/Notification.h"

namespace Tornik::Services::Backend
{
// What the socket hears of other players, for the services that care. They share it, because the socket's component may
// go before them.
struct SocialFeed
{
    Event<bool> SocketChanged;                                                             // up or down
    Event<const std::string&, const std::optional<Core::Social::Presence>&> StatusChanged; // none: gone
    Event<const Notification&> ClanRoomCalled;
    Event<const Notification&> ClanNews;

    // To the socket: these users' presence is wanted too.
    Event<const std::vector<std::string>&> FollowAlso;

    std::int64_t ClockOffsetMs = 0; // the backend's clock minus the device's
    [[nodiscard]] std::int64_t ServerNowMs() const { return Dates::NowMs() + ClockOffsetMs; }
};
}
