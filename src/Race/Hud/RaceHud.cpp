#include "Race/Hud/RaceHud.h"

#include <algorithm>
#include <cmath>

#include "Base/Build.h"
#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Core/Results/RaceTime.h"
#include "Engine/Clock.h"
#include "Engine/Ui/Panel.h"
#include "Kit/SafeAreaPadding.h"
#include "Kit/ScreenCorner.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"

namespace Tornik::Race
{
namespace
{
constexpr float NarrowAspect = 1.6f; // width by height
constexpr double NamedSeconds = 2;   // a name stays over whom the feed speaks of

std::string RankText(std::int32_t rank)
{
    return L::F("{0}.", rank);
}
}

void RaceHud::Started()
{
    _root = Ref<Ui::DocumentRoot>(Ui::Panel::Current().Open("ui/race.xml"));
    L::LocalizeTree(*_root);
    _frame = _root->Find("root");
    if (_frame)
        _frame->SetClass("hud--replay", _race.IsReplay());
    const auto label = [this](const char* name) { return _root->Find<Ui::Label>(name); };
    _rank.Label = label("rank");
    _time.Label = label("time");
    _speed.Label = label("speed");
    _countdown.Label = label("countdown");
    _combo.Label = label("combo");
    _finishRank.Label = label("finish-rank");
    _finishTime.Label = label("finish-time");
    if (Ui::Label* const mode = label("mode"))
        mode->SetText(!_race.IsReplay() ? "" : L::English() ? "REPLAY" : "TEKRAR"); // in the table, it's "AGAIN"
    if (Ui::Element* const bottom = _root->Find("bottom"))
        bottom->SetClass("hidden", !IsDevelopmentBuild() || Services::CaptureMode::Clean());
    BindControls();
    _pause.emplace(_race, *_root);
    _focus.emplace(*_root, [this] { return HudFocusScope(); });
    _pause->FocusOn = [this](Ui::Element* first) { _focus->Focus(first); };
    _netCard.emplace(*_root);
    _netCard->OnLeave = [this] { _race.LeaveOnline(); };
    _screenFlash.emplace(*_root);
    _word.emplace(*_root);
    _strip.emplace(_race, *_root, *_word);
    _marks.emplace(_race.Stage(), *_root); // after the strip, whose names it keeps free
    _tags.emplace(_race.Stage(), *_root, *_marks);
    _intro.emplace(_race.Stage(), *_root);
    _chips.emplace(*_root);
    _locks.emplace(_race.Stage(), *_root);
    _glass.emplace(_race.Stage(), *_root);
    _card.emplace(_race, *_root);
    _feed.emplace(_race.Stage(), *_root);
    _feed->OnNamed = [this](std::int32_t entrant) { _tags->ShowFor(entrant, NamedSeconds); };
    _feed->OnDealt = [this](Core::ItemKind with, std::int32_t victim) { TellDealt(with, victim); };
    _power.emplace(_race.Stage(), *_root, SlotButton::Holds::Power);
    _attack.emplace(_race.Stage(), *_root, SlotButton::Holds::Attack);
    BuildLessons();
    if (IsDevelopmentBuild())
        _frameRate.emplace(*_root);
    KeepClearOfTheEdges();
    _cameraMoved = _camera.Moved.Subscribe([this] { ShowRace(); });
}

void RaceHud::KeepClearOfTheEdges()
{
    UI::ScreenCorner::KeepAll(_root.Get());
    const auto keep = [this](Ui::UiEvent&)
    {
        for (const char* const name : {"root", "pause-layer"})
            UI::SafeAreaPadding::Apply(_root->Find(name), _root->Panel());
        const Vec2 size = Ui::Panel::Current().Size();
        _frame->SetClass("hud--narrow", size.X < size.Y * NarrowAspect);
    };
    _root->On(Ui::EventKind::GeometryChanged, keep); // also when the window gets another size
    for (Ui::Element* const top : {_root->Find("strip"), _root->FindClass("hud-demo__card")})
        if (top)
            top->On(Ui::EventKind::GeometryChanged, [this, top](Ui::UiEvent&) { ShowRunnerBelow(*top); });
}

void RaceHud::ShowRunnerBelow(const Ui::Element& top)
{
    constexpr float Most = 0.6f;
    if (const float bottom = top.WorldRect().Bottom(); std::isfinite(bottom)) // it is displayed
        _race.HudTopInset = std::clamp(bottom / Ui::Panel::Current().Size().Y, 0.0f, Most);
}

Ui::Element* RaceHud::HudFocusScope() const
{
    if (Ui::Element* const pause = _pause->OpenLayer())
        return pause;
    if (_netCard->Choice())
        return _netCard->Choice();
    return _demo->Choice() ? _demo->Choice() : _camp->Choice();
}

void RaceHud::Destroyed()
{
    _cameraMoved = {};
    if (_root)
        _root->Remove();
}

void RaceHud::Frame()
{
    const float dt = Clock::Frame().RealDelta;
    _screenFlash->Update(dt);
    UpdateHint(dt);
    UpdateControllerVisibility();
    if (_frameRate)
        _frameRate->Update();
    _pause->Update();
    _focus->Tick(HudFocusScope() != nullptr);
    if (_frame)
        _frame->SetClass("hud--paused", _race.Paused());
    _netCard->Update(_race.NetPhase(), _race.CatchUpProgress());
}

void RaceHud::ShowRace()
{
    const Core::RaceSim* const race = _race.Race();
    if (!race)
        return;
    const Core::RunnerState& state = _race.PlayerSim()->State();
    const std::int32_t place = _race.ConfirmedRankOf(_race.PlayerIndex());
    UpdateReadouts(*race, state, place);
    _strip->Update(place);
    _marks->Update();
    _tags->Update();
    UpdateFlash(state);
    _intro->Update();
    _feed->Update();
    _chips->Update(state);
    _locks->Update();
    _power->Update(state);
    _attack->Update(state);
    _glass->Update();
    NameSlide(state);
    UpdateLessons(state);

    if (std::exchange(_seenLandings, state.LandingCount) != state.LandingCount)
        ShowLanding(state.LastLanding);
    _word->Update(_race.Stage().PlayerView());
    Ui::Panel::Current().Update(); // or the next frame would be the first to show it
}

void RaceHud::UpdateReadouts(const Core::RaceSim& race, const Core::RunnerState& state, std::int32_t place)
{
    constexpr std::int32_t NoCountdown = 99;
    _countdown.Show(race.IsPreview() ? NoCountdown : CeilToInt(race.CountdownRemaining()), [](std::int32_t seconds)
                    { return seconds == NoCountdown || seconds < 1 ? std::string() : Format("{0}", seconds); });
    _rank.Show(place, RankText);
    constexpr std::int32_t TicksPerTenth = 6;
    _time.Show(race.RaceTick() / TicksPerTenth, [](std::int32_t tenths) { return Format("{0:0.0}", tenths / 10.0); });
    UpdateFinish(state, place);
    // Halfway between two numbers it would flicker.
    constexpr float LeastChange = 0.7f;                   // metres per second
    const float speed = race.Started() ? state.Speed : 0; // whoever waits has one already
    if (std::abs(speed - static_cast<float>(_speed.Shown)) > LeastChange)
        _speed.Show(RoundHalfEvenToInt(speed), [](std::int32_t metres) { return Format("{0}", metres); });
    _combo.Show(state.Combo, [](std::int32_t combo) { return combo < 2 ? std::string() : Format("x{0}", combo); });
}

// The others may still be running; for the player it's over, and this is how it went.
void RaceHud::UpdateFinish(const Core::RunnerState& state, std::int32_t rank)
{
    if (!state.Finished)
        return;
    _finishRank.Show(rank, RankText);
    _finishTime.Show(state.FinishTick,
                     [](std::int32_t ticks) {
                         return Core::Results::RaceTime::Seconds(
                             static_cast<float>(ticks) / Core::RaceSim::TicksPerSecond, L::English());
                     });
    if (_frame)
        _frame->AddClass("hud--finished");
}

void RaceHud::ShowLanding(Core::LandingQuality quality)
{
    if (quality == Core::LandingQuality::Bad)
        _word->Say(L::T("SERT İNİŞ"), BigWord::Weight::Mishap, true);
    else if (quality == Core::LandingQuality::Perfect)
        _word->Say(L::T("MÜKEMMEL!"), BigWord::Weight::Praise, false);
}
}
