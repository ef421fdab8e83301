#pragma once

namespace Tornik::Core
{
// A plate over a crack in the ice. It breaks some time after the first step on it.
struct PlateSpan
{
    float Start = 0;
    float End = 0;
    float TopY = 0;

    [[nodiscard]] constexpr bool Contains(float x) const { return Start <= x && x <= End; }
};
}
