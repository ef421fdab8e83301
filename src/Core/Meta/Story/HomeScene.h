#pragma once

#include <cstdint>

// Which world stands behind the home screen.
namespace Tornik::Core::Meta::HomeScene
{
constexpr std::int32_t IstanbulWorld = 4;
constexpr std::int32_t FixedWorld = IstanbulWorld;

// With `weekly` it is the world of the week's cup, once there was a first race. A forced world goes before all; -1 for
// none.
[[nodiscard]] constexpr std::int32_t WorldFor(bool weekly, std::int32_t racesPlayed, std::int32_t cupWorld,
                                              std::int32_t forcedWorld)
{
    if (forcedWorld >= 0)
        return forcedWorld;
    return weekly && racesPlayed > 0 ? cupWorld : FixedWorld;
}
}
