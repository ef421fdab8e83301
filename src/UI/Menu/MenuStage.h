#pragma once

#include "Engine/Math/Vectors.h"
#include "UI/Home/HomeSets.h"
#include "UI/Menu/MenuLayer.h"

namespace Tornik::UI
{
struct MenuContext;

// Shows home's own buttons and what stands behind the menu as the open layers want it.
class MenuStage final : public IMenuPresenter
{
public:
    explicit MenuStage(MenuContext& context) : _context(context) {}
    void Show(bool chrome, MenuScene scene) override;
    void ToHome() override;

    // For sheets with the scene MenuScene::Room: the player's character goes into the characters' room and the camera
    // with it. The sheet then shows the element's scenery with Sets->Room() and frames the character.
    void EnterRoom();
    // The same for the shop's booth and MenuScene::Booth.
    void EnterBooth();

private:
    void Enter(HomeSets::Indoors where, const Object* anchor);
    void Leave();

    MenuContext& _context;
    HomeSets::Indoors _indoors = HomeSets::Indoors::No;
    bool _isLobby = false;
    Vec3 _podium; // where the character stood before
};
}
