#pragma once

#include <memory>

#include "Core/Race/Element.h"
#include "Kit/PortraitTray.h"

namespace Tornik::UI
{
class LobbyScreen;
struct MenuContext;

// Where the player chooses whom to race with in this room. Everybody has another character, so it tells whose the
// others are.
class LobbyDrawer
{
public:
    LobbyDrawer(MenuContext& context, LobbyScreen& lobby, Ui::Element& root);

    [[nodiscard]] bool IsOpen() const { return _isOpen; }
    void SetOpen(bool isOpen);
    void Toggle() { SetOpen(!_isOpen); }
    void Refresh() const;
    void KeepSeatsInView(); // every frame: the characters stand above the open drawer, or the buttons

private:
    void RefreshTray() const;
    void Pick(Core::Element element);
    [[nodiscard]] std::string OwnerOf(std::int32_t element) const; // empty without one
    [[nodiscard]] static std::string LockedHint(Core::Element element);
    [[nodiscard]] std::int32_t Mine() const;

    MenuContext& _context;
    LobbyScreen& _lobby;
    Ui::Element& _root;
    Ref<Ui::Element> _drawer;
    Ref<Ui::Element> _buttons;
    std::unique_ptr<PortraitTray> _tray;
    bool _isOpen = false;
};
}
