#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "Core/Race/Element.h"

namespace Tornik::Core::ElementAssignment
{
inline constexpr int Count = static_cast<int>(ElementNames.size());

// The elements of a race's entrants, all different as long as there are enough: the player's own first, the others in
// order after it, or shuffled with a seed. `required` is among them if there is any place for it.
[[nodiscard]] std::vector<Element> ForRace(Element player, std::int32_t entrantCount,
                                           std::optional<std::uint32_t> seed = {},
                                           std::optional<Element> required = {});
}
