#include "UI/Menu/MenuStage.h"

#include "Runner/Menu/MenuMascot.h"
#include "Services/PlayerSettings.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
void MenuStage::Show(bool chrome, MenuScene scene)
{
    if (_context.Home)
        _context.Home->SetChromeVisible(chrome);
    // In the lobby it has a seat among the others.
    if (_context.Mascot)
        _context.Mascot->Owner().SetActive(scene != MenuScene::Lobby);
}

void MenuStage::ToHome()
{
    if (_context.Home)
        _context.Home->Select(Services::PlayerProgress::SelectedElement(), false);
}
}
