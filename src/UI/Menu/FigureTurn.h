#pragma once

#include <functional>

#include "Engine/Ui/Element.h"

namespace Tornik::UI
{
struct MenuContext;

// Lets a finger turn the player's character on a stage. When it lets go, the character looks where it should again, by
// the shorter way. Only while the sheet is open and nothing covers it: others may show the same character.
//
//     _turn.Begin();                            // in Open and Resume
//     _turn.Facing = [] { return 180.0f; };     // degrees; the viewer without it
//     _turn.End();                              // in Hide
class FigureTurn
{
public:
    FigureTurn(MenuContext& context, Ui::Element* area); // without an area nothing turns it
    FigureTurn(const FigureTurn&) = delete;
    FigureTurn& operator=(const FigureTurn&) = delete;

    void Begin();
    void End();

    std::function<float()> Facing;
    std::function<void()> Tapped; // the finger didn't move

private:
    void Drag(const Ui::UiEvent& event);
    void Drop(bool isTap);
    void Ease();

    MenuContext& _context;
    Ref<Ui::Element> _area;
    Ui::Job _easing;
    int _finger = -1; // that turns it
    float _moved = 0; // panel units, of this touch
};
}
