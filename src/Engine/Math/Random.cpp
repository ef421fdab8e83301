/*
 * Draws everything from one shared state that each draw advances, so results depend on the seed
 * and the order of calls.
 */
#include "Engine/Math/Random.h"

#include "Base/Xorshift.h"

namespace Tornik::Random
{
namespace
{
std::uint32_t s_state = 0x2545F491;
}

void Seed(std::uint32_t seed)
{
    // Xorshift never leaves zero, so a zero seed would produce nothing but zeros.
    s_state = seed == 0 ? 1 : seed;
}
float Value()
{
    return static_cast<float>(NextXorshift(s_state) >> 8) / 16777215.0f;
}
float Between(float min, float max)
{
    return min + (max - min) * Value();
}
int Between(int min, int end)
{
    return end <= min ? min : min + static_cast<int>(NextXorshift(s_state) % static_cast<std::uint32_t>(end - min));
}

Vec2 InCircle()
{
    for (;;)
        if (const Vec2 p{Between(-1.0f, 1.0f), Between(-1.0f, 1.0f)}; Dot(p, p) <= 1)
            return p;
}

Vec3 InSphere()
{
    for (;;)
        if (const Vec3 p{Between(-1.0f, 1.0f), Between(-1.0f, 1.0f), Between(-1.0f, 1.0f)}; Dot(p, p) <= 1)
            return p;
}
}
