#include "Core/Race/DMath.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>

#include "Base/Numbers.h"

namespace Tornik::Core
{
namespace
{
// The cosine over the first quarter turn in 64 steps, as bits: every device has raced with exactly these. Some differ
// from the nearest value in the last place and must stay so.
constexpr int Steps = 64;
constexpr std::array<std::uint32_t, Steps + 1> QuarterCos = {
    0x3F800000, 0x3F7FEC43, 0x3F7FB10F, 0x3F7F4E6D, 0x3F7EC46D, 0x3F7E1323, 0x3F7D3AAC, 0x3F7C3B28, 0x3F7B14BE,
    0x3F79C79D, 0x3F7853F8, 0x3F76BA07, 0x3F74FA0B, 0x3F731447, 0x3F710908, 0x3F6ED89E, 0x3F6C835E, 0x3F6A09A7,
    0x3F676BD8, 0x3F64AA59, 0x3F61C597, 0x3F5EBE05, 0x3F5B941A, 0x3F584853, 0x3F54DB31, 0x3F514D3D, 0x3F4D9F02,
    0x3F49D112, 0x3F45E403, 0x3F41D870, 0x3F3DAEF9, 0x3F396842, 0x3F3504F3, 0x3F3085BB, 0x3F2BEB4A, 0x3F273656,
    0x3F226799, 0x3F1D7FD1, 0x3F187FC0, 0x3F13682A, 0x3F0E39DA, 0x3F08F59B, 0x3F039C3D, 0x3EFC5D27, 0x3EF15AEA,
    0x3EE63375, 0x3EDAE880, 0x3ECF7BCA, 0x3EC3EF15, 0x3EB8442A, 0x3EAC7CD4, 0x3EA09AE5, 0x3E94A032, 0x3E888E93,
    0x3E78CFCC, 0x3E605C13, 0x3E47C5C2, 0x3E2F10A2, 0x3E164083, 0x3DFAB273, 0x3DC8BD36, 0x3D96A904, 0x3D48FB2E,
    0x3CC90AB1, 0x00000000,
};
float Entry(int i)
{
    return std::bit_cast<float>(QuarterCos[i]);
}
}

float DMath::QuarterAt(float part)
{
    const float step = part * Steps;
    const int i = std::clamp(TruncateToInt(step), 0, Steps - 1);
    return Entry(i) + (step - static_cast<float>(i)) * (Entry(i + 1) - Entry(i));
}

float DMath::Cos(float x)
{
    float turn = x - std::floor(x / TwoPi) * TwoPi;
    if (turn < 0)
        turn += TwoPi;
    const int quadrant = std::min(TruncateToInt(turn / HalfPi), 3);
    const float part = (turn - static_cast<float>(quadrant) * HalfPi) / HalfPi;
    switch (quadrant)
    {
    case 0:
        return QuarterAt(part);
    case 1:
        return -QuarterAt(1 - part);
    case 2:
        return -QuarterAt(part);
    default:
        return QuarterAt(1 - part);
    }
}

float DMath::Sin(float x)
{
    return Cos(x - HalfPi);
}

float DMath::Atan(float x)
{
    const float size = std::abs(x);
    const float t = size > 1 ? 1 / size : size;
    const float s = t * t;
    const float p =
        ((((-0.0117212f * s + 0.05265332f) * s - 0.11643287f) * s + 0.19354346f) * s - 0.33262348f) * s + 0.99997723f;
    const float angle = size > 1 ? HalfPi - t * p : t * p;
    return x < 0 ? -angle : angle;
}

float DMath::Atan2(float y, float x)
{
    if (x > 0)
        return Atan(y / x);
    if (x < 0)
        return y >= 0 ? Atan(y / x) + Pi : Atan(y / x) - Pi;
    return y > 0 ? HalfPi : y < 0 ? -HalfPi : 0;
}
}
