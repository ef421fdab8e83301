#include "Race/Hud/RaceHud.h"

#include <algorithm>

#include "Base/Build.h"
#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Engine/Clock.h"
#include "Engine/Ui/Panel.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"

namespace Tornik::Race
{
void RaceHud::Started()
{
    _root = Ref<Ui::DocumentRoot>(Ui::Panel::Current().Open("ui/race.xml"));
    L::LocalizeTree(*_root);
    const auto label = [this](const char* name) { return _root->Find<Ui::Label>(name); };
    _rank.Label = label("rank");
    _time.Label = label("time");
    _speed.Label = label("speed");
    _countdown.Label = label("countdown");
    _combo.Label = label("combo");
    _landing = label("landing");
    _fps = label("fps");
    if (Ui::Label* const mode = label("mode"))
        mode->SetText(_race.IsReplay() ? "TEKRAR" : "");
    if (Ui::Element* const bottom = _root->Find("bottom"))
        bottom->SetClass("hidden", !IsDevelopmentBuild() || Services::CaptureMode::Clean());
    BindControls();
}

void RaceHud::Destroyed()
{
    if (_root)
        _root->Remove();
}

void RaceHud::Frame()
{
    const float dt = Clock::Frame().RealDelta;
    UpdateHint(dt);
    UpdateControllerVisibility();
    if (IsDevelopmentBuild())
        UpdateFps();
    const Core::RaceSim* const race = _race.Race();
    if (!race)
        return;
    const Core::RunnerState& state = _race.PlayerSim()->State();
    UpdateReadouts(*race, state);
    UpdateSlot(_item, state.HeldItem, state.HeldItemTicks);
    UpdateSlot(_skill, state.HeldAttack, state.HeldAttackTicks);

    if (std::exchange(_seenLandings, state.LandingCount) != state.LandingCount)
        ShowLanding(state.LastLanding);
    if (_landingUntil > 0 && Clock::Frame().Game > _landingUntil)
    {
        _landingUntil = 0;
        _landing->RemoveClass("hud-landing--visible");
    }
}

void RaceHud::UpdateReadouts(const Core::RaceSim& race, const Core::RunnerState& state)
{
    constexpr std::int32_t NoCountdown = 99;
    _countdown.Show(race.IsPreview() ? NoCountdown : CeilToInt(race.CountdownRemaining()), [](std::int32_t seconds)
                    { return seconds == NoCountdown || seconds < 1 ? std::string() : Format("{0}", seconds); });
    _rank.Show(_race.ConfirmedRankOf(_race.PlayerIndex()), [](std::int32_t rank) { return Format("{0}.", rank); });
    _time.Show(TruncateToInt(race.ElapsedRaceTime() * 10),
               [](std::int32_t tenths) { return Format("{0:0.0}", tenths / 10.0); });
    _speed.Show(RoundHalfEvenToInt(state.Speed), [](std::int32_t speed) { return Format("{0}", speed); });
    _combo.Show(state.Combo, [](std::int32_t combo) { return combo < 2 ? std::string() : Format("x{0}", combo); });
}

void RaceHud::ShowLanding(Core::LandingQuality quality)
{
    constexpr double Seconds = 0.7;
    if (!_landing || quality == Core::LandingQuality::Neutral || quality == Core::LandingQuality::None)
        return;
    const bool isBad = quality == Core::LandingQuality::Bad;
    _landing->SetText(L::T(isBad ? "SERT İNİŞ" : "MÜKEMMEL!"));
    _landing->RemoveClass("hud-landing--hit");
    _landing->SetClass("hud-landing--bad", isBad);
    _landing->AddClass("hud-landing--visible");
    _landingUntil = Clock::Frame().Game + Seconds;
}

void RaceHud::UpdateFps()
{
    constexpr float Window = 0.5f; // seconds
    _fpsSeconds += Clock::Frame().RealDelta;
    ++_fpsFrames;
    if (!_fps || _fpsSeconds < Window)
        return;
    _fps->SetText(Format("{0} fps", RoundHalfEvenToInt(static_cast<float>(_fpsFrames) / _fpsSeconds)));
    _fpsSeconds = 0;
    _fpsFrames = 0;
}
}
