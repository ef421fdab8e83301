#pragma once

#include <functional>
#include <string>

#include "Base/Event.h"
#include "Core/Social/RaceInvite.h"

namespace Tornik::Services::Backend
{
using Core::Social::RaceInviteRef;

// Calls friends into the player's room, and tells when the player is called.
class IInviteService
{
public:
    virtual ~IInviteService() = default;
    virtual Event<const RaceInviteRef&>& Received() = 0;
    virtual void Send(std::string friendId, std::string roomCode, std::function<void(bool)> done) = 0;
    virtual RaceInviteRef TakePending() = 0; // what came while nobody listened and still holds, once
};
}
