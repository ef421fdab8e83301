#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <span>
#include <string>

#include "Core/Modes/Tournament.h"
#include "Services/GameSession.h"

namespace Tornik::UI
{
// Who raced the running series as whom, their best times and all hits. Only this run of the game knows them.
namespace SeriesMemory
{
// `room` and `plan` tell one series from another: what is remembered of the one before goes. `played` counts this race.
void Record(const std::string& room, const Core::Modes::TournamentPlan& plan, std::int32_t played,
            std::span<const Core::Modes::RaceOutcome> outcomes, std::span<const Services::GameSession::ResultRow> rows,
            const std::map<std::string, std::int32_t>& entrants);

// Of equal ones whoever was told first.
struct Time
{
    std::string Id;
    float Seconds = 0;
};
struct Hits
{
    std::string Id;
    std::int32_t Count = 0;
};
[[nodiscard]] std::optional<Time> Fastest();
[[nodiscard]] std::optional<Hits> MostHits();
[[nodiscard]] std::optional<Core::Element> CharacterOf(const std::string& id);
}
}
