#pragma once

#include <cstdint>

#include "Core/Race/RunnerInputFrame.h"

namespace Tornik::Core
{
class TrackQuery;
struct RunnerState;

// Who steers a runner: a player, a bot, the network, a recording.
class IRunnerInput
{
public:
    virtual ~IRunnerInput() = default;

    // Called once for every tick of the race, from 0 and without gaps, right before the runner moves. Finished runners
    // are asked too.
    virtual RunnerInputFrame Next(const RunnerState& state, const TrackQuery& track, std::int32_t tick) = 0;
};
}
