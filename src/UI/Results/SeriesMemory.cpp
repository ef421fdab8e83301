#include "UI/Results/SeriesMemory.h"

#include <algorithm>
#include <vector>

#include "Base/Numbers.h"

namespace Tornik::UI::SeriesMemory
{
namespace
{
struct Runner
{
    std::string Id;
    std::optional<float> Best; // seconds
    std::int32_t Hits = 0;
    Core::Element Character{}; // in the last race
};
struct Memory
{
    std::string Room;
    Core::Modes::TournamentPlan Plan;
    std::int32_t Played = 0;
    std::vector<Runner> Runners; // in the order in which they were told of
};
Memory s_memory;

Runner& RunnerOf(const std::string& id)
{
    const auto known = std::ranges::find(s_memory.Runners, id, &Runner::Id);
    return known == s_memory.Runners.end() ? s_memory.Runners.emplace_back(Runner{id, {}, 0, {}}) : *known;
}
}

void Record(const std::string& room, const Core::Modes::TournamentPlan& plan, std::int32_t played,
            std::span<const Core::Modes::RaceOutcome> outcomes, std::span<const Services::GameSession::ResultRow> rows,
            const std::map<std::string, std::int32_t>& entrants)
{
    if (played <= s_memory.Played || room != s_memory.Room || !plan.SameTracks(s_memory.Plan))
        s_memory = {room, plan, 0, {}};
    s_memory.Played = played;
    for (const Core::Modes::RaceOutcome& outcome : outcomes)
    {
        const auto entrant = entrants.find(outcome.Id);
        const auto row = entrant == entrants.end() ? rows.end()
                                                   : std::ranges::find(rows, entrant->second,
                                                                       &Services::GameSession::ResultRow::EntrantIndex);
        if (row == rows.end())
            continue;
        Runner& runner = RunnerOf(outcome.Id);
        if (outcome.Finished)
            runner.Best = std::min(runner.Best.value_or(row->FinishTime), row->FinishTime);
        runner.Hits = SaturatingAdd(runner.Hits, row->HitsDealt);
        runner.Character = row->Element;
    }
}

std::optional<Time> Fastest()
{
    std::optional<Time> fastest;
    for (const Runner& runner : s_memory.Runners)
        if (runner.Best && (!fastest || *runner.Best < fastest->Seconds))
            fastest = Time{runner.Id, *runner.Best};
    return fastest;
}

std::optional<Hits> MostHits()
{
    std::optional<Hits> most;
    for (const Runner& runner : s_memory.Runners)
        if (runner.Hits > (most ? most->Count : 0))
            most = Hits{runner.Id, runner.Hits};
    return most;
}

std::optional<Core::Element> CharacterOf(const std::string& id)
{
    const auto known = std::ranges::find(s_memory.Runners, id, &Runner::Id);
    return known == s_memory.Runners.end() ? std::nullopt : std::optional(known->Character);
}
}
