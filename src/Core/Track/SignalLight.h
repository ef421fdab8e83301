#pragma once

#include <cstdint>

namespace Tornik::Core
{
// What the sign on a beach shows of the next big wave.
enum class SignalLight : std::uint8_t
{
    Green,
    Yellow, // soon
    Red     // now
};
}
