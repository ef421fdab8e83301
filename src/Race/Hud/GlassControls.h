#pragma once

#include <vector>

#include "Engine/Math/Vectors.h"

namespace Tornik
{
class Camera;
}
namespace Tornik::Ui
{
class Element;
}

namespace Tornik::Race
{
class RaceStage;

// The buttons are glass while they hide a runner, a box or an obstacle, or the way on where it rises behind them.
class GlassControls
{
public:
    GlassControls(const RaceStage& stage, Ui::Element& root); // the race's document, which outlives this

    void Update(); // every frame

private:
    void FindWhatMatters(const Camera& camera);

    struct Control
    {
        Ui::Element* Button;
        double ChangesFrom = 0; // game time, before which it stays as it is
    };

    const RaceStage& _stage;
    std::vector<Control> _controls;
    std::vector<Vec2> _mattering; // where things are on the screen that no button may hide
};
}
