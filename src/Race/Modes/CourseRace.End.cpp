#include <algorithm>

#include "Base/Format.h"
#include "Engine/Clock.h"
#include "Race/Modes/CourseRace.h"
#include "Services/Analytics.h"
#include "Services/GameLog.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"

namespace Tornik::Race
{
using namespace Services;
using Core::GameScene;

// Once: records how it went, and goes on to the results.
void CourseRace::End()
{
    if (std::exchange(_isOver, true))
        return;
    const Core::RaceSim& race = *_stage.Race();
    const Core::RunnerState& player = race.StateOf(_stage.Player);
    const std::int32_t rank = race.RankOf(_stage.Player);
    const std::int32_t finishTick = player.Finished ? player.FinishTick : -1;
    {
        const SaveTogether together; // the stars and what they pay
        RecordOutcome(rank, finishTick);
    }
    if (OnlineLink* const link = _scene.Link())
    {
        Net::NetService::ClearRejoinRecord();
        link->Report();
        link->Net().EndRace();
    }
    GameLog::Info(Format("Race: bitti, oyuncu sirasi {0}, sure {1:0.00} s, tekrar={2}", rank, race.ElapsedRaceTime(),
                         _request.IsReplay));
    // Whoever comes last sees the finish too.
    constexpr double FinishSeconds = 1.5;
    const double seen = player.Finished ? (race.RaceTick() - finishTick) / 60.0 : FinishSeconds;
    LoadResultsIn(std::max(0.0, FinishSeconds - seen)).Forget();
}

void CourseRace::RecordOutcome(std::int32_t rank, std::int32_t finishTick)
{
    const bool finished = finishTick >= 0;
    _session.BeginRaceOutcome(_request.IsCup, _request.IsGuided);
    _session.RecordRace(*_stage.Race(), _stage.BestCombos(), _stage.Elements);
    _session.Last.World = _request.Level.WorldIndex;
    _session.Last.Biome = _stage.Biome();
    _session.Last.TrackTitle = _stage.Title;
    _session.Last.TrackPlace = _trackPlace;
    RecordLooks();
    if (_request.IsReplay)
    {
        _session.RecordReplayOutcome(finishTick);
        return;
    }
    MarkTutorialDone(true);
    PlayerProgress::CountRace();
    if (_stage.Level)
    {
        const Core::LevelRef level = _session.SelectedLevel;
        Services::SaveService::State().SetQuickLevel(level.WorldIndex, level.LevelIndex);
        GameSession::Outcome& last = _session.Last;
        last.PreviousStars = PlayerProgress::Stars(level.WorldIndex, level.LevelIndex);
        last.PreviousBestTicks = PlayerProgress::BestTicks(level.WorldIndex, level.LevelIndex);
        last.Stars = Core::LevelRef::StarsFor(rank, finished);
        last.UnlockedNext = PlayerProgress::RecordStars(level.WorldIndex, level.LevelIndex, last.Stars);
        last.Record = finished && PlayerProgress::RecordBest(level.WorldIndex, level.LevelIndex, rank, finishTick);
    }
    Book();
    if (_recorder && finished)
        _session.RecordPlayerInputs(_recorder->Frames(), finishTick);
}

void CourseRace::RecordLooks()
{
    std::vector<GameSession::RunnerLook> looks = _stage.Looks();
    const std::vector<bool>& bots = _session.RunnerBots();
    for (std::size_t i = 0; i < looks.size(); ++i)
    {
        const auto index = static_cast<std::int32_t>(i);
        const bool isSeatOfBot = _scene.Online() ? i < bots.size() && bots[i] : index != _stage.Player;
        GameSession::RunnerLook& look = looks[i];
        look.Plain = isSeatOfBot && _stage.HidesBots;
        look.Bot = isSeatOfBot && !_stage.HidesBots;
        look.Local = index == _stage.Player;
        look.Name = look.Bot ? _stage.NameFor(index) : _stage.HumanNameFor(index);
    }
    _session.Last.Looks = std::move(looks);
}

Task<> CourseRace::LoadResultsIn(double seconds)
{
    co_await RealSeconds(seconds, _waits);
    _scene.LeaveFor(GameScene::Results, L::T("SONUÇLAR"));
}

void CourseRace::Restart()
{
    if (_request.IsCup)
        _session.RequestCup(_session.CupWorld(), _session.CupSeed(), _session.CupLevel());
    _session.TutorialRequested = _request.IsGuided;
    _session.ReplayRequested = _request.IsReplay;
    GameLog::Info("Race: yeniden baslatildi");
    _scene.LeaveFor(GameScene::Race);
}

void CourseRace::Exit()
{
    if (_scene.PlayerFinished())
        return End();
    MarkTutorialDone(false);
    GameLog::Info("Race: oyuncu yaristan cikti, yaris sayilmadi");
    _scene.LeaveFor(GameScene::MainMenu);
}

void CourseRace::LeaveOnline()
{
    const Core::Modes::RaceKind kind = _scene.Kind();
    const bool finished = _scene.PlayerFinished();
    if (finished)
        Book();
    _session.SetOnlineRunners({}, {});
    Net::NetService& net = _scene.Link()->Net();
    net.LeaveRace(finished);
    if (Core::Modes::PauseRules::StaysInRoom(kind))
        _session.ReturnToRoomRequested = true;
    else
        net.Leave();
    GameLog::Info(Format("Race: online yaristan ayrildi ({0}, bitirdi={1})", NameOf(kind), finished));
}

// The guided race is done once, whether the player finished it or wants to be guided no further.
void CourseRace::MarkTutorialDone(bool finished)
{
    if (!_request.IsGuided || _request.IsReplay)
        return;
    PlayerProgress::S().TutorialDone = true;
    const auto seconds = TruncateToInt(_stage.Race()->ElapsedRaceTime());
    if (finished)
        Analytics::Log("tutorial_complete", {{"rank", _stage.Race()->RankOf(_stage.Player)}, {"s", seconds}});
    else
        Analytics::Log("tutorial_quit", {{"s", seconds}});
    SaveService::Save();
}
}
