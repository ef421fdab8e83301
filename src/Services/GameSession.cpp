#include "Services/GameSession.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "Core/Net/RoomMessages.h"
#include "Core/Race/RaceSim.h"

namespace Tornik::Services
{
GameSession& GameSession::Current()
{
    static GameSession session;
    return session;
}

void GameSession::RequestCup(std::int32_t world, std::uint32_t seed, std::int32_t level)
{
    Next = RaceRequest{.Cup = RaceRequest::CupCourse{world, seed, level}};
}

void GameSession::SetOnlineRunners(std::vector<std::string> ids, std::vector<bool> bots)
{
    _runnerIds = std::move(ids);
    _runnerBots = std::move(bots);
}

void GameSession::RequestCamp(CampRequest lesson)
{
    Next = lesson;
    Match = Core::Modes::MatchConfig::Practice();
}

void GameSession::BeginRaceOutcome(const RaceRequest& asked)
{
    Last = {};
    Last.Asked = asked;
    SetOnlineRunners({}, {});
    if (!asked.IsReplay)
        RecordPlayerInputs({}, -1);
}

void GameSession::RecordRace(const Core::RaceSim& race, std::span<const std::int32_t> bestCombos,
                             std::span<const Core::Element> elements)
{
    _results.clear();
    for (const Core::RaceStanding& standing : race.Standings())
    {
        const auto index = static_cast<std::size_t>(standing.EntrantIndex);
        const Core::RaceEntrant& entrant = race.Entrants()[index];
        const Core::RunnerState& state = entrant.Sim->State();
        _results.push_back({.Name = entrant.Name,
                            .Rank = standing.Rank,
                            .IsPlayer = entrant.IsPlayer,
                            .Finished = standing.Finished,
                            .FinishTime = standing.FinishTime,
                            .BestCombo = index < bestCombos.size() ? bestCombos[index] : 0,
                            .ItemsUsed = state.ItemsUsed,
                            .HitsTaken = state.HitsTaken,
                            .HitsDealt = state.HitsDealt,
                            .PerfectLandings = state.PerfectLandings,
                            .AbilitiesUsed = state.AbilitiesUsed,
                            .Element = index < elements.size() ? elements[index] : Core::Element::Water,
                            .EntrantIndex = standing.EntrantIndex});
    }
}

void GameSession::CorrectRace(const Core::Net::RoomResult& told)
{
    for (ResultRow& row : _results)
        if (const auto entrant = std::ranges::find(told.Entrants, row.EntrantIndex, &Core::Net::RoomEntrant::Slot);
            entrant != told.Entrants.end())
        {
            row.Finished = entrant->Finished;
            row.FinishTime = entrant->Finished ? static_cast<float>(entrant->Ms) / 1000 : -1;
        }
    std::ranges::stable_sort(_results, {},
                             [](const ResultRow& row)
                             { return row.Finished ? row.FinishTime : std::numeric_limits<float>::infinity(); });
    for (std::size_t i = 0; i < _results.size(); ++i)
        _results[i].Rank = static_cast<std::int32_t>(i) + 1;
}

void GameSession::RecordReward(const Core::Meta::RaceSummary& summary, const Core::Meta::RaceGains& gains)
{
    Last.HasReward = true;
    Last.Summary = summary;
    Last.Gains = gains;
}

const GameSession::RunnerLook* GameSession::LookOf(std::int32_t entrant) const
{
    const auto index = static_cast<std::size_t>(entrant);
    return index < Last.Looks.size() ? &Last.Looks[index] : nullptr;
}

void GameSession::RecordPlayerInputs(std::span<const std::uint8_t> frames, std::int32_t finishTick)
{
    _recording.assign(frames.begin(), frames.end());
    _recordedFinishTick = finishTick;
    _replayed = false;
    _replayFinishTick = -1;
}

void GameSession::RecordReplayOutcome(std::int32_t finishTick)
{
    _replayFinishTick = finishTick;
    _replayed = true;
}

void GameSession::Clear()
{
    BeginRaceOutcome({});
    Next = {};
    _results.clear();
}
}
