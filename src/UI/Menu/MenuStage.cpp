#include "UI/Menu/MenuStage.h"

#include <utility>

#include "Engine/Render/Camera.h"
#include "Runner/Menu/CharacterRoomSet.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/PlayerSettings.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Lobby/StartLine.h"
#include "UI/Menu/MenuCameraBreath.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Menu/RoomCamera.h"
#include "UI/Music/NowPlayingStrip.h"

namespace Tornik::UI
{
void MenuStage::Show(bool chrome, MenuScene scene)
{
    if (_context.Home)
        _context.Home->SetChromeVisible(chrome);
    // In the lobby it has a seat among the others.
    if (_context.Mascot)
        _context.Mascot->Owner().SetActive(scene != MenuScene::Lobby);
    if (std::exchange(_isLobby, scene == MenuScene::Lobby) && chrome && _context.NowPlaying)
        _context.NowPlaying->Show();
}

// Metres from where the character stands to the nearest wall behind the viewer.
constexpr float RoomDepth = 16;
constexpr float BoothDepth = 23;

void MenuStage::EnterRoom()
{
    if (_context.Sets)
        Enter(HomeSets::Indoors::Room, _context.Sets->Room().Anchor.Get());
}

void MenuStage::EnterBooth()
{
    if (_context.Sets)
        Enter(HomeSets::Indoors::Booth, _context.Sets->Booth().Find("ShopBooth"));
}

void MenuStage::Enter(HomeSets::Indoors where, const Object* anchor)
{
    auto* const mascot = _context.Mascot.Get();
    if (!mascot || !anchor)
        return;
    if (_indoors != HomeSets::Indoors::No && _indoors != where)
        Leave();
    const Vec3 before = mascot->Spot();
    mascot->StandAt(anchor->Position());
    if (std::exchange(_indoors, where) == where)
        return;
    _podium = before;
    if (_context.Line)
        _context.Line->LetGoOfCamera();
    if (_context.Breath)
        _context.Breath->HandOver();
    _context.Sets->GoIndoors(where);
    if (_context.Room && _context.Camera)
        _context.Room->Enter(_context.Camera->Get<Camera>(), mascot, mascot->Spot(), mascot->Spot() - before,
                             where == HomeSets::Indoors::Room ? RoomDepth : BoothDepth);
}

void MenuStage::Leave()
{
    if (_context.Room)
        _context.Room->Exit();
    const bool wasIndoors = std::exchange(_indoors, HomeSets::Indoors::No) != HomeSets::Indoors::No;
    if (auto* const mascot = _context.Mascot.Get())
    {
        if (wasIndoors)
            mascot->MoveTo(_podium);
        mascot->ShowVehicle({});
        mascot->ShowFlyer({});
        mascot->SetDim(false);
        mascot->TurnOffset = 0;
    }
    if (wasIndoors && _context.Sets)
        _context.Sets->GoIndoors(HomeSets::Indoors::No);
    if (wasIndoors && _context.Line)
        _context.Line->TakeCameraBack();
}

void MenuStage::ToHome()
{
    Leave();
    if (_context.Home)
        _context.Home->Select(Services::PlayerProgress::SelectedElement(), false);
}
}
