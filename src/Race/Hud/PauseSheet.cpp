#include "Race/Hud/PauseSheet.h"

#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Engine/Application.h"
#include "Engine/Clock.h"
#include "Engine/Ui/Panel.h"
#include "Items/ItemGlyph.h"
#include "Kit/UiSound.h"
#include "Kit/UiTheme.h"
#include "Race/Hud/CampCard.h"
#include "Race/Modes/CampLesson.h"
#include "Services/Analytics.h"
#include "Services/Haptics/Haptics.h"
#include "Services/Input/GamepadReader.h"
#include "Services/L.h"
#include "Services/Moments.h"

namespace Tornik::Race
{
namespace PauseRules = Core::Modes::PauseRules;
using Core::Modes::RaceKind;
using Services::Analytics;

namespace
{
constexpr double ResumeCountSeconds = 3;

std::string Consequence(const RaceController& race, RaceKind kind)
{
    if (race.Camp())
        return L::T(race.GuideOwed()        ? "Ana ekrana geçersin. Antrenmana ? › REHBER'den dönersin."
                    : race.Camp()->Warmup() ? "Isınma biter, yarışın başlar."
                                            : "Antrenmandan çıkarsın; REHBER'den yeniden oynarsın.");
    if (race.IsReplay()) // what that race brought is booked
        return {};
    if (race.GuideOwed())
        return L::T("Rehberli yarış biter; ana ekrana geçersin.");
    // Only what the league says has a place for the points.
    return L::F(PauseRules::Consequence(kind, race.PlayerFinished()),
                PauseRules::SignedPoints(PauseRules::LeaguePenalty()));
}
}

PauseSheet::PauseSheet(RaceController& race, Ui::Element& root)
    : _race(race), _pauseBtn(root.Find<Ui::Button>("pause")), _pauseLayer(root.Find("pause-layer"))
{
    if (!_pauseBtn || !_pauseLayer)
    {
        if (_pauseBtn)
            _pauseBtn->AddClass("hidden");
        _pauseLayer = nullptr;
        return;
    }
    UI::UiTheme::Apply(_pauseLayer);
    BindButtons();
    for (Ui::Element* const star : _pauseLayer->All("pause-rung__star"))
        Items::ShowItemGlyph(*star, Core::ItemKind::Nova);
    Application& application = Application::Current();
    _focus = application.FocusChanged.Subscribe(
        [this](bool hasFocus)
        {
            if (!hasFocus)
                AutoPause();
        });
    _background = application.PauseChanged.Subscribe(
        [this](bool isPaused)
        {
            if (isPaused)
                AutoPause();
        });
}

void PauseSheet::BindButtons()
{
    const auto on = [](Ui::Button* button, std::function<void()> act)
    {
        if (!button)
            return;
        button->On(Ui::EventKind::Click,
                   [act = std::move(act)](Ui::UiEvent&)
                   {
                       UI::UiSound::Click();
                       act();
                   });
    };
    const auto find = [this](std::string_view name) { return _pauseLayer->Find<Ui::Button>(name); };
    on(_pauseBtn, [this] { OpenMenu(); });
    on(find("pause-resume"), [this] { Resume(); });
    on(find("pause-restart"), [this] { _race.Restart(); });
    on(find("pause-exit"), [this] { _race.GuideOwed() ? ShowSkip(true) : _race.ExitRace(); });
    on(find("pause-skip-yes"),
       [this]
       {
           Services::Haptics::Tap();
           _race.SkipGuide();
       });
    on(find("pause-skip-no"),
       [this]
       {
           Analytics::Log("guide_skip_cancel");
           ShowSkip(false);
       });
    on(find("pause-continue"), [this] { CloseMenu(); });
    on(find("pause-leave"), [this] { _race.LeaveOnline(); });
}

void PauseSheet::OpenMenu()
{
    if (!_pauseLayer || _menuOpen || IsCountingDown() || !_race.MenuAvailable() || _race.Demo())
        return;
    _menuOpen = true;
    const RaceKind kind = _race.Kind();
    const bool isOnline = PauseRules::IsOnline(kind);
    _pauseBtn->AddClass("hud-pause--open");
    _pauseLayer->RemoveClass("hidden pause-layer--counting");
    const Vec2 screen = Ui::Panel::Current().Size();
    _pauseLayer->SetClass("pause-layer--upright", screen.Y > screen.X);
    SetHidden("pause-scrim", isOnline);
    SetHidden("pause-off", isOnline);
    SetHidden("pause-on", !isOnline);
    isOnline ? ShowOnline(kind) : ShowOffline(kind);
}

void PauseSheet::ShowOnline(RaceKind kind)
{
    SetText("pause-mode", L::T(PauseRules::ModeLabel(kind)));
    SetText("pause-warn", Consequence(_race, kind));
}

void PauseSheet::ShowOffline(RaceKind kind)
{
    const std::string where = kind == RaceKind::Story      ? _race.Stage().Subtitle
                              : kind == RaceKind::Practice ? _race.Stage().Title
                                                           : std::string();
    const std::string mode = L::T(PauseRules::ModeLabel(kind));
    const bool isGuideOwed = _race.GuideOwed();
    SetText("pause-kicker", _race.Camp()    ? CampCard::Kicker(*_race.Camp())
                            : where.empty() ? mode
                                            : mode + " · " + L::Upper(where));
    const std::string consequence = Consequence(_race, kind);
    SetText("pause-cons", consequence);
    SetHidden("pause-cons", consequence.empty());
    SetText("pause-exit", L::T(isGuideOwed ? "REHBERİ ATLA" : "ÇIK"));
    SetHidden("pause-restart", !PauseRules::CanRestart(kind, _race.PlayerFinished()));
    SetHidden("pause-ladder", kind != RaceKind::Story || _race.Camp() || _race.IsReplay());
    ShowSkip(false);
    _race.SetPaused(true);
}

void PauseSheet::CloseMenu()
{
    if (!_menuOpen)
        return;
    _menuOpen = false;
    _pauseBtn->RemoveClass("hud-pause--open");
    _pauseLayer->AddClass("hidden");
}

void PauseSheet::Resume()
{
    if (!_menuOpen)
        return;
    if (!_race.Paused())
    {
        CloseMenu();
        return;
    }
    _menuOpen = false;
    _pauseLayer->AddClass("pause-layer--counting");
    _shownResume = -1;
    _resumeAt = Clock::Frame().Real + ResumeCountSeconds;
}

void PauseSheet::ShowSkip(bool show)
{
    if (std::exchange(_isAskingToSkip, show) == show)
        return;
    if (show)
    {
        Analytics::Log("guide_skip_ask", {{"id", _race.Camp() ? "camp" : "guided"}});
        SetText("pause-skip-text",
                L::T(_race.Camp() ? "Ana ekran açılır, rehber tamam sayılır. Antrenmanı istediğin zaman ? › REHBER'den "
                                    "oynarsın."
                                  : "Ana ekran açılır, rehber tamam sayılır."));
        SetText("pause-skip-no", L::T(_race.Camp() ? "ANTRENMANA DÖN" : "YARIŞA DÖN"));
    }
    SetHidden("pause-main", show);
    SetHidden("pause-skip", !show);
    if (FocusOn)
        FocusOn(_pauseLayer->Find(show ? "pause-skip-no" : "pause-resume"));
}

void PauseSheet::AutoPause()
{
    if (!_pauseLayer || _race.Online() || !_race.MenuAvailable() || _race.HasBot() || _race.HasCoach() ||
        Services::Moments::AreKept())
        return;
    _resumeAt = -1;
    OpenMenu();
}

void PauseSheet::Update()
{
    if (!_pauseLayer)
        return;
    // Who left while the race was loaded isn't there now either, and no event says so again.
    if (!_hasBegun && _race.MenuAvailable())
    {
        _hasBegun = true;
        Application& application = Application::Current();
        if (application.IsPaused() || !application.Window().HasFocus())
            AutoPause();
    }
    ReadKeys();
    if (IsCountingDown())
        CountDown();
}

void PauseSheet::ReadKeys()
{
    const Services::PadLatches pad = Services::GamepadReader::Latches();
    const bool isBack = pad.BackPressed && _menuOpen;
    if (IsCountingDown() || !(isBack || pad.PausePressed || InputDevices::Current().WentDown(Keys::Escape)))
        return;
    UI::UiSound::Click();
    if (isBack && _isAskingToSkip)
        ShowSkip(false);
    else if (_menuOpen)
        Resume();
    else
        OpenMenu();
}

void PauseSheet::CountDown()
{
    const double left = _resumeAt - Clock::Frame().Real;
    if (left > 0)
    {
        const std::int32_t seconds = std::min(CeilToInt(left), CeilToInt(ResumeCountSeconds)); // whatever rounding adds
        if (std::exchange(_shownResume, seconds) == seconds)
            return;
        SetText("pause-count", Format("{0}", seconds));
        UI::UiSound::Click();
        return;
    }
    _resumeAt = -1;
    _pauseLayer->AddClass("hidden");
    _pauseBtn->RemoveClass("hud-pause--open");
    _race.SetPaused(false);
}

void PauseSheet::SetText(std::string_view name, std::string_view text)
{
    if (auto* const element = _pauseLayer->Find<Ui::TextElement>(name))
        element->SetText(text);
}

void PauseSheet::SetHidden(std::string_view name, bool isHidden)
{
    if (auto* const element = _pauseLayer->Find(name))
        element->SetClass("hidden", isHidden);
}
}
