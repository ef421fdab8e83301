#pragma once

#include <cstdint>

#include "Core/Items/ItemKinds.h"

// Who caused what happened to a runner. The local player's own doings are shown at once, those of others only when they
// are certain. Runners are entrant indices, -1 is nobody.
namespace Tornik::Core::EffectSource
{
[[nodiscard]] constexpr std::int32_t Of(std::int32_t by, std::int32_t runner)
{
    return by < 0 ? runner : by;
}

// Of a hit on `runner` with an item of `from`, as the player `me` sees it.
[[nodiscard]] constexpr std::int32_t OfHit(Core::ItemKind by, std::int32_t from, std::int32_t runner, std::int32_t me)
{
    if (Core::ItemKinds::IsSkill(by))
        return from == me ? me : runner == me || from < 0 ? runner : from;
    // Whether it can be dodged is up to its victim.
    return Core::ItemKinds::IsDodgeable(by) || from < 0 ? runner : from;
}
}
