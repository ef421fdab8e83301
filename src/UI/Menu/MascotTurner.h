#pragma once

#include "Engine/Ui/Element.h"

namespace Tornik::Runner
{
class MenuMascot;
}

namespace Tornik::UI
{
// Lets a finger on an element turn the player's character, which faces the viewer again by itself. A tap makes it
// cheer.
class MascotTurner
{
public:
    MascotTurner(Ui::Element& surface, Ref<Runner::MenuMascot> mascot);

private:
    void Drag(float distance);
    void Ease();

    Ui::Element& _surface;
    Ref<Runner::MenuMascot> _mascot;
    bool _isHeld = false;
    bool _hasTurned = false; // since it is held
    float _x = 0;            // of the finger
};
}
