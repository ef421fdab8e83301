#pragma once

#include <algorithm>
#include <string_view>

#include "Base/Text.h"

namespace Tornik::UI
{
// Whether a tour shall go there: `only` are beginnings of names, by commas. Empty asks for all.
[[nodiscard]] inline bool IsAskedFor(std::string_view name, std::string_view only)
{
    return std::ranges::any_of(Text::Split(only, ','),
                               [&](const auto& beginning) { return name.starts_with(beginning); });
}
}
