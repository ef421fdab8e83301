#pragma once

#include <cstdint>

namespace Tornik::Track
{
// What the camera sees below the edge of the course.
enum class SurfaceStyle : std::uint8_t
{
    Layered, // bands of colour
    Meadow   // a grass lip over soil and stones
};
}
