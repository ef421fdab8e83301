/*
 * Walks through the steps of the menu, times, photographs and judges each, and may go on into a
 * quick race. Run puts a Tour into the scene that Scenes keeps, and s_tour leads later scenes back
 * to it. Its phase goes from Menu to Handed when the race is started and to Race when the race
 * claims it; the next call of Run finds the tour there and ends it. One FitReport collects
 * everything until Finish writes it, tells the faults and destroys the tour's owner.
 */
#include "Trials/Tours/UiAuditTour.h"

#include <set>
#include <string>
#include <utility>
#include <vector>

#include "Base/Dates.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Stopwatch.h"
#include "Base/Text.h"
#include "Engine/Device/Device.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Ui/Panel.h"
#include "Engine/Waits.h"
#include "Kit/SafeAreaPadding.h"
#include "Services/GameLog.h"
#include "Services/GameSession.h"
#include "Services/L.h"
#include "Trials/KeptGame.h"
#include "Trials/Previews/Preview.h"
#include "Trials/Previews/SamplePlayer.h"
#include "Trials/Tours/After.h"
#include "Trials/Tours/FitReport.h"
#include "Trials/Tours/MenuSteps.h"
#include "Trials/Tours/Only.h"
#include "Trials/Tours/TourEnd.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Menu/RoomCamera.h"

namespace Tornik::UI::UiAuditTour
{
namespace
{
constexpr const char* AllButRace = "menu";
constexpr const char* OnlyRace = "race";
constexpr std::int64_t FirstMs = 1900; // the menu comes in
constexpr std::int64_t HomeMs = 300;   // and between two steps
// Going over either limit adds a line to the report but no fault.
constexpr double SlowMs = 550;
constexpr double SlowOpeningMs = 300; // what a player notices

// Lives for as long as the tour, over all its scenes.
class Tour final : public Component
{
public:
    enum class Phase : std::uint8_t
    {
        Menu,
        Handed, // to a race that hasn't begun
        Race
    };
    Phase Now = Phase::Menu;

    Task<> Walk(MenuContext& menu, std::vector<const MenuStep*> steps, bool isWhole);
    Task<> Record(Ref<Ui::Element> root, std::string name);
    void ComeBack();

private:
    static std::string Header(const Ui::Element& root);
    Task<> Look(MenuContext& menu, const MenuStep& step);
    void MissSheets(Ui::Element& root);
    void Fail(const std::string& line);
    void Finish();

    const KeptPlayer _player;
    FitReport _report;
    std::set<std::string> _seen; // names of sheets
    // Counted up in Record alone, for menu and race together, so numbers run on over the scenes.
    std::int32_t _frames = 0;
};
Ref<Tour> s_tour;

std::string Tour::Header(const Ui::Element& root)
{
    const Rect safe = SafeArea(root);
    const Vec2 panel{root.WorldRect().Width, root.WorldRect().Height};
    const Vec2 screen = root.Panel() ? root.Panel()->ToPixels(panel) : Vec2();
    return Format("# Sigma denetimi · {0} · ekran {1:0}x{2:0} px · panel {3:0}x{4:0} birim · ", Device::Model(),
                  screen.X, screen.Y, panel.X, panel.Y) +
           Format("guvenli alan x {0:0}–{1:0}, y {2:0}–{3:0} · dil {4} · {5}\n", safe.X, safe.X + safe.Width, safe.Y,
                  safe.Y + safe.Height, L::English() ? "EN" : "TR",
                  Dates::ToText(Dates::NowMs(), "yyyy-MM-dd HH:mm", Dates::Zone::Local));
}

Task<> Tour::Walk(MenuContext& menu, std::vector<const MenuStep*> steps, bool isWhole)
{
    co_await After(*menu.Root, FirstMs);
    _report.Text = Header(*menu.Root);
    // Set before the first step, so that all of them are judged with it.
    SamplePlayer(menu).Nick = WidestNick;
    for (const MenuStep* const step : steps)
    {
        co_await Look(menu, *step);
        // Look has ended by now and its KeptGame is gone, so home is redrawn from the state that
        // this left.
        menu.Home->RefreshAll();
        menu.Nav.Redress();
        co_await After(*menu.Root, HomeMs);
        // After the wait, so that a toast that came up meanwhile isn't in the next picture.
        menu.Toaster->Clear();
    }
    // Only when every step was walked: after a selection, sheets of the steps left out would count
    // as missed.
    if (steps.size() == MenuSteps().size() + OtherSteps().size())
        MissSheets(*menu.Root);
    if (!isWhole)
    {
        Finish();
        co_return;
    }
    // Has to be set before Play, or the race would ask TakeRaceStep and be told that it isn't the
    // tour's.
    Now = Phase::Handed;
    Services::GameSession::Current().SelectedLevel = Core::LevelRef::QuickRace();
    menu.Play(L::T("HIZLI YARIŞ"), {});
}

Task<> Tour::Look(MenuContext& menu, const MenuStep& step)
{
    // Declared first, so it goes last: it covers the opening, the picture and CloseStep.
    const KeptGame kept;
    const Stopwatch opening;
    // Not awaited yet, so the time below is what the call itself takes before it returns, without
    // the waits of the step.
    Task<> opened = OpenStep(menu, step);
    // Record hasn't counted this step yet, hence the 1: with four frames so far, this says 05, and
    // so does the line after Record, without adding.
    if (const double ms = opening.Ms(); ms > SlowOpeningMs)
        _report.Text +=
            Format("# acilis {0:00}-{1}: {2:0} ms (en cok {3:0})\n", _frames + 1, step.Name, ms, SlowOpeningMs);
    // Timed a second time with the first drawing included, and written even when it was fast.
    if (step.Name.starts_with("news"))
    {
        co_await NextFrame(); // which draws it first
        _report.Text +=
            Format("# haberler acilis {0}: {1:0} ms (en cok {2:0})\n", step.Name, opening.Ms(), SlowOpeningMs);
    }
    // Awaited only after the timing. If opening fails, that is a fault, but the step is still
    // photographed and closed.
    const std::string error = co_await TourEnd::ErrorOf(std::move(opened));
    if (!error.empty())
        Fail(Format("## {0:00}-{1} acilamadi: {2}", _frames + 1, step.Name, error));
    if (step.Name.starts_with("shop"))
        _report.Text += Format("# kabin kamerasi {0}: {1}\n", step.Name, menu.Room->Describe());
    const Stopwatch watch;
    co_await Record(Ref<Ui::Element>(menu.Root.Get()), std::string(step.Name));
    if (const double ms = watch.Ms(); ms > SlowMs)
        _report.Text += Format("# olcum suresi {0:00}-{1}: {2:0} ms\n", _frames, step.Name, ms);
    // Must come before CloseStep, while the step's sheets are still visible.
    for (const auto* const sheet : menu.Root->All<Ui::Element>("sheet-layer"))
        if (!sheet->HasClass("hidden"))
            _seen.insert(sheet->Name());
    CloseStep(menu);
}

// Nobody would look at a sheet that no step opens.
void Tour::MissSheets(Ui::Element& root)
{
    // A sheet without a name is passed over, since the report couldn't say which one it is.
    for (const auto* const sheet : root.All<Ui::Element>("sheet-layer"))
        if (!sheet->Name().empty() && !_seen.contains(sheet->Name()))
            Fail("## " + sheet->Name() + ": no step of Tours/MenuSteps.cpp opens it");
}

void Tour::Fail(const std::string& line)
{
    _report.Text += line + "\n";
    _report.Faults.push_back(line);
}

Task<> Tour::Record(Ref<Ui::Element> root, std::string name)
{
    // The number is used up even if judging fails: the third frame, "shop", is "03-shop" in the
    // report and audit-03-shop.png on disk.
    const std::string label = Format("{0:00}-{1}", ++_frames, name);
    const std::string error = co_await TourEnd::ErrorOf(_report.Judge(root, label, "audit-" + label + ".png"));
    if (!error.empty())
        Fail(Format("## {0} olculemedi: {1}", label, error));
}

// There is a menu again.
void Tour::ComeBack()
{
    // Still in Menu, the menu was left in the middle of the walk; in Handed, the race never
    // claimed its step. Both are faults, and the report is written all the same.
    if (Now != Phase::Race)
        Fail(Now == Phase::Menu ? "## menuden cikildi" : "## yaris olculmedi");
    Finish();
}

void Tour::Finish()
{
    Files::Replace(Device::DataFile("ui-audit.txt"), _report.Text + _report.Totals());
    // Findings, not faults: this number can differ from the count that TourEnd gets.
    Files::Replace(Device::DataFile("audit-done.txt"), std::to_string(_report.Findings));
    Services::GameLog::Warn(Format("UiAuditTour: {0} adim, {1} bulgu, kapi {2} → ui-audit.txt", _frames,
                                   _report.Findings, _report.Faults.size()));
    // After the files, because the program may end with this frame. Destroying comes last, since
    // the lines before it use the tour's members.
    TourEnd::Tell(_report.Faults);
    Owner().Destroy();
}
}

void Run(MenuContext& menu, const std::string& only)
{
    // While a tour runs, a call means that a menu is back; what `only` says is ignored then.
    if (s_tour)
        return s_tour->ComeBack();
    const bool isRaceAlone = only == OnlyRace;
    // The file is asked only when the command names no steps. "shop" ignores it; an empty command
    // and "menu" both take their selection from it.
    const std::string words =
        only.empty() || only == AllButRace ? Files::TryReadText(Device::DataFile("audit-only.txt")).value_or("") : only;
    std::vector<const MenuStep*> steps;
    if (!isRaceAlone)
    {
        steps = AskedFor({MenuSteps(), OtherSteps()}, words);
        if (steps.empty())
            return;
    }
    s_tour = &Scenes::Kept().Add("UiAuditTour").Add<Tour>();
    TourEnd::Expect();
    // The race follows for "race", whose list of steps is empty, or when neither command nor file
    // selects anything. Walk ends before the tour does if there is a race, so only its errors are
    // listened for here.
    TourEnd::OnError(s_tour->Walk(menu, std::move(steps), isRaceAlone || (only.empty() && Text::IsBlank(words))));
}

bool TakeRaceStep()
{
    // Answers true once per tour: the phase moves on, so a second race, or one started during the
    // menu's steps, gets false.
    if (!s_tour || s_tour->Now != Tour::Phase::Handed)
        return false;
    s_tour->Now = Tour::Phase::Race;
    return true;
}

Task<> Record(Ref<Ui::Element> root, std::string name)
{
    // Does nothing without a tour, so a caller needn't ask first.
    if (s_tour && root)
        co_await s_tour->Record(root, std::move(name));
}

Rect SafeArea(const Ui::Element& root)
{
    const Ui::Panel* const panel = root.Panel();
    if (!panel)
        return {};
    const Ui::Edges insets = SafeAreaPadding::Insets(panel);
    const Vec2 size = panel->Size();
    // A panel of 1000 by 500 with insets of 40 left and right and 20 at the bottom gives x 40, y
    // 0, width 920 and height 480.
    return {insets.Left, insets.Top, size.X - insets.Left - insets.Right, size.Y - insets.Top - insets.Bottom};
}
}
