/*
 * Builds races in which every runner is steered by a bot, all on one shared track, for the tests
 * to step.
 */
#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "Bots/BotInput.h"
#include "Core/Race/RaceSim.h"

namespace Tornik::Bots
{
// Bots of mixed skill, the best first; further ones begin again with the best.
inline std::unique_ptr<Core::RaceSim> BotRace(const std::shared_ptr<const Core::TrackProfile>& track, int bots = 8,
                                              std::uint32_t seed = 7)
{
    const BotProfile profiles[] = {BotProfile::Hard(), BotProfile::Medium(), BotProfile::Easy()};
    // Each bot gets its own seed, 217 to 224 by default, so the same arguments set up the same
    // field.
    std::vector<Core::RaceEntrant> entrants;
    for (int i = 0; i < bots; ++i)
        entrants.push_back({.Name = "",
                            .Sim = std::make_shared<Core::RunnerSim>(Core::MovementParams{}, track),
                            .Input = std::make_shared<BotInput>(profiles[i % 3], seed * 31 + i)});
    return std::make_unique<Core::RaceSim>(track, std::move(entrants), seed);
}
}
