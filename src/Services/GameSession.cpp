#include "Services/GameSession.h"

#include <utility>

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
