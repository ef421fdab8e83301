#include "Engine/Math/Random.h"

namespace Tornik::Random
{
namespace
{
std::uint32_t s_state = 0x2545F491;

std::uint32_t Next()
{
    s_state ^= s_state << 13;
    s_state ^= s_state >> 17;
    s_state ^= s_state << 5;
    return s_state;
}
}

void Seed(std::uint32_t seed)
{
    s_state = seed == 0 ? 1 : seed;
}
float Value()
{
    return static_cast<float>(Next() >> 8) / 16777215.0f;
}
float Between(float min, float max)
{
    return min + (max - min) * Value();
}
int Between(int min, int end)
{
    return end <= min ? min : min + static_cast<int>(Next() % static_cast<std::uint32_t>(end - min));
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
