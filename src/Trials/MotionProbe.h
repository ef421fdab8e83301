#pragma once

#include <cstddef>
#include <string>

#include "Engine/Scene/Component.h"

namespace Tornik::Runner
{
class MenuMascot;
}

namespace Tornik::UI
{
// Writes down for so many seconds how the menu's character moves, frame by frame, while it is made to do something:
// motion-probe.csv. Sits on the character's object.
class MotionProbe final : public Component
{
public:
    MotionProbe(Runner::MenuMascot& mascot, double seconds) : _mascot(mascot), _seconds(seconds) {}

    void LateFrame() override;

private:
    void Act(double since);
    void Finish();

    Runner::MenuMascot& _mascot;
    const double _seconds;
    double _start = -1;     // game time
    std::size_t _acted = 0; // moves
    std::string _rows;
};
}
