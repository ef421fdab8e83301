#include "Race/RaceController.h"

#include <algorithm>
#include <utility>

#include "Base/Build.h"
#include "Core/Meta/Story/Camp.h"
#include "Engine/Audio/AudioMixer.h"
#include "Engine/Clock.h"
#include "Engine/Scene/Loading.h"
#include "Race/Modes/CampLesson.h"
#include "Race/Modes/CourseRace.h"
#include "Race/Modes/Demonstration.h"
#include "Services/Analytics.h"
#include "Services/GameLog.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"

namespace Tornik::Race
{
using namespace Services;

RaceController::RaceController(RaceStage::Parts parts, PlayerTouchInput& input)
    : _input(input), _session(GameSession::Current()), _stage(parts, *this)
{
}
RaceController::~RaceController() = default;

void RaceController::Created()
{
    FindMode();
    Loading::Pause();
    _mode->Build();
}

void RaceController::FindMode()
{
    Core::LevelRef level = _session.SelectedLevel;
    auto* const net = ServiceLocator::TryGet<Net::NetService>();
    const bool isRacing = net && (net->State() == Net::NetState::Starting || net->State() == Net::NetState::Racing);
    if (isRacing && net->Start())
    {
        _link = std::make_unique<OnlineLink>(*net, _stage);
        level = {net->Start()->World, net->Start()->Level, true};
    }
    _session.OnlineRace = Online();
    NextRace next = _session.TakeNext();
    if (Online())
        next = {};
    if (const auto* const item = std::get_if<DemoRequest>(&next))
    {
        auto demo = std::make_unique<Demonstration>(*this, item->Item, item->Variant);
        _demo = demo.get();
        _mode = std::move(demo);
    }
    else if (const auto* const lesson = std::get_if<CampRequest>(&next))
    {
        auto camp = std::make_unique<CampLesson>(*this, *lesson);
        _camp = camp.get();
        _mode = std::move(camp);
    }
    else
    {
        _asked = std::get<RaceRequest>(next);
        _asked.IsReplay = _asked.IsReplay && _session.HasRecording();
        if (_asked.Cup)
            level = {_asked.Cup->World, 0, true};
        _session.BeginRaceOutcome(_asked);
        _mode = std::make_unique<CourseRace>(*this, level);
    }
}

void RaceController::FixedStep()
{
    if (!Race())
        return;
    // Until the scene goes nobody runs on, nor from the very frame of a pause: else the race could end under its menu.
    // The views hear of a step all the same: else they would show the last one over and over.
    if (_left || _paused || _mode->IsOver())
        return _stage.Sync(1);
    _mode->Step();
}

void RaceController::Frame()
{
    GoOn();
    if (!Race() || _paused) // what is pressed then is the menu's
        return;
    _lessonTime += static_cast<double>(Clock::Frame().RealDelta);
    _mode->Frame();
}

void RaceController::Destroyed()
{
    Unpause();
}

void RaceController::ApplyTuning(const Core::MovementTuning& tuning)
{
    Tuning = tuning;
    _stage.ApplyTuning(tuning);
}

std::shared_ptr<Core::IRunnerInput> RaceController::PlayerInput() const
{
    return {&_input, [](PlayerTouchInput*) {}};
}

Core::Modes::RaceKind RaceController::Kind() const
{
    using Core::Modes::LobbyMode;
    const auto isRoom = [this](LobbyMode mode) { return _link && _link->Net().Mode() == mode; };
    return Core::Modes::PauseRules::KindOf({.IsOnline = Online(),
                                            .IsPublicRoom = isRoom(LobbyMode::Public),
                                            .IsCupRoom = isRoom(LobbyMode::Cup),
                                            .HasSeries = _link && _link->Net().SeriesActive(),
                                            .IsCup = _asked.Cup.has_value(),
                                            .IsStory = _stage.Level != nullptr});
}

// ---- What is certain

const Core::RunnerState& RaceController::ConfirmedRunner(std::int32_t runner) const
{
    const Core::RunnerState* const confirmed = _link ? _link->ConfirmedRunner(runner) : nullptr;
    return confirmed ? *confirmed : Race()->StateOf(runner);
}

std::int32_t RaceController::ConfirmedTick() const
{
    return _link ? _link->ConfirmedTick() : Race()->Tick();
}

float RaceController::ConfirmedLagSeconds() const
{
    return static_cast<float>(std::max(0, Race()->Tick() - ConfirmedTick())) / 60;
}

std::int32_t RaceController::ConfirmedRankOf(std::int32_t runner) const
{
    if (!_link)
        return Race()->RankOf(runner);
    const Core::RunnerState& state = ConfirmedRunner(runner);
    std::int32_t rank = 1;
    for (std::int32_t i = 0; i < std::ssize(Race()->Entrants()); ++i)
        rank += i != runner && Core::RaceSim::IsAhead(ConfirmedRunner(i), state, i < runner);
    return rank;
}

// ---- Pausing and leaving

void RaceController::Unpause()
{
    if (!std::exchange(_paused, false))
        return;
    Clock::SetTimeScale(1);
    if (AudioMixer::IsRunning())
        AudioMixer::Current().SetPaused(false);
}

void RaceController::SetPaused(bool paused)
{
    const bool canPause = !Online() && MenuAvailable();
    if (paused && canPause && !_paused)
    {
        _paused = true;
        Clock::SetTimeScale(0);
        AudioMixer::Current().SetPaused(true);
        GameLog::Info("Race: duraklatildi");
    }
    else if (_paused && (!paused || !canPause))
    {
        Unpause();
        _input.ClearPending();
        GameLog::Info("Race: devam");
    }
}

void RaceController::Restart()
{
    if (Online() || !MenuAvailable())
        return;
    Unpause();
    _mode->Restart();
}

void RaceController::ExitRace()
{
    if (Online() || !MenuAvailable())
        return;
    Unpause();
    _mode->Exit();
}

void RaceController::LeaveFor(Core::GameScene scene, std::string title)
{
    _left = true;
    _next = {scene, std::move(title)};
    GoOn();
}

// The curtain may still be opening on this scene: until it has, no other one is loaded.
void RaceController::GoOn()
{
    auto* const flow = ServiceLocator::TryGet<SceneFlow>();
    if (!_next || !flow || flow->IsLoading())
        return;
    auto next = *std::exchange(_next, std::nullopt);
    flow->LoadAsync(next.Scene, std::move(next.Title)).Forget();
}

bool RaceController::GuideOwed() const
{
    return _mode && _mode->GuideOwed();
}

void RaceController::SkipGuide()
{
    if (_left || !GuideOwed())
        return;
    Unpause();
    const bool isReintro = _camp && _camp->Reintro();
    const std::int32_t step = _camp ? static_cast<std::int32_t>(_camp->Lesson()) : 0;
    Analytics::Log("guide_choice", {{"id", Core::Meta::Camp::SkipChoiceId(_camp != nullptr, isReintro, step)}});
    _mode->SkipGuide();
    Core::Meta::Camp::SkipGuide(PlayerProgress::S(), isReintro);
    SaveService::Save();
    LeaveFor(Core::GameScene::MainMenu);
}

void RaceController::LeaveOnline()
{
    if (!Online() || !MenuAvailable())
        return;
    // Who has crossed the line misses nothing any more but the results.
    if (NetPhase() != Core::Net::LinkPhase::Live && ConfirmedRunner(PlayerIndex()).Finished)
        return _mode->Exit();
    _mode->LeaveOnline();
    _link.reset(); // the room goes on, or its session is gone already
    LeaveFor(Core::GameScene::MainMenu);
}

bool RaceController::CountsForPlayer() const
{
    const bool isShown = IsReplay() || _demo || (_camp && (_camp->Watched() || _camp->Session().DemoActive()));
    return !isShown && !LocalBotDriving() && !CatchingUp() && !HasBot();
}

bool RaceController::HasBot() const
{
    return IsDevelopmentBuild() && _session.DebugPilot;
}
bool RaceController::HasCoach() const
{
    return IsDevelopmentBuild() && !Online() && _session.DebugCoach;
}
}
