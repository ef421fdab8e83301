#pragma once

#include <algorithm>
#include <cstdint>

#include "Core/Race/Element.h"

namespace Tornik::Core
{
// What a number from a save or from another player means; -1 is common where nobody has chosen yet.
[[nodiscard]] constexpr Element NearestElement(std::int32_t number)
{
    return static_cast<Element>(std::clamp<std::int32_t>(number, 0, ElementNames.size() - 1));
}
}
