#pragma once

#include <vector>

#include "Engine/Ui/Element.h"
#include "Race/RaceStage.h"

namespace Tornik
{
class Camera;
}

namespace Tornik::Race
{
// A pin over every rival that carries something: a coin for an attack, another for any other item.
class RivalMarks
{
public:
    RivalMarks(const RaceStage& stage, Ui::Element& root); // the race's document, which outlives the marks

    void Update(); // every frame
    // How far over a runner's mark point there is room for more, in panel units.
    [[nodiscard]] float MarkLift(std::size_t entrant) const;
    // How much higher something has to stand so that it covers no pin.
    [[nodiscard]] float RiseOver(Rect place) const;
    // Whether it would stand before the line that says how to get away, or a name on the way to the finish.
    [[nodiscard]] bool CoversAdvice(const Rect& place) const;
    [[nodiscard]] static bool Covers(const Rect& place, const Ui::Element* text); // that may be none, or not shown

private:
    struct Pin
    {
        Ui::Element* Root = nullptr; // none for the player
        Ui::Element* Body = nullptr;
        Ui::Element* Attack = nullptr;
        Ui::Element* Power = nullptr;
        bool IsOn = false;
        float Scale = 1;
        Rect Place; // panel units
    };

    [[nodiscard]] static Pin BuildPin(Ui::Element& layer);
    // Moves the pin there. False when it wouldn't be seen whole.
    bool PlacePin(Pin& pin, const Camera& camera, Vec3 point) const;

    const RaceStage& _stage;
    const Ui::Element* _escape; // what to do next time
    const Ui::Element* _coach;  // what to do now
    std::vector<Ui::Element*> _names;
    std::vector<Pin> _pins; // by entrant
};
}
