#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace Tornik::Core::Social
{
// A friend's invitation into their room. Times are Unix seconds.
struct RaceInvite
{
    std::string FromId;
    std::string FromNick;
    std::int32_t FromElement = 0;
    std::string RoomCode; // the room to join
    std::string Invite;   // the invitation's own id
    std::int64_t SentUnix = 0;
    std::int64_t ExpiresUnix = 0;
    bool Clan = false; // a call of the clan
};

// Lists share an invitation; a friend who invites again sends another one.
using RaceInviteRef = std::shared_ptr<const RaceInvite>;
}
