#pragma once

#include "Core/Social/PresenceRules.h"

namespace Tornik::Services::Social
{
// The player's friends, and what they see of the player.
class IFriendsService
{
public:
    virtual ~IFriendsService() = default;
    virtual void SetPresence(Core::Social::Presence presence) = 0;
};
}
