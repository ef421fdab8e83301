#pragma once

#include <cstdint>

namespace Tornik::Core
{
// Where and how a runner was at one tick, to be put back there.
struct TrailPoint
{
    float X = 0;
    float Y = 0;
    float VelY = 0;
    float LastPadX = 0;
    float BalloonBaseY = 0;
    float SlideRemaining = 0;
    bool Grounded = false;
    bool Sliding = false;
    std::int32_t LedgeIndex = 0;
    std::int32_t JumpsUsed = 0;

    bool operator==(const TrailPoint&) const = default;
};
}
