#include "Race/Hud/CoachWords.h"

#include "Engine/Clock.h"
#include "Engine/Ui/Panel.h"
#include "Race/Input/GamepadReader.h"
#include "Race/Modes/CampLesson.h"
#include "Race/Modes/Demonstration.h"
#include "Services/L.h"
#include "UI/Kit/Kit.h"

namespace Tornik::Race
{
using namespace Core::Lessons;

namespace
{
std::string ControlName(CoachTarget target)
{
    constexpr PadAction Actions[] = {PadAction::Jump, PadAction::Jump, PadAction::Duck, PadAction::Item,
                                     PadAction::Skill};
    const PadAction action = Actions[static_cast<std::size_t>(target)];
    if (GamepadReader::Active())
        return PadGlyphs::Pad(GamepadReader::Family(), action);
    if (GamepadReader::Keys() && !InputDevices::Current().HasTouchscreen())
        return L::T(PadGlyphs::Keyboard(action));
    return L::T(PadGlyphs::Name(action));
}
}

void CoachWords::Started()
{
    if (!_race.Camp() && !_race.Demo())
        return;
    _root = Ref<Ui::DocumentRoot>(Ui::Panel::Current().Open("ui/coach.xml"));
    L::LocalizeTree(*_root);
    _title = _root->Find<Ui::Label>("coach-title");
    _note = _root->Find<Ui::Label>("coach-note");
    _word = _root->Find<Ui::Label>("coach-word");
    _key = _root->Find<Ui::Label>("coach-key");
    _choice = _root->Find("coach-choice");
    const auto on =
        [this](const char* name, void (RaceController::CampLesson::*lap)(), void (RaceController::CampLesson::*after)())
    {
        UI::Kit::OnClick(*_root->Find(name),
                         [this, lap, after]
                         {
                             if (RaceController::CampLesson* const lesson = _race.Camp())
                                 (lesson->*(lesson->OffersLap() ? lap : after))();
                         });
    };
    on("coach-again", &RaceController::CampLesson::LapAgain, &RaceController::CampLesson::LessonAgain);
    on("coach-done", &RaceController::CampLesson::LapSkip, &RaceController::CampLesson::ToGuide);
}

void CoachWords::Destroyed()
{
    if (_root)
        _root->Remove();
}

void CoachWords::Say(Ui::Label* label, std::string_view text)
{
    const std::string shown = text.empty() ? std::string() : L::T(text);
    if (label->Text() != shown)
        label->SetText(shown);
}

void CoachWords::Frame()
{
    if (!_root || !_race.Race())
        return;
    ShowPrompt(_race.Prompt());
    if (const RaceController::CampLesson* const lesson = _race.Camp())
        ShowLesson(*lesson);
    else if (const RaceController::Demonstration* const demo = _race.Demo();
             demo->Scenario().Variant == DemoVariant::Counter)
    {
        using Verdict = RaceController::Demonstration::Verdict;
        const Core::ItemKind item = demo->Scenario().Item;
        const bool isFresh = demo->VerdictLoop() == demo->Loops();
        Say(_title, demo->CoachTurn() ? "KOÇ GÖSTERİYOR" : "SIRA SENDE!");
        Say(_note, !isFresh                                ? ItemDemo::CounterHint(item)
                   : demo->LastVerdict() == Verdict::Shown ? ItemDemo::CounterShown
                   : demo->LastVerdict() == Verdict::Won   ? ItemDemo::CounterWin(item)
                                                           : ItemDemo::CounterMiss(item));
    }
}

void CoachWords::ShowPrompt(const CoachPrompt& prompt)
{
    std::string_view word = prompt.Active ? prompt.Word : std::string_view();
    bool isWaiting = prompt.Wait;
    if (prompt.Active && prompt.Lesson == LessonId::Dodge) // the moment is that of the threat
    {
        const Core::RunnerState& state = _race.PlayerSim()->State();
        const std::int32_t left = state.ThreatContactTick - _race.Race()->RaceTick();
        constexpr std::int32_t Reaction = 14; // ticks
        isWaiting = left > Reaction && !(_race.Camp() && _race.Camp()->Frozen());
        word = isWaiting ? WaitWord : NowWord;
    }
    Say(_word, word);
    _word->SetClass("coach__word--wait", isWaiting);
    const std::string key = prompt.Active && !isWaiting ? ControlName(prompt.Target) : std::string();
    if (_key->Text() != key)
        _key->SetText(key);
}

void CoachWords::ShowLesson(const RaceController::CampLesson& lesson)
{
    const CampDirector& director = lesson.Director();
    const double now = Clock::Frame().Real;
    Say(_title, lesson.Session().DemoActive() ? "KOÇ GÖSTERİYOR" : CampStrip::Title(lesson.Lesson()));
    Say(_note, lesson.Passed()           ? "GEÇTİN!"
               : director.LineShown(now) ? director.Line()
               : director.NoteShown(now) ? director.Note()
                                         : std::string_view());
    _choice->SetClass("hidden", !lesson.OffersLap() && !(lesson.Passed() && lesson.Alone()));
}
}
