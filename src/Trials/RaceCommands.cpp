/*
 * Holds the table of commands that lead to a race, a lesson, a demo or the determinism check.
 * Build works on a scene and adds a RaceTrial, which takes the line of words apart again by
 * itself; Open works from the menu. Much of what Open starts has to wait for the menu, so it
 * returns before the work is done.
 */
#include "Trials/RaceCommands.h"

#include <array>

#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Text.h"
#include "Bots/DeterminismProbe.h"
#include "Engine/Device/Device.h"
#include "Engine/Scene/Scene.h"
#include "Services/AutoTest.h"
#include "Services/GameLog.h"
#include "Services/GameSession.h"
#include "Services/Moments.h"
#include "Trials/NamedWords.h"
#include "Trials/Online/OnlineTrial.h"
#include "Trials/Race/PhantomTour.h"
#include "Trials/RaceTrial.h"
#include "Trials/Tours/TourEnd.h"
#include "Trials/Tours/WhenHere.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
namespace
{
// True each time, so it can stand last in a condition: the trial is added only if all that stands
// before it holds.
bool Race(Scene& scene, const std::string& line)
{
    scene.Add("Trial").Add<RaceTrial>(line);
    return true;
}

Task<TourEnd::Faults> CompareDeterminism(MenuContext& menu)
{
    // There is nothing to do on arrival, hence the empty function; the wait alone matters, as the
    // toast needs the menu.
    co_await WhenHere(menu, [] {});
    const std::string numbers = Bots::DeterminismProbe::Run().Short();
    menu.Toast("determinizm · " + numbers);
    Services::GameLog::Info(
        Format("Determinizm: {0} ({1}, {2})", numbers, Device::OperatingSystem(), Device::Processor()));
    Files::Replace(Device::DataFile("determinism.txt"), Bots::DeterminismProbe::Trace());
    // No faults come back whatever the numbers are, as there is nothing here to hold them against:
    // that takes the log or the file of a second device.
    co_return TourEnd::Faults{};
}
}

CommandList RaceCommands()
{
    using Core::Meta::CampStep;
    // The phantom tour is prepared before its race, and only if the line ends with the word:
    // "level 0 2 phantom" asks for it, "level 0 2 phantom mute" doesn't. If Prepare says false, no
    // trial is added. For "camp" it is enough that a number follows, even 0, as the test is
    // whether it could be read.
    return {
        {.Words = "play WORDS", .Does = "leaves the first menu to the player; those that follow do what WORDS say"},
        {.Words = "level WORLD LEVEL [story|guided as NAME pilot|coachpilot names flyer FLYER mute "
                  "dodgelesson leave|menu|blackout|dark SECONDS "
                  "atmo|strip|judder|camera shots off|phantom]",
         .Does =
             "a race without the menu, again and again; names: against people, as it looks online; atmo, strip and "
             "phantom photograph it and are done; camera writes down how the view moves, with off nothing shakes it",
         .Build = [](Scene& scene, const std::string& line)
         { return (!line.ends_with(" phantom") || PhantomTour::Prepare()) && Race(scene, line); },
         .Open = [](MenuContext&, const std::string&) { return true; }},
        {.Words = "lesson LESSON [watch pilot]",
         .Does = "a lesson of the guide, 1 to 7, and its pictures",
         .Open =
             [](MenuContext& menu, const std::string& line)
         {
             // The same line is opened again when the lesson leads back to the menu. Without this
             // branch the lesson would start anew instead of ending the run.
             if (Services::GameSession::Current().ReturnToGuideRequested) // back from it
             {
                 Services::Moments::Tell(menu.Root.Get(), 1500, "rehber-donus");
                 Services::Moments::End(menu.Root.Get(), 2500);
                 return true;
             }
             OnlineTrial::GiveName();
             // "lesson 3" gives 3; "lesson" alone, or with a word that is no number, gives 1.
             const auto lesson = Text::ParseInt(AutoTest::WordAfter(line, "lesson")).value_or(1);
             const bool isWatched = AutoTest::HasWord(line, "watch");
             if (isWatched || AutoTest::HasWord(line, "pilot")) // it comes to its end
                 TourEnd::Expect();
             // The lesson and the flag are copied, as this function has returned by the time the
             // menu is here. The menu is held by reference and must outlive the wait.
             WhenHere(menu, [&menu, lesson, isWatched] { menu.StartLesson(static_cast<CampStep>(lesson), isWatched); })
                 .Forget();
             return true;
         }},
        {.Words = "camp [fromstart|LESSON watch|pilot miss|warmup|single pausetour]",
         .Does = "the training where the player has got to, or from its start; with a number that lesson, without the "
                 "menu",
         .Build = [](Scene& scene, const std::string& line)
         { return Text::ParseInt(AutoTest::WordAfter(line, "camp")) && Race(scene, line); },
         .Open =
             [](MenuContext& menu, const std::string& line)
         {
             // Meant for a line without a number, such as "camp fromstart", for which Build says
             // false. "camp 2 watch" gets its race from Build.
             OnlineTrial::GiveName();
             if (AutoTest::HasWord(line, "pilot"))
                 TourEnd::Expect();
             // Both are literals, so the view still holds when the waiting lambda uses it.
             const std::string_view via = AutoTest::HasWord(line, "fromstart") ? "settings" : "autotest";
             WhenHere(menu, [&menu, via] { menu.StartCamp(via); }).Forget();
             return true;
         }},
        {.Words = "demo ITEM [counter|try flyer FLYER]",
         .Does = "what an item does, and what one does about it",
         .Build = [](Scene& scene, const std::string& line)
         { return AutoTest::ItemWord(line, "demo") != Core::ItemKind::None && Race(scene, line); },
         .Open =
             [](MenuContext&, const std::string& line)
         {
             // Build says false to ItemKind::None. Here that is told with the whole line, and
             // false is the answer to the command.
             TourEnd::Tell(std::array{"there is no such item: " + line});
             return false;
         }},
        {.Words = "determinism",
         .Does = "a race of bots in numbers that must be the same on every device, and its steps: determinism.txt",
         .Open =
             [](MenuContext& menu, const std::string&)
         {
             // True says that the comparison was begun, not that it is done.
             TourEnd::Of(CompareDeterminism(menu));
             return true;
         }},
    };
}
}
