#pragma once

#include <cstdint>

namespace Tornik::Core
{
enum class LandingQuality : std::int32_t
{
    None,
    Perfect,
    Neutral,
    Bad
};
}
