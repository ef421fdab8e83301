#pragma once

#include <cstdint>
#include <span>

namespace Tornik::Core::Results::ChipFit
{
// How many chips stand in a row, with room for one that says how many more there are.
[[nodiscard]] std::int32_t Visible(std::span<const float> widths, float gap, float room, float moreWidth);
}
