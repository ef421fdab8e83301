#pragma once

#include <cstdint>

namespace Tornik::Runner
{
enum class VfxColorMode : std::int32_t
{
    Fixed, // the burst's own
    Tint,  // that of whoever plays it
    Mix    // halfway
};
}
