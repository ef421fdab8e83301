#pragma once

#include <cstdint>
#include <vector>

#include "Core/Items/ItemSnapshot.h"
#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackSnapshot.h"

namespace Tornik::Core
{
// A race at one tick, to go back to. Use one again and again: only the first save allocates. It fits the race that it
// came from and no other.
struct RaceSnapshot
{
    std::int32_t Tick = 0;
    bool Finished = false;
    std::uint64_t Checksum = 0;
    std::int32_t PlayerFinishedAt = -1;
    std::vector<RunnerState> Runners;
    ItemSnapshot Items;
    TrackSnapshot Track;
    std::vector<std::uint32_t> InputState; // of the input sources that have any
    bool Valid = false;                    // saved at least once

    [[nodiscard]] const RunnerState& RunnerAt(std::int32_t runner) const { return Runners[runner]; }
    bool operator==(const RaceSnapshot&) const = default;
};
}
