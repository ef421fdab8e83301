#include "Race/Hud/DodgeRing.h"

#include <algorithm>
#include <utility>

#include "Core/Meta/Save/MetaState.h"
#include "Engine/Clock.h"
#include "Kit/Kit.h"
#include "Race/Hud/CallOuts.h"
#include "Race/Hud/HangOver.h"
#include "Race/Hud/RunnerRing.h"
#include "Race/Input/DodgeAim.h"
#include "Race/Modes/CampLesson.h"
#include "Runner/RunnerView.h"
#include "Services/Analytics.h"
#include "Services/L.h"
#include "Services/Moments.h"
#include "Services/SaveService.h"

namespace Tornik::Race
{
using Core::RunnerState;
using Core::Meta::DodgeTiming;
using Services::Analytics;
using Services::SaveService;

namespace
{
constexpr float StartMetres = 3.8f; // across the ring
constexpr float ContactMetres = 1.7f;
constexpr double ResultSeconds = 0.32;
constexpr float BlendTicks = 6; // that it is green before the moment

float MetresAt(float progress)
{
    return StartMetres - (StartMetres - ContactMetres) * progress * progress;
}
float TickNow(const RaceController& race)
{
    return static_cast<float>(race.Race()->RaceTick() - 1) + Clock::StepFraction();
}
float ProgressOf(const RaceController& race, const RunnerState& threatened)
{
    return DodgeTiming::RingProgress(threatened.ThreatContactTick, threatened.ThreatTriggerTick, DodgeAim::Lead(race),
                                     TickNow(race));
}
}

DodgeRing::DodgeRing(const RaceController& race, Ui::Element& root) : _race(race)
{
    Ui::Element* const layer = root.Find("race-tags");
    if (!layer || !race.Race())
        return;
    for (std::size_t entrant = 0; entrant < race.Race()->Entrants().size(); ++entrant)
        _rings.push_back(UI::Kit::Box(*layer, "hud-ring hud-dodge fit-ok hidden"));
    _own = _rings[static_cast<std::size_t>(race.PlayerIndex())];
    _own->AddClass("hud-dodge--me");
    UI::Kit::Box(*_own, "hud-dodge__edge fit-ok");
    UI::Kit::Box(*UI::Kit::Box(*_own, "hud-dodge__badge fit-ok"), "hud-dodge__down");
    _duck = root.Find("btn-slide");
    _threat = UI::Kit::Text(*UI::Kit::Box(*layer, "hud-anchor"), {}, "hud-anchored hud-dodge__threat hidden", true);
    _hint = UI::Kit::Text(*UI::Kit::Box(*layer, "hud-anchor"), {}, "hud-anchored hud-dodge__hint hidden", true);
}

void DodgeRing::Update(bool isHinted, float top)
{
    if (!_own)
        return;
    const RunnerState& state = _race.PlayerSim()->State();
    const bool isOn = _race.Race()->Started() && state.ThreatContactTick >= 0;
    const bool isNew = isOn && !_wasOn;
    if (isOn)
        Close(state, top);
    else if (_wasOn)
        ShowResult(state);
    else if (_resultUntil >= 0 && Clock::Frame().Real >= _resultUntil)
        EndResult();
    else if (_resultUntil >= 0)
        PlaceRing(*_own, _race.Stage().PlayerView(), _metres);
    _wasOn = isOn;
    _threat->SetClass("hidden", !isOn);
    if (_duck)
        _duck->SetClass("control--threat", isOn);
    const bool isLearning = _race.Teaching() && !SaveService::State().DodgeHintDone;
    if (isNew && isLearning && _race.CountsForPlayer())
        Analytics::Log("hint_shown", {{"id", "dodge"}});
    if (isNew && _race.Teaching())
        Services::Moments::Tell(_own, 450, "SavusBekle");
    ShowHint(isOn && isLearning && !isHinted);
    MarkRivals();
    TellDodge(state);
    WatchLateDuck(state);
}

void DodgeRing::Close(const RunnerState& state, float top)
{
    constexpr float Gap = 6; // panel units between the ring and its texts
    constexpr float LeastTop = 150;
    constexpr float Badge = 0.17f; // that hangs out of the ring, of its size
    EndResult();
    const bool isFrozen = _race.Camp() && _race.Camp()->Frozen(); // the race waits for the press
    _metres = MetresAt(isFrozen ? 1 : ProgressOf(_race, state));
    const bool wasGreen = _isGreen;
    _isGreen = isFrozen || DodgeTiming::RingGreen(state.ThreatContactTick, DodgeAim::Lead(_race), TickNow(_race),
                                                  BlendTicks * Clock::TimeScale());
    if (_isGreen && !wasGreen && _race.Teaching())
        Services::Moments::Tell(_own, isFrozen ? 300 : 110, isFrozen ? "SavusDonma" : "SavusYesil");
    _own->SetClass("hud-dodge--now", _isGreen);
    if (std::exchange(_named, state.ThreatKind) != state.ThreatKind)
        _threat->SetText(CallOuts::OfThreat(state.ThreatKind));
    const auto place = PlaceRing(*_own, _race.Stage().PlayerView(), _metres);
    if (!place)
        return;
    // High up, or below a note, the name of the danger has no room over the ring.
    const float height = _threat->LayoutRect().Height;
    const float bottom = place->Bottom() + place->Height * Badge + Gap;
    const float below = place->Y - Gap < std::max(LeastTop, top + height) ? height : 0;
    HangOver(*_threat, {place->Center().X, below > 0 ? bottom + below : place->Y - Gap});
    HangOver(*_hint, {place->Center().X, bottom + below});
}

void DodgeRing::ShowResult(const RunnerState& state)
{
    constexpr std::int32_t FreshTicks = 4;
    _isGreen = false;
    _own->RemoveClass("hud-dodge--now");
    if (_dodges >= 0 && state.Dodges != _dodges)
        _result = state.LastDodgePerfect ? "hud-dodge--perfect" : "hud-dodge--graze";
    else if (state.LastThreatTick >= _race.Race()->RaceTick() - FreshTicks)
        _result = "hud-dodge--hit";
    _own->AddClass("hud-dodge--out");
    _own->AddClass(_result);
    _resultUntil = Clock::Frame().Real + ResultSeconds;
}

void DodgeRing::EndResult()
{
    if (_resultUntil >= 0)
        Hide();
}

void DodgeRing::Hide()
{
    _resultUntil = -1;
    _isGreen = false;
    _own->RemoveClass("hud-dodge--now");
    _own->RemoveClass("hud-dodge--out");
    _own->RemoveClass(std::exchange(_result, {}));
    _own->AddClass("hidden");
}

void DodgeRing::ShowHint(bool isShown)
{
    _hint->SetClass("hidden", !isShown);
    if (!isShown)
        return;
    _hint->SetClass("hud-dodge__hint--wait", !_isGreen);
    _hint->SetText(L::T(!_isGreen ? "BEKLE…" : CallOuts::SwipesToDuck() ? "AŞAĞI KAYDIR!" : "EĞİL!"));
}

void DodgeRing::MarkRivals() const
{
    constexpr float Mark = 0.7f; // of the player's own ring
    const Core::RaceSim& race = *_race.Race();
    for (std::size_t rival = 0; rival < _rings.size(); ++rival)
    {
        const RunnerState& state = race.StateOf(rival);
        if (_rings[rival] == _own)
            continue;
        const bool isMine = race.Started() && state.ThreatContactTick >= 0 && state.ThreatFrom == _race.PlayerIndex();
        PlaceRing(*_rings[rival], isMine ? _race.Stage().Views()[rival] : nullptr,
                  isMine ? MetresAt(ProgressOf(_race, state)) : 0, Mark);
    }
}

void DodgeRing::TellDodge(const RunnerState& state)
{
    const std::int32_t before = std::exchange(_dodges, state.Dodges);
    if (before < 0 || state.Dodges <= before || !_race.Race()->Started())
        return;
    if (OnDodged)
        OnDodged(state.LastDodgePerfect);
    if (OnMistimed)
        OnMistimed(DodgeTiming::HintFor(true, state.LastDodgePerfect, state.LastThreatOffset,
                                        _race.Race()->Items().DodgePerfectTicks()));
    if (!_race.CountsForPlayer() || std::exchange(SaveService::State().DodgeHintDone, true))
        return;
    Analytics::Log("hint_resolved", {{"id", "dodge"}});
}

// Who ducks just after the hit is told that it was late.
void DodgeRing::WatchLateDuck(const RunnerState& state)
{
    if (std::exchange(_lateThreat, state.LastThreatTick) != state.LastThreatTick)
    {
        const bool isMissed = state.LastThreatTick >= 0 && state.LastThreatTick != state.LastDodgeTick &&
                              DodgeTiming::HintFor(false, false, state.LastThreatOffset, 0) == DodgeTiming::Hint::None;
        _lateDuck = isMissed ? state.DuckPressTick : NotWatching;
    }
    else if (_lateDuck != NotWatching && state.DuckPressTick != _lateDuck)
    {
        _lateDuck = NotWatching;
        if (OnMistimed && DodgeTiming::IsLatePress(state.DuckPressTick, state.LastThreatTick,
                                                   _race.Race()->Items().DodgeGraceTicks()))
            OnMistimed(DodgeTiming::Hint::Late);
    }
}

void DodgeRing::Forget()
{
    if (!_own)
        return;
    const RunnerState& state = _race.PlayerSim()->State();
    Hide();
    _wasOn = false;
    _dodges = state.Dodges;
    _lateThreat = state.LastThreatTick;
    _lateDuck = NotWatching;
}
}
