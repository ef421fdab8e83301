/*
 * Drives the menu with a made-up gamepad and notes where the focus can't go. Walk takes the asked
 * steps one by one: Look opens a step, lets PadReach judge it, photographs its starting place and
 * walks to the farthest stop. Afterwards settings and shop are worked by presses, each result held
 * against the state of the game. The coroutines run one after another on the same focus and write
 * into one report and one list of faults, which Finish saves at the end.
 */
#include "Trials/Tours/UiPadAudit.h"

#include <array>
#include <cmath>
#include <functional>
#include <memory>
#include <vector>

#include "Base/Dates.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Engine/Device/Device.h"
#include "Kit/PointerTap.h"
#include "Services/DebugShot.h"
#include "Services/GameLog.h"
#include "Services/PlayerSettings.h"
#include "Trials/KeptGame.h"
#include "Trials/Previews/SamplePlayer.h"
#include "Trials/Tours/After.h"
#include "Trials/Tours/MenuSteps.h"
#include "Trials/Tours/Only.h"
#include "Trials/Tours/PadReach.h"
#include "Trials/Tours/TourEnd.h"
#include "Trials/TrialPad.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Settings/SettingsSheet.h"
#include "UI/Shop/ShopSheet.h"

namespace Tornik::UI
{
namespace
{
constexpr std::int64_t FirstMs = 1900;
constexpr std::int64_t ShotMs = 420;
constexpr std::int64_t PressMs = 120;
constexpr std::int64_t AnswerMs = 600; // until what was pressed has done its work
// GoTo gives up after this many arrows. Look asks for a farthest stop within half of them, 30, so
// the real walk has 30 more to spare.
constexpr int MostPresses = 60;

class PadTour : public std::enable_shared_from_this<PadTour>
{
public:
    explicit PadTour(MenuContext& menu) : _menu(menu) {}

    Task<TourEnd::Faults> Walk(std::vector<const MenuStep*> steps)
    {
        // The pointer in Run is a temporary that ends with its statement. This copy lives in the
        // coroutine's frame and keeps the tour alive over all the waits.
        const auto self = shared_from_this();
        co_await Wait(FirstMs);
        _report = Format("# Kumanda odak denetimi · {0} · {1}\n", Device::Model(),
                         Dates::ToText(Dates::NowMs(), "yyyy-MM-dd HH:mm", Dates::Zone::Local));
        SamplePlayer(_menu);
        _pad.Press(PadButtons::Down); // from here on it speaks for the player
        co_await Wait(PressMs);
        for (const MenuStep* const step : steps)
        {
            co_await Look(*step);
            // The KeptGame in Look has ended by now, so the home screen is filled anew from what
            // is there after it.
            _menu.Home->RefreshAll();
        }
        _report += "## surus (onay, yon)\n";
        co_await DriveSettings();
        co_await DriveShop();
        Finish(steps.size());
        co_return _faults;
    }

private:
    [[nodiscard]] Task<> Wait(std::int64_t ms) const { return After(*_menu.Root, ms); }
    [[nodiscard]] PadReach Reach() const { return {*_menu.Focus, *_menu.Root}; }

    // The report has a heading above each group, so there the finding stands alone. The list of
    // faults has no headings and needs `where` in front.
    void Fail(const std::string& where, const std::string& what)
    {
        _report += "  " + what + "\n";
        _faults.push_back(where + "  " + what);
    }

    // ---- All screens

    Task<> Look(const MenuStep& step)
    {
        // Held until Look returns, so the step is closed before this ends.
        const KeptGame kept;
        const std::string label = Format("{0:00}-{1}", ++_number, step.Name);
        // A step that fails to open gives a text instead of ending the tour: it becomes a fault,
        // and whatever is on the screen is still judged.
        const std::string error = co_await TourEnd::ErrorOf(OpenStep(_menu, step));
        const PadReach reach = co_await ReachAtRest();
        const auto& map = reach.Map();
        // A negative First means that there is nothing to begin with; `first` is null then.
        Ui::Element* const first = map.First < 0 ? nullptr : map.Stops[static_cast<std::size_t>(map.First)].Element;
        _report += Format("## {0} · kapsam {1} · aday {2} · ulasilan {3} · ilk odak {4}\n", label,
                          PadReach::Name(map.Scope), map.Stops.size(), reach.Count(), PadReach::Name(first));
        if (!error.empty())
            Fail(label, "acilamadi: " + error);
        const auto faults = reach.Faults();
        for (const std::string& fault : faults)
            Fail(label, fault);
        // The whole map goes into the report only where something is wrong.
        if (!faults.empty())
            _report += reach.Describe();
        if (!_menu.Focus->RingShown()) // the step has touched the screen: the next press only shows where one is
            _pad.Press(PadButtons::Down);
        co_await Wait(PressMs);
        // The picture shows the starting place, and the walk to the farthest stop sets out from
        // it.
        _menu.Focus->Focus(first);
        co_await Wait(ShotMs);
        co_await Services::SaveShot("pad-" + label + ".png");
        // Held by a Ref, since the element may go while the walk waits. Its name is taken
        // beforehand for the same reason.
        const Ref<Ui::Element> farthest(reach.Farthest(MostPresses / 2));
        const std::string name = PadReach::Name(farthest.Get());
        const bool isReached = co_await GoTo(farthest);
        if (farthest && !isReached) // else it went by itself meanwhile
        {
            Fail(label, Format("YOLDA KALDI  {0}, odak {1}", name, PadReach::Name(_menu.Focus->Current())));
            _report += Reach().Describe();
        }
        CloseStep(_menu);
    }

    // What slides in or turns lets nobody press anything, for a while.
    Task<PadReach> ReachAtRest()
    {
        // Looks again as long as there are faults, at most 20 times 600 ms, which is 12 seconds.
        // What is still wrong then comes back in the result, and Look counts it.
        constexpr int MostLooks = 20;
        for (int i = 0; i < MostLooks && !Reach().Faults().empty(); ++i)
            co_await Wait(AnswerMs);
        co_return Reach();
    }

    // ---- By presses alone

    // Arrow by arrow, looking anew after each: what comes into view may lie elsewhere.
    Task<bool> GoTo(Ref<Ui::Element> target)
    {
        // The order must match the numbers that PadReach gives its directions: a way that begins
        // with 2 presses Left.
        constexpr std::array Arrows = {PadButtons::Up, PadButtons::Down, PadButtons::Left, PadButtons::Right};
        for (int i = 0; target && i < MostPresses && _menu.Focus->Current() != target.Get(); ++i)
        {
            // Only the first arrow of a way is used; the next round works out a new one from
            // wherever the focus went.
            const auto way = Reach().Way(_menu.Focus->Current(), target.Get());
            if (!way)
                break;
            _pad.Press(Arrows[static_cast<std::size_t>(way->front())]);
            co_await Wait(PressMs);
        }
        // The first test matters: a target that has gone would otherwise equal a focus that is
        // nowhere.
        co_return target&& _menu.Focus->Current() == target;
    }

    // Walks to the target with GoTo and confirms only on arrival, so a press never lands on
    // something else. A null target can't be reached and becomes a fault as well.
    Task<> Submit(Ui::Element* target)
    {
        const bool isThere = co_await GoTo(Ref<Ui::Element>(target));
        if (isThere)
            co_await Press(PadButtons::South);
        else
            Fail("surus", "ULASILAMAZ  " + PadReach::Name(target));
    }
    // The name is looked up at the call, so the control must be there by then; the wait in Press
    // after the step before gives it time.
    Task<> Submit(std::string_view name) { return Submit(_menu.Root->Find(name)); }

    // Waits the longer time, so that a Check right after it sees what the press has done.
    Task<> Press(std::int32_t button)
    {
        _pad.Press(button);
        co_await Wait(AnswerMs);
    }

    // Writes every outcome into the report, with + or -, but only a failure counts as a fault.
    void Check(const std::string& what, bool holds)
    {
        _report += Format("  SURUS {0} {1}\n", holds ? "+" : "-", what);
        if (!holds)
            _faults.push_back("surus  " + what);
    }

    // A sheet that lies under another one doesn't count.
    template <typename Sheet>
    [[nodiscard]] bool IsOnTop() const
    {
        return dynamic_cast<Sheet*>(_menu.Nav.Top()) != nullptr;
    }
    [[nodiscard]] bool IsShown(std::string_view name) const
    {
        const auto* const element = _menu.Root->Find(name);
        return element && element->IsShown();
    }

    Task<> DriveSettings()
    {
        const KeptGame kept;
        // Closes what the last step left open, because the walk to the settings button starts on
        // the bare home screen.
        CloseStep(_menu);
        co_await Wait(AnswerMs);
        Check("ana ekran acik (lobi ve sayfalar kapali)",
              PointerTap::HitPoint(_menu.Root->Find("settings")).has_value());
        co_await Submit("settings");
        Check("ana ekran: ayar dugmesine onay", IsOnTop<SettingsSheet>());

        co_await Submit("tab-2");
        Check("Ayarlar: Goruntu sekmesine onay", IsShown("body-2"));
        // Read before the first press: the checks compare with the player's own choice, whichever
        // it is, and the second press brings it back.
        const bool wasReduced = Services::MotionSettings::Reduced();
        const auto* const motion = _menu.Root->Find("tg-motion");
        // The focus goes to the button inside the row, not to the row. If either is missing, null
        // makes Submit report it.
        co_await Submit(motion ? motion->Find<Ui::Button>() : nullptr);
        Check("Ayarlar: Hareketleri azalt anahtarina onay", Services::MotionSettings::Reduced() != wasReduced);
        co_await Press(PadButtons::South);
        Check("Ayarlar: anahtar geri", Services::MotionSettings::Reduced() == wasReduced);

        co_await Submit("tab-0");
        Check("Ayarlar: Genel sekmesine onay", IsShown("body-0"));
        co_await DriveSlider();
        co_await Submit("lang-open");
        Check("Ayarlar: Dil satirina onay, ust katman acik", IsShown("set-modal") && IsShown("lang-card"));
        // Back must take one layer at a time: the first press closes the language card and leaves
        // the sheet on top, the second closes the sheet.
        co_await Press(PadButtons::East);
        Check("Ayarlar: geri once ust katmani kapatir", !IsShown("set-modal") && IsOnTop<SettingsSheet>());
        co_await Press(PadButtons::East);
        Check("Ayarlar: geri sayfayi kapatir", !IsOnTop<SettingsSheet>());
    }

    Task<> DriveSlider()
    {
        constexpr float Step = 0.1f;
        auto* const slider = _menu.Root->Find<Ui::Slider>("sfx-slider");
        const bool isThere = co_await GoTo(Ref<Ui::Element>(slider));
        Check("Ayarlar: Efektler kaydiricisina gidildi", isThere);
        if (!isThere)
            co_return;
        // Within 0.001, as steps of 0.1 don't come out exactly in floats.
        const auto isAt = [slider](float value) { return std::abs(slider->Value() - value) < Step / 100; };
        const float before = slider->Value();
        co_await Press(PadButtons::Left);
        // The slider stops at its end: from 0.35 it goes to 0.25, from 0.05 only to 0.
        Check("Ayarlar: Efektler kaydiricisi sol", isAt(std::max(0.0f, before - Step)));
        co_await Press(PadButtons::Right);
        // From 0.35 the way back ends at 0.35 again. From 0.05 the left press stopped at 0, so the
        // right one ends at 0.1, which is Step and not `before`.
        Check("Ayarlar: Efektler kaydiricisi sag (geri)", isAt(std::max(Step, before)));
    }

    Task<> DriveShop()
    {
        const KeptGame kept;
        // Opened directly and not by presses; what is tried here are the tabs.
        _menu.Nav.Get<ShopSheet>()->OpenSlot(ShopSheet::Slot::Hat, Services::PlayerProgress::SelectedElement());
        co_await Wait(2 * AnswerMs);
        Check("Magaza Koleksiyon sekmesinde acildi", IsOnTop<ShopSheet>());
        const auto tabs = _menu.Root->All("shop__tab");
        co_await Submit(tabs.size() > 1 ? tabs[1] : nullptr);
        // Confirming builds the tabs anew, so they are looked up again instead of using the
        // pointers from before. The focus below is known by its class for the same reason.
        const auto rebuilt = _menu.Root->All("shop__tab");
        Check("Magaza: ikinci sekmeye onay", rebuilt.size() > 1 && rebuilt[1]->HasClass("shop__tab--on"));
        const auto* const current = _menu.Focus->Current();
        Check("Magaza: yeniden kurulan sekmede odak ayni yerde", current && current->HasClass("shop__tab--on"));
        CloseStep(_menu);
    }

    // The report is written first and the bare number of faults after it. `screens` counts the
    // menu's steps, without the two drives.
    void Finish(std::size_t screens)
    {
        _report += Format("# kapi bulgusu (sifir olmali): {0}\n", _faults.size());
        Files::Replace(Device::DataFile("pad-audit.txt"), _report);
        Files::Replace(Device::DataFile("pad-done.txt"), std::to_string(_faults.size()));
        Services::GameLog::Warn(Format("UiPadAudit: {0} ekran, kapi {1} → pad-audit.txt", screens, _faults.size()));
    }

    MenuContext& _menu;
    // Declared before the pad, so it begins earlier and ends later: the pad's farewell events are
    // queued while this still holds.
    const KeptGame _kept;
    const TrialPad _pad;
    int _number = 0;
    std::string _report;
    TourEnd::Faults _faults;
};
}

void UiPadAudit::Run(MenuContext& menu, const std::string& only)
{
    // If `only` fits no step, nothing starts and no file is written.
    auto steps = AskedFor({MenuSteps(), OtherSteps()}, only);
    if (steps.empty())
        return;
    TourEnd::Of(std::make_shared<PadTour>(menu)->Walk(std::move(steps)));
}
}
