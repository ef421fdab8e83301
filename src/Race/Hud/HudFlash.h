#pragma once

#include <array>

#include "Core/Race/Element.h"
#include "Engine/Ui/Element.h"

namespace Tornik::Race
{
// Colours the whole screen for a moment when something happens to the player. Each effect has an overlay in the
// document; what is triggered again begins anew. All of it runs on real time, so a pause doesn't keep it.
class HudFlash
{
public:
    explicit HudFlash(Ui::Element& root); // the race's document, which outlives the flashes

    void Lightning(); // flashes twice, while the picture darkens between two bars
    void Hit();
    void Ash(float seconds);
    void Element(Core::Element element, float seconds); // one at a time

    void Update(float dt); // every frame

private:
    // Comes, stays and goes; In and Out are the shares of its length that it takes to.
    struct Effect
    {
        float In = 0;
        float Out = 1;
        float Peak = 1;
        Ui::Element* Overlay = nullptr;
        float Length = 1; // seconds
        float Life = 0;   // seconds left

        void Start(float seconds) { Life = Length = seconds; }
        [[nodiscard]] float Advance(float dt); // gives how much of it is to be seen
    };

    static void Set(Ui::Element* overlay, float opacity);
    void Bars(float amount);

    Effect _white{.Peak = 0.95f};
    Effect _dim{.In = 0.1f, .Out = 0.5f, .Peak = 0.78f};
    Effect _red{.Peak = 0.85f};
    Effect _ash{.In = 0.08f, .Out = 0.3f};
    Effect _element{.In = 0.1f, .Out = 0.35f};
    Effect _bars{.In = 0.08f, .Out = 0.25f};
    float _secondFlashIn = 0; // seconds
    Ui::Element* _barTop;
    Ui::Element* _barBottom;
    std::array<Ui::Element*, 10> _elements{}; // by Core::Element
};
}
