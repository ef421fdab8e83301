#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "Core/Lessons/CoachPrompt.h"
#include "Engine/Ui/Controls.h"
#include "Kit/Painted/HandGlyph.h"
#include "Race/RaceController.h"

namespace Tornik::Race
{
// What the coach asks for now: a word over the control it means, with a hand that presses it, or the key of whoever has
// keys or a gamepad in hand. Rings show whom an ability would strike.
class CoachHand
{
public:
    CoachHand(const RaceController& race, Ui::Element& root); // the race's document, which outlives the hand

    void Update(const Core::Lessons::CoachPrompt& prompt, bool isDodgeNow); // every frame

    [[nodiscard]] Core::Lessons::CoachTarget Target() const { return _target; }
    [[nodiscard]] bool IsOnSlot() const
    {
        return _target == Core::Lessons::CoachTarget::Item || _target == Core::Lessons::CoachTarget::Skill;
    }

    std::function<void(std::int32_t entrant)> OnMarked; // every frame in which a ring shows them; may be empty

private:
    void Say(const Core::Lessons::CoachPrompt& prompt, bool isDodgeNow);
    void Place(double since);                             // lesson time
    [[nodiscard]] const Ui::Element* ShownButton() const; // of the target; none while a gamepad needs no buttons
    [[nodiscard]] bool IsOnLabelledButton() const;
    void MarkTargets(const Core::Lessons::CoachPrompt& prompt) const;

    const RaceController& _race;
    Ui::Element* _layer = nullptr;
    Ui::Label* _word = nullptr;
    Ui::Label* _key = nullptr;
    UI::HandGlyph* _hand = nullptr;
    std::vector<Ui::Element*> _buttons; // by target; what the document lacks is none
    std::vector<Ui::Element*> _rings;   // by entrant
    Core::Lessons::CoachTarget _target = Core::Lessons::CoachTarget::None;
    double _since = -1; // when the prompt came that is shown, or was last
};
}
