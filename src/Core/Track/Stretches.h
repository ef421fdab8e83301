#pragma once

namespace Tornik::Core
{
// A stretch of the course, both ends included.
struct Stretch
{
    float Start = 0;
    float End = 0;

    [[nodiscard]] constexpr bool Contains(float x) const { return Start <= x && x <= End; }
};

// Stretches that are nothing but stretches, each a type of its own so that no list takes another's.
struct IceSpan : Stretch // also a viaduct, a crowd and a convoy's lane
{
};
struct BoostSpan : Stretch
{
};
struct AshSpan : Stretch
{
};
struct UpdraftSpan : Stretch
{
};
struct ScreeSpan : Stretch
{
};
}
