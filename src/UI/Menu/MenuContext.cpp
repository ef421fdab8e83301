#include "UI/Menu/MenuContext.h"

#include "UI/Lobby/LobbyScreen.h"

namespace Tornik::UI
{
bool MenuContext::InLobby() const
{
    return Lobby && Lobby->IsOpen();
}
}
