/*
 * Brings a race to its end, by finishing, restarting or leaving, and handles the pause on the way.
 * EndRace records the outcome in the session and the player's progress, then loads the results;
 * the other ways out go to the menu or start the race scene again. Restart and ExitRace check
 * whether they're allowed and leave the rest to the mode, while RestartRace and QuitRace do the
 * actual work. Time scale and mixer outlast the scene, so a pause is lifted before leaving.
 */
#include "Race/RaceController.h"

#include <algorithm>

#include "Base/Format.h"
#include "Core/Meta/Story/Camp.h"
#include "Core/Modes/PauseRules.h"
#include "Engine/Audio/AudioMixer.h"
#include "Engine/Clock.h"
#include "Race/Modes/CampLesson.h"
#include "Services/Analytics.h"
#include "Services/GameLog.h"
#include "Services/L.h"
#include "Services/Net/NetLog.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"

namespace Tornik::Race
{
using namespace Services;
using Core::GameScene;

Core::Modes::RaceKind RaceController::Kind() const
{
    using Core::Modes::LobbyMode;
    // Online is asked first, so that the net is left alone in an offline race.
    const auto isRoom = [this](LobbyMode mode) { return Online() && _net->Mode() == mode; };
    return Core::Modes::PauseRules::KindOf(Online(), isRoom(LobbyMode::Public), Online() && _net->SeriesActive(),
                                           _isCup, _level != nullptr, isRoom(LobbyMode::Cup));
}

bool RaceController::PlayerFinished() const
{
    return _race && PlayerSim()->State().Finished;
}

// Once: records how it went, and goes on to the results.
void RaceController::EndRace()
{
    if (std::exchange(_resultsSent, true))
        return;
    const Core::RunnerState& player = PlayerSim()->State();
    const std::int32_t rank = _race->RankOf(_playerIndex);
    // -1 stands for not finished; RecordOutcome tells the two cases apart by the sign.
    const std::int32_t finishTick = player.Finished ? player.FinishTick : -1;
    {
        const SaveTogether together; // the stars and what they pay
        RecordOutcome(rank, finishTick);
    }
    if (Online())
    {
        Net::NetLog::Write(Format("yaris bitti: adim {0} kesin {1}", _race->Tick(),
                                  _predict ? _predict->Confirmed() : _net->Lockstep()->Tick()));
        Net::NetService::ClearRejoinRecord();
        ReportOnline();
        _net->EndRace();
    }
    GameLog::Info(Format("Race: bitti, oyuncu sirasi {0}, sure {1:0.00} s, tekrar={2}", rank, _race->ElapsedRaceTime(),
                         _isReplay));
    // Whoever comes last sees the finish too.
    constexpr double FinishSeconds = 1.5;
    // Finished at tick 3600 and now at 3630, the player has seen 0.5 s, so the results wait 1 s
    // more. Whoever finished 90 ticks ago or earlier, or not at all, doesn't wait.
    const double seen = player.Finished ? (_race->RaceTick() - finishTick) / 60.0 : FinishSeconds;
    LoadResultsIn(std::max(0.0, FinishSeconds - seen)).Forget();
}

void RaceController::RecordOutcome(std::int32_t rank, std::int32_t finishTick)
{
    const bool finished = finishTick >= 0;
    _session.BeginRaceOutcome(_isCup, _tutorial);
    _session.RecordRace(*_race, _bestCombos, _elements);
    _session.Last.Biome = _biome;
    _session.Last.TrackTitle = _levelTitle;
    _session.Last.TrackPlace = _trackPlace;
    RecordLooks();
    // A replay ends here: it counts as no race and changes neither stars, best time nor the
    // recorded inputs.
    if (_isReplay)
    {
        _session.RecordReplayOutcome(finishTick);
        return;
    }
    MarkTutorialDone(true);
    PlayerProgress::CountRace();
    if (_level)
    {
        const Core::LevelRef level = _session.SelectedLevel;
        Session::Outcome& last = _session.Last;
        // The old stars and best time are read before the calls below replace them, so that the
        // results can show the difference.
        last.PreviousStars = PlayerProgress::Stars(level.WorldIndex, level.LevelIndex);
        last.PreviousBestTicks = PlayerProgress::BestTicks(level.WorldIndex, level.LevelIndex);
        last.Stars = Core::LevelRef::StarsFor(rank, finished);
        last.UnlockedNext = PlayerProgress::RecordStars(level.WorldIndex, level.LevelIndex, last.Stars);
        // Without a finish RecordBest isn't called, or -1 would be offered as a time.
        last.Record = finished && PlayerProgress::RecordBest(level.WorldIndex, level.LevelIndex, rank, finishTick);
    }
    BookRace();
    if (_recorder && finished)
        _session.RecordPlayerInputs(_recorder->Frames(), finishTick);
}

Task<> RaceController::LoadResultsIn(double seconds)
{
    // Real seconds, so that slow motion at the finish doesn't stretch the wait.
    co_await RealSeconds(seconds, _waits);
    Load(GameScene::Results, L::T("SONUÇLAR"));
}

void RaceController::LeaveFor(GameScene scene)
{
    _left = true;
    Load(scene);
}

void RaceController::Load(GameScene scene, std::string title)
{
    // Without a SceneFlow nothing happens, and the race scene stays.
    if (auto* const flow = ServiceLocator::TryGet<SceneFlow>())
        flow->LoadAsync(scene, std::move(title)).Forget();
}

void RaceController::Unpause()
{
    // Does nothing unless the race is paused, so callers needn't check.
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
        // Drops what was pressed during the pause, which would otherwise reach the runner on
        // resuming.
        _parts.PlayerInput->ClearPending();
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

// Asks the session again for the same cup, guided race or replay, because the new scene learns
// from there what to run.
void RaceController::RestartRace()
{
    if (_isCup)
        _session.RequestCup(_session.CupWorld(), _session.CupSeed(), _session.CupLevel());
    _session.TutorialRequested = _tutorial;
    _session.ReplayRequested = _isReplay;
    GameLog::Info("Race: yeniden baslatildi");
    LeaveFor(GameScene::Race);
}

void RaceController::ExitRace()
{
    if (Online() || !MenuAvailable())
        return;
    Unpause();
    _mode->Exit();
}

void RaceController::QuitRace()
{
    // After the finish there's nothing left to give up: the race is recorded and the results
    // follow, as if it had ended by itself.
    if (PlayerFinished())
    {
        EndRace();
        return;
    }
    MarkTutorialDone(false);
    GameLog::Info("Race: oyuncu yaristan cikti, yaris sayilmadi");
    LeaveFor(GameScene::MainMenu);
}

// The guided race is done once, whether the player finished it or wants to be guided no further.
void RaceController::MarkTutorialDone(bool finished)
{
    if (!_tutorial || _isReplay)
        return;
    PlayerProgress::S().TutorialDone = true;
    const auto seconds = TruncateToInt(_race->ElapsedRaceTime());
    if (finished)
        Analytics::Log("tutorial_complete", {{"rank", _race->RankOf(_playerIndex)}, {"s", seconds}});
    else
        Analytics::Log("tutorial_quit", {{"s", seconds}});
    SaveService::Save();
}

bool RaceController::GuideOwed() const
{
    return _mode && _mode->GuideOwed();
}

void RaceController::SkipGuide()
{
    // _left keeps a second press from logging the choice and loading the menu twice.
    if (_left || !GuideOwed())
        return;
    Unpause();
    const bool isReintro = _camp && _camp->Reintro();
    const std::int32_t step = _camp ? static_cast<std::int32_t>(_camp->Lesson()) : 0;
    Analytics::Log("guide_choice", {{"id", Core::Meta::Camp::SkipChoiceId(_camp != nullptr, isReintro, step)}});
    MarkTutorialDone(false);
    Core::Meta::Camp::SkipGuide(PlayerProgress::S(), isReintro);
    // Saves again, as MarkTutorialDone saved before Camp changed the progress, and saves nothing
    // at all outside the guided race.
    SaveService::Save();
    LeaveFor(GameScene::MainMenu);
}

void RaceController::LeaveOnline()
{
    if (!Online() || !MenuAvailable())
        return;
    _left = true;
    // Kind and finish are read before the net leaves the race, since Kind asks the net for its
    // mode and series.
    const Core::Modes::RaceKind kind = Kind();
    const bool finished = PlayerFinished();
    // Leaving early books nothing; whoever has crossed the line keeps what the race brought.
    if (finished)
        BookRace();
    _session.SetOnlineRunners({}, {});
    _net->LeaveRace(finished);
    // Some kinds return to their room, for which the connection must stay; the others give it up
    // too.
    if (Core::Modes::PauseRules::StaysInRoom(kind))
        _session.ReturnToRoomRequested = true;
    else
        _net->Leave();
    GameLog::Info(Format("Race: online yaristan ayrildi ({0}, bitirdi={1})", NameOf(kind), finished));
    Load(GameScene::MainMenu);
}
}
