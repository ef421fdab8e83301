#pragma once

#include <cstdint>

namespace Tornik::Core
{
// Which of a runner's slots an item box fills.
enum class BoxType : std::uint8_t
{
    Mixed, // either
    Attack,
    Defense
};
}
