#pragma once

#include <cstdint>

namespace Tornik::Core
{
enum class ObstacleKind : std::int32_t
{
    Low,   // a bar standing clear of the ground
    Wall,  // stands on the ground
    Tunnel // a roof over a passage for sliders
};

struct ObstacleSpan
{
    float Start = 0;
    float End = 0;
    float Bottom = 0; // metres above the ground under it
    float Top = 0;
    ObstacleKind Kind = ObstacleKind::Low;
};
}
