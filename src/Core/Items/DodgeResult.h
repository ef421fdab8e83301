#pragma once

#include <cstdint>

namespace Tornik::Core
{
enum class DodgeResult : std::uint8_t
{
    None,
    Graze, // hurts a little
    Perfect
};
}
