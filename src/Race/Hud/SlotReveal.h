#pragma once

#include <cstdint>
#include <functional>

#include "Core/Lessons/CoachPrompt.h"
#include "Engine/Ui/Controls.h"
#include "Race/Hud/SlotButton.h"
#include "Race/RaceController.h"

namespace Tornik::Race
{
// In a race that teaches, the button of a slot stays away until there is something to learn about it: the first box
// that fills it comes near.
class SlotReveal
{
public:
    SlotReveal(const RaceController& race, Ui::Element& root); // the race's document, which outlives this

    void Update(const Core::RunnerState& state); // every frame
    void Forget();                               // what was done in the player's seat so far

    std::function<void(SlotButton::Holds)> OnBoxNear;

private:
    void WatchBoxes(const Core::RunnerState& state);

    const RaceController& _race;
    Ui::Element* _powerWrap = nullptr;
    Ui::Element* _attackWrap = nullptr;
    bool _isPowerKnown = false;
    bool _isAttackKnown = false;
    std::int32_t _cuedBox = -1;
};
}
