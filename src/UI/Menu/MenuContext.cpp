#include "UI/Menu/MenuContext.h"

#include "UI/Film/IntroCinematic.h"
#include "UI/Lobby/LobbyScreen.h"

namespace Tornik::UI
{
bool MenuContext::InLobby() const
{
    return Lobby && Lobby->IsOpen();
}

bool MenuContext::IsBusy()
{
    return Nav.AnyOpen() || IntroCinematic::Playing() || InLobby();
}
}
