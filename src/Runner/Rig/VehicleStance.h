#pragma once

#include <cstdint>

namespace Tornik::Runner
{
enum class VehicleStance : std::uint8_t
{
    None = 0,
    Stand = 1,
    Sit = 2
};
}
