#include "UI/Menu/MenuContext.h"

#include "UI/Film/IntroCinematic.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Lobby/PlayerCardSheet.h"
#include "UI/Modes/ModesParts.h"

namespace Tornik::UI
{
bool MenuContext::InLobby() const
{
    return Lobby && Lobby->IsOpen();
}

void MenuContext::ShowPlayer(const Core::Social::PlayerCard& player)
{
    if (OpenProfile && !player.Id.empty() && player.Id == ModesParts::AccountId())
        OpenProfile();
    else if (auto* const card = Nav.Get<PlayerCardSheet>())
        card->Open(player);
}

bool MenuContext::IsBusy()
{
    return Nav.AnyOpen() || IntroCinematic::Playing() || InLobby();
}
}
