#pragma once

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

private:
    MenuContext& _context;
};
}
