/*
 * Photographs the moments that screens report, and presses and types in the newcomer's place.
 * Listen hooks into Moments; from then on See gets a moment's element, delay and name, Keep plans
 * the picture, Take judges it, and in a first launch some names also set off presses. When an end
 * is reported, Finish writes the files and tells the faults, unless the first launch still has its
 * guided race ahead. All of it gathers in s_seen, which outlasts the scenes that the tour passes
 * through.
 */
#include "Trials/Tours/TutorialTour.h"

#include <algorithm>
#include <array>
#include <exception>
#include <set>

#include "Base/Files.h"
#include "Base/Format.h"
#include "Core/Meta/Story/FirstLaunch.h"
#include "Core/Meta/Story/FirstSteps.h"
#include "Engine/Device/Device.h"
#include "Engine/Ui/Panel.h"
#include "Kit/PointerTap.h"
#include "Services/AutoTest.h"
#include "Services/GameLog.h"
#include "Services/GameSession.h"
#include "Services/Moments.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"
#include "Services/SceneOverlay.h"
#include "Services/ServiceLocator.h"
#include "Trials/Online/OnlineTrial.h"
#include "Trials/Tours/After.h"
#include "Trials/Tours/FitReport.h"
#include "Trials/Tours/TourEnd.h"
#include "Trials/Tours/Typing.h"
#include "Trials/Tours/UiAuditTour.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI::TutorialTour
{
namespace Moments = Services::Moments;
using Services::SaveService;

namespace
{
constexpr std::string_view FirstLaunch = "tutorial tour";

struct Seen
{
    std::int32_t Shots = 0;
    // Keep raises it when a picture is planned and Take lowers it after judging, so what is left
    // in the report are pictures that were never judged.
    std::int32_t Pending = 0; // of them
    // Each with the number of scene loads before it, as "2 guide", so a name is free again after
    // the next load.
    std::set<std::string> Names;
    FitReport Report;
};
Seen s_seen; // in this run

bool IsMeantBy(std::string_view command)
{
    // The blank in "demo " and "lesson " asks for something after the word, while "camp" also fits
    // longer words that begin with it.
    constexpr std::array<std::string_view, 5> Beginnings = {FirstLaunch, "demo ", "camp", "lesson ", "reintro"};
    return std::ranges::any_of(Beginnings, [command](std::string_view begin) { return command.starts_with(begin); }) ||
           AutoTest::HasWord(command, "coach");
}

bool IsFirstLaunch()
{
    return AutoTest::Command().starts_with(FirstLaunch);
}

// ---- Pictures and what is wrong with them

Task<> Uncovered(Ui::Element& root)
{
    constexpr std::int64_t LookMs = 50;
    if (!Services::SceneOverlay::Covering())
        co_return;
    // Looks every 50 ms, then waits once more: a cover that goes after 120 ms is noticed at about
    // 150, and the picture comes at about 200. Without a cover there is no wait at all.
    while (Services::SceneOverlay::Covering())
        co_await After(root, LookMs);
    co_await After(root, LookMs); // until that shows
}

Task<> Take(std::string name)
{
    // The root of the whole panel, not the element that the moment came from: that one only times
    // the picture.
    const Ref<Ui::Element> root(&Ui::Panel::Current().Root());
    if (!name.ends_with("curtain.png")) // all others mean what lies below
        co_await Uncovered(*root);
    const std::string error = co_await TourEnd::ErrorOf(s_seen.Report.Judge(root, name, name));
    // Lowered whether judging worked or not. A failure goes to the log and is no fault of the
    // tour.
    --s_seen.Pending;
    if (!error.empty())
        Services::GameLog::Warn("Ogretim turu karesi yazilamadi: " + error);
}

// Each thing once in a scene: a lesson says the same word at every obstacle.
void Keep(Ui::Element& where, std::int64_t ms, const std::string& name)
{
    const auto* const flow = Services::ServiceLocator::TryGet<Services::SceneFlow>();
    if (!s_seen.Names.insert(Format("{0} {1}", flow ? flow->Loads() : 0, name)).second)
        return;
    // The number is given now, not when the picture is taken, so files are numbered in the order
    // in which they were planned, even if a later one has the shorter delay.
    ++s_seen.Pending;
    where.After(ms, [file = Format("tutorial-{0:00}-{1}.png", ++s_seen.Shots, name)] { Take(file).Forget(); });
}

void WriteReport()
{
    Ui::Panel& panel = Ui::Panel::Current();
    const Rect safe = UiAuditTour::SafeArea(panel.Root());
    const Vec2 screen = panel.ToPixels({panel.Root().WorldRect().Width, panel.Root().WorldRect().Height});
    Files::Replace(Device::DataFile("camp-audit.txt"),
                   Format("# kamp turu UiFitAudit · ekran {0:0}x{1:0} px", screen.X, screen.Y) +
                       Format(" · guvenli alan x {0:0}-{1:0}, y {2:0}-{3:0} · olculmeyen kare {4}\n", safe.X,
                              safe.Right(), safe.Y, safe.Bottom(), s_seen.Pending) +
                       s_seen.Report.Text + s_seen.Report.Totals());
    // Comes after the report, so whoever waits for this file doesn't read the other one before it
    // had its turn.
    Files::Replace(Device::DataFile("tutorial-done.txt"), std::to_string(s_seen.Shots));
}

// What is learned ends, but the first launch goes on into the first race.
void Finish()
{
    // A file that can't be written must not keep the code below from telling the end, which the
    // program waits for after Expect.
    try
    {
        WriteReport();
    }
    catch (const std::exception& error)
    {
        Services::GameLog::Warn(std::string("Ogretim turu bitis dosyasi yazilamadi: ") + error.what());
    }
    // While the guided race is owed in a first launch, the tour stays open and a later end comes
    // here again. Other commands end at the first one.
    if (!IsFirstLaunch() || !Core::Meta::FirstSteps::GuidedOwed(SaveService::State()))
        TourEnd::Tell(s_seen.Report.Faults);
}

// ---- What the newcomer does

Task<> Press(Ui::Element& sheet, std::int64_t ms, std::string button)
{
    // The button is looked up only after the wait, when the sheet has had time to build. Its name
    // is held by value because callers go on at once and their string is gone by then.
    co_await After(sheet, ms);
    const Ui::Element* const found = sheet.Find(button);
    if (!found || !PointerTap::Tap(*found))
        s_seen.Report.Faults.push_back("there is no way to press " + button);
}

Task<> Type(Ui::Element& sheet, std::int64_t ms, std::string keys, std::string text)
{
    constexpr std::int64_t KeyMs = 150;
    co_await After(sheet, ms);
    for (const char letter : text)
    {
        // Takes one byte at a time, so the text must be plain ASCII: a letter of several bytes
        // would be looked up in pieces. A letter without a key adds a fault, and typing goes on
        // with the next.
        const Ui::Button* const key = KeyFor(*sheet.Find(keys), std::string_view(&letter, 1));
        if (!key || !PointerTap::Tap(*key))
            s_seen.Report.Faults.push_back("a letter can't be typed of " + text);
        co_await After(sheet, KeyMs);
    }
}

void GiveName(Ui::Element& sheet)
{
    // All three delays count from the same moment. Ten characters at 150 ms each, from 1600, are
    // typed by about 3100, well before the picture at 4200 and the tap at 4600.
    Type(sheet, 1600, "nick-keys", "Yol Gezgin").Forget();
    Keep(sheet, 4200, "nick-typed");
    sheet.After(4600,
                [&sheet]
                {
                    if (const Ui::Element* const done = sheet.FindClass("kb__key--done"))
                        PointerTap::Tap(*done);
                });
}

void GiveCode(Ui::Element& sheet)
{
    // Six characters from 1700 are done by about 2600. The code is typed for the picture only:
    // what is pressed afterwards is ref-skip.
    Type(sheet, 1700, "ref-keys", "ABC234").Forget();
    Keep(sheet, 4600, "invite-typed");
    Press(sheet, 5200, "ref-skip").Forget();
}

void ChooseGuide(Ui::Element& sheet)
{
    const bool skips = AutoTest::HasWord(AutoTest::Command(), "skip");
    Press(sheet, 2700, skips ? "guide-skip" : "guide-learn").Forget();
    if (!skips)
        return;
    // Timed on the panel's root, because these pictures are of home, when the sheet may be gone.
    Ui::Element& panel = Ui::Panel::Current().Root();
    Keep(panel, 4200, "home-reveal");
    Keep(panel, 5900, "home-after");
    panel.After(6500,
                []
                {
                    // Not through Finish, which would tell nothing if the guided race were still
                    // owed.
                    WriteReport();
                    TourEnd::Tell(s_seen.Report.Faults);
                });
}

void See(Ui::Element& where, std::int64_t ms, const std::string& name)
{
    const std::string command = AutoTest::Command();
    if (!IsMeantBy(command))
        return;
    Keep(where, ms, name);
    // A lesson waits on its result for a press; without this one it would stay there.
    if (command.starts_with("lesson ") && name.ends_with("-sonuc"))
        Press(where, 2500, "camp-to-guide").Forget();
    if (!IsFirstLaunch())
        return;
    if (name == "nick")
        GiveName(where);
    else if (name == "invite-card")
        GiveCode(where);
    else if (name == "guide")
        ChooseGuide(where);
}

// ---- What it begins with

// Who has a name and no race yet is shown home first.
bool LaunchFirst(MenuContext& menu, const std::string& /*line*/)
{
    Services::GameSession::Current().DebugCoach = true; // nobody else plays
    const auto& state = SaveService::State();
    // Only before the first picture is this a fault. When the menu opens again later in the run,
    // the tour's own race may have settled what was owed.
    if (s_seen.Shots == 0 && !Core::Meta::FirstSteps::GuidedOwed(state))
    {
        TourEnd::Tell(std::array{std::string("this player has raced before")});
        return false;
    }
    TourEnd::Expect();
    // Without a name there is nothing to do here: the name sheet reports its moment, and See
    // answers it.
    if (Core::Meta::FirstLaunch::NeedsName(state) || !Core::Meta::FirstSteps::GuidedOwed(state))
        return false;
    Keep(*menu.Root, 2600, "home");
    menu.Root->After(3200, [&menu] { menu.StartGuided("auto"); });
    return false;
}

bool ShowNewCamp(MenuContext& menu, const std::string& line)
{
    static bool s_isFirst = true;
    if (AutoTest::HasWord(line, "pilot")) // it comes to its end
        TourEnd::Expect();
    // Before the refresh, so that home shows the name.
    OnlineTrial::GiveName();
    menu.Home->RefreshAll();
    // The exchange stands first so that it happens on every call: "fresh" resets the training at
    // the first menu of the run only, and a later menu can't begin it again.
    if (std::exchange(s_isFirst, false) && AutoTest::HasWord(line, "fresh"))
        SaveService::State().CampV2Seen = false;
    Ui::Element& panel = Ui::Panel::Current().Root(); // the menu may not last
    panel.After(1200,
                [&panel]
                {
                    // Decided after the 1200 ms, when it shows whether the training has begun by
                    // itself. If not, home is photographed at 2500, before the end at 3500.
                    const bool isOnItsWay = Services::SceneFlow::IsRacing();
                    Keep(panel, isOnItsWay ? 0 : 2500, isOnItsWay ? "reintro-curtain" : "reintro-home");
                    if (!isOnItsWay)
                        Moments::End(&panel, 3500); // coins fly first
                });
    return false;
}
}

void Listen()
{
    // The hooks stay for the whole run and ask for the command at each call, so it need not be
    // known yet when Listen runs.
    Moments::Seen = &See;
    Moments::Kept = [] { return IsMeantBy(AutoTest::Command()); };
    Moments::Ended = [](Ui::Element& where, std::int64_t ms)
    {
        if (IsMeantBy(AutoTest::Command()))
            where.After(ms, &Finish);
    };
}

CommandList Commands()
{
    return {
        {.Words = "tutorial tour [skip]",
         .Does = "the first launch of a player who has just come: name, training and first race, photographed and "
                 "judged; skip goes home instead",
         .Open = &LaunchFirst},
        {.Words = "reintro [fresh pilot]",
         .Does = "the new training, for a player who has raced before there was one",
         .Open = &ShowNewCamp},
    };
}
}
