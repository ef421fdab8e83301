#pragma once

#include "Core/Items/ItemKind.h"
#include "Engine/Ui/Controls.h"

namespace Tornik::Race
{
// Over the slots: what an item does. Holding its button shows it for a while, where the race isn't against people.
class ItemCard
{
public:
    explicit ItemCard(Ui::Element& root); // the race's document, which outlives the card

    void Press(Core::ItemKind held) { _held = held, _heldSince = Now(); }
    void Release() { _heldSince = -1; }
    void Update(bool isOnline); // every frame
    void Show(Core::ItemKind kind, double seconds);

private:
    static double Now(); // real time

    Ui::Element* _card;
    Ui::Element* _icon = nullptr;
    Ui::Label* _name = nullptr;
    Ui::Label* _line = nullptr;
    Core::ItemKind _held = Core::ItemKind::None;
    double _heldSince = -1; // -1: no button is held
    double _until = 0;
};
}
