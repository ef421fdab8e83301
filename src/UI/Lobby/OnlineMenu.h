#pragma once

#include "UI/Lobby/InviteController.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Lobby/OnlineSession.h"
#include "UI/Lobby/PartyController.h"
#include "UI/Lobby/RejoinCard.h"

namespace Tornik::Services
{
class GameSession;
}

namespace Tornik::UI
{
// All of a menu that is about racing with others, put together once its document is open. The menu needs the online
// service for it.
class OnlineMenu
{
public:
    explicit OnlineMenu(MenuContext& context);
    ~OnlineMenu();
    OnlineMenu(const OnlineMenu&) = delete;
    OnlineMenu& operator=(const OnlineMenu&) = delete;

    bool Start(); // once all sheets are there; whether there is a race to return to
    // What the results ask for.
    void Rematch(Services::GameSession& session);
    void ReturnToRoom();
    void Frame()
    {
        _session.Frame();
        _rejoin.Frame();
    }
    void LateFrame() { _lobby.LateFrame(); }

private:
    MenuContext& _context;
    LobbyScreen _lobby;
    OnlineSession _session;
    InviteController _invites;
    PartyController _party;
    RejoinCard _rejoin;
};
}
