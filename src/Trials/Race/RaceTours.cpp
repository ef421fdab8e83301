/*
 * Plays scripted tours over a running race, chosen by the words of the command line. Created
 * settles whether the audit wants this race and gives the rivals their names; Started then sets
 * off each wanted tour as a coroutine of its own. These wait, press buttons and record pictures
 * side by side, all on the one document of the HUD and the one race. What belongs to a room is
 * started only in an online race, and what belongs to the guide only where there is a camp.
 */
#include "Trials/Race/RaceTours.h"

#include "Kit/PointerTap.h"
#include "Race/Hud/RaceHud.h"
#include "Race/Modes/CampLesson.h"
#include "Race/RaceController.h"
#include "Services/AutoTest.h"
#include "Services/GameLog.h"
#include "Services/Moments.h"
#include "Services/Net/NetLog.h"
#include "Services/Net/NetService.h"
#include "Trials/Previews/Preview.h"
#include "Trials/Tours/After.h"
#include "Trials/Tours/TourEnd.h"
#include "Trials/Tours/UiAuditTour.h"

namespace Tornik::UI
{
namespace Moments = Services::Moments;
using Core::ItemKind;

namespace
{
// A name the root doesn't hold is passed over, so a tour goes on without that button.
void Press(const Ui::Element& root, std::string_view name)
{
    if (const Ui::Element* const button = root.Find(name))
        PointerTap::Tap(*button);
}
}

// Before there is a glass, which asks once who runs.
void RaceTours::Created()
{
    // Kept in a field, as Started needs the same answer again.
    _isAudited = UiAuditTour::TakeRaceStep();
    if (_isAudited || AutoTest::HasWord(_line, "names"))
        NameRivals();
}

void RaceTours::NameRivals()
{
    Race::RaceStage& stage = _race.Stage();
    stage.HidesBots = true;
    // The widest nick stands beside one of three letters, one of two words and one with Turkish
    // letters, so a single picture tries the labels at both ends of their width.
    stage.PlayerNames = {"", std::string(WidestNick), "Oyuncu 2", "Ece", "Yol Gezgin", "Ayşegül", "Kaan", "Oyuncu 7"};
}

void RaceTours::Started()
{
    if (_isAudited)
    {
        // Both run at once: the cards wait for the preview to end, a moment that the fixed times
        // in Audit can't know.
        TourEnd::OnError(Audit());
        TourEnd::OnError(AuditCards());
    }
    if (_race.Camp() && AutoTest::HasWord(_line, "pausetour"))
        Pause().Forget();
    // Miss dereferences the camp and its pilot unasked, so both must be there before it starts.
    if (_race.Camp() && _race.Camp()->Lesson() == Core::Lessons::CampStep::Dodge && _race.Camp()->Pilot() &&
        AutoTest::HasWord(_line, "miss"))
        Miss().Forget();
    if (_race.Online())
        StepInOnline();
}

void RaceTours::StepInOnline()
{
    // All three are started whatever the line says, as AtSecond drops a word whose number isn't
    // above zero. "menu 12" presses pause once the race is 12 seconds old.
    AtSecond("menu",
             [this]
             {
                 Press(*_hud.Document(), "pause");
                 Services::Net::NetLog::Write("gelistirme: yaris ici menu acildi");
             })
        .Forget();
    AtSecond("blackout",
             [this]
             {
                 // "dark 5" asks for 5 seconds; without a number above zero it is 3. The link is
                 // looked up when the second has come, as it may be gone by then.
                 const double seconds = AutoTest::NumberAfter(_line, "dark");
                 if (_race.Link())
                     _race.Link()->Net().DebugBlackout(seconds > 0 ? seconds : 3);
             })
        .Forget();
    AtSecond("leave",
             [this]
             {
                 Services::GameLog::Info("Race: gelistirme AYRIL (autotest)");
                 _race.LeaveOnline();
             })
        .Forget();
}

Task<> RaceTours::AtSecond(std::string_view word, std::function<void()> act)
{
    const double seconds = AutoTest::NumberAfter(_line, word);
    if (seconds <= 0)
        co_return;
    // Started is asked first, so the clock is read only once the race runs. It is looked at once a
    // frame: act comes on the first frame at or past the second, not exactly on it.
    while (!_race.Race()->Started() || static_cast<double>(_race.Race()->ElapsedRaceTime()) < seconds)
        co_await NextFrame(Waits);
    act();
}

Task<> RaceTours::Miss()
{
    Core::Lessons::DemoInput& coach = *_race.Camp()->Pilot();
    // The coach lets threats through until the director has counted one error, and dodges again
    // from then on. An error already counted ends the wait at once.
    coach.DodgeThreats = false;
    while (_race.Camp()->Director().Errors() == 0)
        co_await NextFrame(Waits);
    coach.DodgeThreats = true;
}

Task<> RaceTours::Audit()
{
    Ui::Element& root = *_hud.Document();
    const auto record = [&root](const char* name) { return UiAuditTour::Record(Ref<Ui::Element>(&root), name); };
    // The waits add up, besides what recording takes: banner at 1600, intro at 6000, teaching at
    // 12700, race at 16000, pause pressed at 21000 and its picture at 22500. A changed wait moves
    // all that follow.
    co_await After(root, 1600);
    co_await record("race-banner");
    co_await After(root, 4400);
    co_await record("race-intro");
    co_await After(root, 6000);
    _hud.Explain(ItemKind::Saw);
    _hud.TellEscape(ItemKind::Missile);
    co_await After(root, 700);
    co_await record("race-teach");
    co_await After(root, 2300);
    _hud.TellUse(ItemKind::Saw);
    co_await After(root, 1000);
    co_await record("race");
    co_await After(root, 5000);
    Press(root, "pause");
    co_await After(root, 1500);
    co_await record("race-pause");
    co_await After(root, 1000);
    _race.ExitRace();
}

Task<> RaceTours::AuditCards()
{
    Ui::Element& root = *_hud.Document();
    while (_race.Race()->IsPreview())
        co_await NextFrame(Waits);
    co_await After(root, 1000);
    co_await UiAuditTour::Record(Ref<Ui::Element>(&root), "race-cards");
}

Task<> RaceTours::Pause()
{
    Ui::Element& root = *_hud.Document();
    co_await After(root, 2500);
    Press(root, "pause");
    Moments::Tell(&root, 800, "pause");
    co_await After(root, 1300);
    if (_race.GuideOwed()) // else the button leaves at once
        Press(root, "pause-exit");
    Moments::Tell(&root, 800, "pause-skip");
    Moments::End(&root, 1400);
}
}
