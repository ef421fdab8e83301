#include "UI/Menu/MenuStage.h"

#include <utility>

#include "Engine/Render/Camera.h"
#include "Runner/Menu/CharacterRoomSet.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/PlayerSettings.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Home/HomeSets.h"
#include "UI/Menu/MenuCameraBreath.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Menu/RoomCamera.h"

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

void MenuStage::EnterRoom()
{
    auto* const mascot = _context.Mascot.Get();
    const Object* const anchor = _context.Sets ? _context.Sets->Room().Anchor.Get() : nullptr;
    if (!mascot || !anchor)
        return;
    const Vec3 before = mascot->Spot();
    mascot->StandAt(anchor->Position());
    if (std::exchange(_isInRoom, true))
        return;
    _podium = before;
    if (_context.Breath)
        _context.Breath->HandOver();
    _context.Sets->ShowRoom(true);
    if (_context.Room && _context.Camera)
        _context.Room->Enter(_context.Camera->Get<Camera>(), mascot, mascot->Spot(), mascot->Spot() - before);
}

void MenuStage::LeaveRoom()
{
    if (_context.Room)
        _context.Room->Exit();
    if (auto* const mascot = _context.Mascot.Get())
    {
        if (_isInRoom)
            mascot->MoveTo(_podium);
        mascot->ShowVehicle({});
        mascot->ShowFlyer({});
        mascot->SetDim(false);
        mascot->TurnOffset = 0;
    }
    if (std::exchange(_isInRoom, false) && _context.Sets)
        _context.Sets->ShowRoom(false);
}

void MenuStage::ToHome()
{
    LeaveRoom();
    if (_context.Home)
        _context.Home->Select(Services::PlayerProgress::SelectedElement(), false);
}
}
