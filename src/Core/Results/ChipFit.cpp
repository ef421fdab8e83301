/*
 * Counts how many leading chips fit in a row: all of them if they can, else fewer with the
 * more-chip behind them.
 */
#include "Core/Results/ChipFit.h"

#include <algorithm>
#include <numeric>

namespace Tornik::Core::Results::ChipFit
{
std::int32_t Visible(std::span<const float> widths, float gap, float room, float moreWidth)
{
    const auto count = static_cast<std::int32_t>(widths.size());
    const float all = std::accumulate(widths.begin(), widths.end(), gap * static_cast<float>(std::max(0, count - 1)));
    if (all <= room)
        return count;
    float used = 0;
    for (std::int32_t visible = 0; visible < count - 1; ++visible)
    {
        // With widths 40, 40, 40, gap 10, moreWidth 20 and room 110, the second chip needs 120, so
        // one stays.
        used += widths[static_cast<std::size_t>(visible)] + gap;
        if (used + moreWidth > room)
            return std::max(1, visible);
    }
    return std::max(1, count - 1);
}
}
