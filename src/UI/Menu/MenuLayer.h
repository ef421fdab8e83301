#pragma once

#include <cstdint>

namespace Tornik::UI
{
// What stands behind a menu's paper.
enum class MenuScene : std::uint8_t
{
    None, // the home stage
    Room, // of the characters
    Booth,
    Lobby
};

// Something that lies over the home screen: a sheet, or the lobby under all sheets.
class IMenuLayer
{
public:
    virtual ~IMenuLayer() = default;
    [[nodiscard]] virtual bool IsOpen() const = 0;
    [[nodiscard]] virtual bool HidesChrome() const { return false; } // and covers the layers below
    [[nodiscard]] virtual MenuScene Scene() const { return MenuScene::None; }
    virtual void Back() = 0;
    // It is seen again after others have covered it: brings up to date whatever may have been done there or come in
    // meanwhile, and takes back the scene behind, if it has one. What changes while it is seen it hears by ListenTo.
    virtual void Resume() {}
    virtual void Redress() { Resume(); } // a character in its scene wears something else
    virtual void Cover(bool covered) = 0;
};

// Shows what the open layers ask for.
class IMenuPresenter
{
public:
    virtual ~IMenuPresenter() = default;
    virtual void Show(bool chrome, MenuScene scene) = 0;
    virtual void ToHome() = 0; // whoever owned the scene behind is gone
};
}
