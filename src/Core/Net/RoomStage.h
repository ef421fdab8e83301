#pragma once

#include <cstdint>

namespace Tornik::Core::Net
{
// In the order in which the wire names them.
enum class RoomStage : std::int32_t
{
    Lobby,
    Race,
    Results, // after the only race or the last one of a series
    Break,   // between two races of a series
};
}
