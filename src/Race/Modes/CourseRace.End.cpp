#include <algorithm>

#include "Base/Format.h"
#include "Core/Net/LobbyRules.h"
#include "Core/Net/RaceRoom.h"
#include "Engine/Clock.h"
#include "Race/Modes/CourseRace.h"
#include "Services/Analytics.h"
#include "Services/GameLog.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/LateRace.h"
#include "Services/SaveService.h"

namespace Tornik::Race
{
using namespace Services;
using Core::GameScene;

// Once: records how it went, and goes on to the results.
void CourseRace::End(double finishSeconds)
{
    if (std::exchange(_isOver, true))
        return;
    const Core::RaceSim& race = *_stage.Race();
    const Core::RunnerState& player = race.StateOf(_stage.Player);
    OnlineLink* const link = _scene.Link();
    if (link)
    {
        Net::NetService::ClearRejoinRecord();
        link->Report();
        link->RunOut();
    }
    Book();
    if (link)
        link->Net().EndRace();
    RecordOutcome();
    GameLog::Info(Format("Race: bitti, oyuncu sirasi {0}, sure {1:0.00} s, tekrar={2}", race.RankOf(_stage.Player),
                         race.ElapsedRaceTime(), _request.IsReplay));
    const double seen = player.Finished ? (race.RaceTick() - player.FinishTick) / 60.0 : finishSeconds;
    LoadResultsIn(std::max(0.0, finishSeconds - seen)).Forget();
}

void CourseRace::RecordOutcome()
{
    _session.RecordRace(*_stage.Race(), _stage.BestCombos(), _stage.Elements);
    _session.Last.World = _level.WorldIndex;
    _session.Last.Biome = _stage.Biome();
    _session.Last.TrackTitle = _stage.Title;
    _session.Last.TrackPlace = _trackPlace;
    RecordLooks();
    const Core::RunnerState& player = _stage.PlayerSim()->State();
    if (_request.IsReplay)
        _session.RecordReplayOutcome(player.Finished ? player.FinishTick : -1);
    else if (_recorder && player.Finished && !_scene.Online()) // others' inputs aren't kept
        _session.RecordPlayerInputs(_recorder->Frames(), player.FinishTick);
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
    HearOfOthers();
    _scene.LeaveFor(GameScene::Results, L::T("SONUÇLAR"));
}

const Core::Net::RoomResult* CourseRace::ToldByRoom() const
{
    const OnlineLink* const link = _scene.Link();
    const auto* const told = link && link->Net().LastResult() ? &*link->Net().LastResult() : nullptr;
    return told && told->Rid == link->Net().RaceRid() && !told->Void ? told : nullptr;
}

// Who loses the line just before the finish runs over it all the same, as long as no bot has taken over.
bool CourseRace::HasFinishedUnseen() const
{
    const auto* const told = ToldByRoom();
    if (!told)
        return false;
    const auto own = std::ranges::find(told->Entrants, _stage.Player, &Core::Net::RoomEntrant::Slot);
    const double lostAt = (_scene.ConfirmedTick() - Core::RaceSim::StartTick) / 60.0; // seconds
    return own != told->Entrants.end() && own->Finished && !own->Left &&
           own->Ms / 1000.0 < lostAt + Core::Net::RaceRoom::DropSeconds;
}

// Who came in while there was no line: the room has seen it.
void CourseRace::HearOfOthers()
{
    const OnlineLink* const link = _scene.Link();
    if (const auto* const told = link && link->HasRunOut() ? ToldByRoom() : nullptr)
        _session.CorrectRace(*told);
}

void CourseRace::Restart()
{
    _session.Next = _session.Last.Asked;
    GameLog::Info("Race: yeniden baslatildi");
    _scene.LeaveFor(GameScene::Race);
}

void CourseRace::Exit()
{
    if (_scene.PlayerFinished())
        return End(0); // the results are what they ask for
    MarkTutorialDone(false);
    GameLog::Info("Race: oyuncu yaristan cikti, yaris sayilmadi");
    _scene.LeaveFor(GameScene::MainMenu);
}

void CourseRace::LeaveOnline()
{
    const Core::Modes::RaceKind kind = _scene.Kind();
    const bool finished = _scene.PlayerFinished();
    Net::NetService& net = _scene.Link()->Net();
    const bool hasLine = _scene.NetPhase() == Core::Net::LinkPhase::Live; // else nothing here will ever confirm it
    if (finished && hasLine)
        Book();
    else if (!hasLine && Core::Net::LobbyRules::Matchmade(net.Mode()))
        Progress::LateRace::Remember(net.RaceRid());
    _session.SetOnlineRunners({}, {});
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
