#pragma once

namespace Tornik::Core
{
// A flight of stairs.
struct StairSpan
{
    float Start = 0;
    float End = 0;
    float FromY = 0;
    float ToY = 0;

    [[nodiscard]] constexpr bool Down() const { return ToY < FromY; }
};
}
