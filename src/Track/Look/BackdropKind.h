#pragma once

#include <cstdint>

namespace Tornik::Track
{
// What lies behind the course, far away.
enum class BackdropKind : std::uint8_t
{
    Hills,
    Glacier,
    Sea,
    Volcano,
    City
};
}
