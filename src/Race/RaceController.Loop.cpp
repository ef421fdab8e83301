#include <algorithm>

#include "Engine/Clock.h"
#include "Items/ItemEffectsView.h"
#include "Race/Probes/JudderProbe.h"
#include "Race/RaceController.h"
#include "Runner/RunnerView.h"
#include "Services/Net/NetService.h"
#include "Track/Course/TrackView.h"
#include "Track/Props/TrackPropsView.h"

namespace Tornik::Race
{
void RaceController::FixedStep()
{
    if (!_race)
        return;
    if (_left || _resultsSent) // until the scene goes all stand still, or their last step would be seen over and over
        return SyncViews(1);
    _mode->Step();
}

// One tick of the race for every fixed step. Online it's as many as the connection allows, and a finish counts only
// once it is confirmed.
void RaceController::StepRace()
{
    const auto isOver = [this] { return _race->Finished() && FinishConfirmed(); };
    if (!isOver())
    {
        std::int32_t steps = 1;
        if (Online())
            steps = StepOnline();
        else
            _race->Step();
        SyncViews(steps);
        if (steps == 0)
            return;
    }
    if (isOver())
        EndRace();
}

void RaceController::Frame()
{
    if (_race)
        _mode->Frame();
}

void RaceController::FrameRace()
{
    if (_opening)
        _opening->Tick(Clock::StepFraction());
    RunOnlineSwitches();
    FastForward();
    if (Online())
        _smooth.Tick(Clock::Frame().Real, Clock::TimeScale() < 0.999f);
    StartJudderProbe();
    CaptureStrip();
}

// After every step, and after none as well: the views tell time by it.
void RaceController::SyncViews(std::int32_t steps)
{
    for (std::size_t i = 0; i < _views.size(); ++i)
    {
        _views[i]->OnSimStepped(steps);
        _views[i]->SetRank(_race->RankOf(static_cast<std::int32_t>(i)));
        _bestCombos[i] = std::max(_bestCombos[i], _race->Entrants()[i].Sim->State().Combo);
    }
    const std::int32_t tick = _race->RaceTick();
    _parts.Course->SetRaceTick(tick);
    if (_parts.Course->Props)
        _parts.Course->Props->ShowCountdown(_race->CountdownRemaining());
    if (_parts.ItemEffects)
        _parts.ItemEffects->OnSimStepped();
    if (_judder)
        _judder->OnStepped();
    _parts.Course->SetRouteState(_race->Query(), &PlayerSim()->State(), tick);
    for (std::size_t i = 0; i < _bridgeSeen.size(); ++i)
    {
        if (_bridgeSeen[i] || !_race->Query().IsBridgeCollapsed(static_cast<int>(i)))
            continue;
        _bridgeSeen[i] = true;
        ++_bridgeCollapseCount;
        _parts.Course->SetBridgeCollapsed(static_cast<int>(i));
    }
}

void RaceController::JumpViews()
{
    SyncViews(1);
    SyncViews(1); // a second time, so that there's nothing to blend
}

const Core::RunnerState& RaceController::ConfirmedRunner(std::int32_t runner) const
{
    const Core::RunnerState* const confirmed = _predict ? _predict->ConfirmedRunner(runner) : nullptr;
    return confirmed ? *confirmed : _race->Entrants()[static_cast<std::size_t>(runner)].Sim->State();
}

std::int32_t RaceController::ConfirmedTick() const
{
    return _predict ? _predict->ConfirmedView() : _race->Tick();
}

float RaceController::ConfirmedLagSeconds() const
{
    return static_cast<float>(std::max(0, _race->Tick() - ConfirmedTick())) / 60;
}

std::int32_t RaceController::ConfirmedRankOf(std::int32_t runner) const
{
    if (!_predict)
        return _race->RankOf(runner);
    const auto count = static_cast<std::int32_t>(_race->Entrants().size());
    const Core::RunnerState& state = ConfirmedRunner(runner);
    std::int32_t rank = 1;
    for (std::int32_t i = 0; i < count; ++i)
        rank += i != runner && Core::RaceSim::IsAhead(ConfirmedRunner(i), state, i < runner);
    return rank;
}

Core::Net::LinkPhase RaceController::NetPhase() const
{
    return Online() && _predict ? _net->RacePhase() : Core::Net::LinkPhase::Live;
}

bool RaceController::CatchingUp() const
{
    return _predict &&
           (_fastForwardFrom >= 0 || _predict->NeedsFastForward() || NetPhase() != Core::Net::LinkPhase::Live);
}

bool RaceController::LocalBotDriving() const
{
    return Online() && _net->Lockstep()->IsDroppedAt(_playerIndex, _net->Lockstep()->Tick());
}

std::int32_t RaceController::LocalInputDelayTicks() const
{
    if (_predict)
        return _predict->LocalDelay();
    return Online() ? _net->Lockstep()->Delay() : 0;
}
}
