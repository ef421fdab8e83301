#include "Race/Hud/RaceHud.h"
#include "Race/Modes/CampLesson.h"
#include "Services/L.h"
#include "Services/Moments.h"

// What the race teaches, and how.
namespace Tornik::Race
{
using Core::Lessons::CoachTarget;

void RaceHud::BuildLessons()
{
    _dodge.emplace(_race, *_root);
    _dodge->OnDodged = [this](bool isPerfect)
    { _word->Say(L::T(isPerfect ? "KUSURSUZ!" : "SIYIRDIN"), BigWord::Weight::Praise, false); };
    _dodge->OnMistimed = [this](Core::Meta::DodgeTiming::Hint hint) { _tips->Tell(hint); };
    _coach.emplace(_race, *_root);
    _coach->OnMarked = [this](std::int32_t entrant)
    {
        constexpr double Seconds = 0.3;
        _tags->ShowFor(entrant, Seconds);
    };
    _reveal.emplace(_race, *_root);
    _reveal->OnBoxNear = [this](SlotButton::Holds slot)
    {
        const bool isPower = slot == SlotButton::Holds::Power;
        if (!_coach->IsOnSlot() && !_card->IsShown())
            (isPower ? _power : _attack)->CallOut(L::T("KUTU AL"));
        Services::Moments::Tell(_root.Get(), 350, isPower ? "box-call" : "box-call-attack");
    };
    _tips.emplace(_race, *_root);
    _demo.emplace(_race, *_root);
    _camp.emplace(_race, *_root);
}

void RaceHud::UpdateLessons(const Core::RunnerState& state)
{
    const bool isCoachPlaying = _race.Camp() && _race.Camp()->Session().DemoActive();
    if (std::exchange(_wasCoachPlaying, isCoachPlaying) && !isCoachPlaying)
        ForgetCoach();
    _demo->Update();
    _camp->Update(_word->IsShown());
    const Core::Lessons::CoachPrompt prompt = _race.Prompt();
    _dodge->Update(prompt.Active && prompt.Target != CoachTarget::None, _camp->NoteBottom());
    _coach->Update(prompt, _dodge->IsGreen());
    _card->Update();
    _reveal->Update(state);
    if (_coach->IsOnSlot() || _card->IsShown()) // they stand in the same place
        for (auto* const slot : {&_power, &_attack})
            (*slot)->EndCallOut();
    const bool isBusy =
        _coach->Target() != CoachTarget::None || _card->IsShown() || _power->IsCallingOut() || _attack->IsCallingOut();
    _tips->Update(state, isBusy);
}

void RaceHud::ForgetCoach()
{
    _dodge->Forget();
    _reveal->Forget();
    _word->Drop();
    _seenLandings = _race.PlayerSim()->State().LandingCount;
}
}
