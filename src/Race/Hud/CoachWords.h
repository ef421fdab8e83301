#pragma once

#include <string_view>

#include "Core/Lessons/CoachPrompt.h"
#include "Engine/Scene/Component.h"
#include "Engine/Ui/Controls.h"
#include "Race/RaceController.h"

namespace Tornik::Race
{
// What the coach of a lesson or of a demonstration says: what comes, what to press now on the device in hand, and how
// the last try went.
class CoachWords final : public Component
{
public:
    explicit CoachWords(RaceController& race) : _race(race) {}

    void Started() override;
    void Frame() override;
    void Destroyed() override;

private:
    void ShowPrompt(const Core::Lessons::CoachPrompt& prompt);
    void ShowLesson(const RaceController::CampLesson& lesson);
    static void Say(Ui::Label* label, std::string_view text); // Turkish

    RaceController& _race;
    Ref<Ui::DocumentRoot> _root; // none in an ordinary race
    Ui::Label* _title = nullptr;
    Ui::Label* _note = nullptr;
    Ui::Label* _word = nullptr;
    Ui::Label* _key = nullptr;
    Ui::Element* _choice = nullptr;
};
}
