#pragma once

#include "Services/Analytics.h"
#include "Services/Answer.h"
#include "Services/Backend/IInviteService.h"
#include "Services/GameLog.h"

namespace Tornik::Services::Backend
{
// Invitations while there is no backend: they reach nobody.
class LocalInviteService final : public IInviteService
{
public:
    Event<const RaceInviteRef&>& Received() override { return _received; }
    void Send(std::string friendId, std::string roomCode, std::function<void(bool)> done) override
    {
        GameLog::Info("Davet (yerel, ulasmaz): " + friendId + " → " + roomCode);
        Analytics::Log("invite_send", {{"room", roomCode}});
        Answer(done, true);
    }
    RaceInviteRef TakePending() override { return nullptr; }

    void Simulate(const RaceInviteRef& invite) { _received(invite); } // for development builds

private:
    Event<const RaceInviteRef&> _received;
};
}
