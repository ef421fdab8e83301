#pragma once

#include <algorithm>
#include <cmath>

namespace Tornik::Track
{
// A stretch along an axis, mostly along the course.
struct Extent
{
    float From;
    float To;

    [[nodiscard]] constexpr float Middle() const { return (From + To) / 2; }
    [[nodiscard]] constexpr bool Contains(float at) const { return From <= at && at <= To; }
    [[nodiscard]] constexpr bool Overlaps(float from, float to) const { return from < To && From < to; }
    [[nodiscard]] constexpr Extent Wider(float by) const { return {From - by, To + by}; }
};
[[nodiscard]] constexpr Extent Around(float middle, float half)
{
    return {middle - half, middle + half};
}
[[nodiscard]] constexpr Extent Between(float a, float b) // in either order
{
    return {std::min(a, b), std::max(a, b)};
}

// Calls with each place `first` + k * `pitch` on a stretch, but not at its end, and with k. A pattern that is painted
// piece by piece so has each of its parts once.
template <typename Add>
void ForPlaces(Extent along, float pitch, float first, Add&& add)
{
    for (float k = std::ceil((along.From - first) / pitch) - 1; first + k * pitch < along.To; ++k)
        if (const float x = first + k * pitch; x >= along.From)
            add(x, static_cast<int>(k));
}
}
