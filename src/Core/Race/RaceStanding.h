#pragma once

#include <cstdint>

namespace Tornik::Core
{
struct RaceStanding
{
    std::int32_t EntrantIndex = 0;
    std::int32_t Rank = 0; // from 1
    bool Finished = false;
    float FinishTime = -1; // seconds; -1 = still running
    float Progress = 0;    // metres
};
}
