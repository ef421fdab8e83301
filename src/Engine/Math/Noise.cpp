#include "Engine/Math/Noise.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <numeric>

#include "Base/Xorshift.h"
#include "Engine/Math/Vectors.h"

namespace Tornik
{
namespace
{
// The numbers 0 to 255, shuffled by a fixed generator.
const std::array<std::uint8_t, 256>& Shuffled()
{
    static const auto table = []
    {
        std::array<std::uint8_t, 256> numbers{};
        std::iota(numbers.begin(), numbers.end(), static_cast<std::uint8_t>(0));
        std::uint32_t state = 0x9E3779B9;
        for (std::uint32_t i = 255; i > 0; --i)
            std::swap(numbers[i], numbers[NextXorshift(state) % (i + 1)]);
        return numbers;
    }();
    return table;
}

// How much the corner's slope, one of eight, has risen at (x, y) from it.
float Slope(int cornerX, int cornerY, float x, float y)
{
    constexpr float diagonal = 0.70710678f;
    static constexpr Vec2 directions[8] = {{1, 0},  {diagonal, diagonal},   {0, 1},  {-diagonal, diagonal},
                                           {-1, 0}, {-diagonal, -diagonal}, {0, -1}, {diagonal, -diagonal}};
    const auto& table = Shuffled();
    const int hash = table[static_cast<std::size_t>((table[static_cast<std::size_t>(cornerX & 255)] + cornerY) & 255)];
    return Dot(directions[hash & 7], Vec2{x, y});
}
}

float Noise(float x, float y)
{
    const float floorX = std::floor(x);
    const float floorY = std::floor(y);
    // Far beyond the table's period only the remainder matters, and it fits an int.
    const int cellX = static_cast<int>(std::fmod(floorX, 256.0f));
    const int cellY = static_cast<int>(std::fmod(floorY, 256.0f));
    x -= floorX;
    y -= floorY;
    const float u = SmootherStep(x);
    const float v = SmootherStep(y);
    const float below = Lerp(Slope(cellX, cellY, x, y), Slope(cellX + 1, cellY, x - 1, y), u);
    const float above = Lerp(Slope(cellX, cellY + 1, x, y - 1), Slope(cellX + 1, cellY + 1, x - 1, y - 1), u);
    return Clamp01(0.5f + 0.8f * Lerp(below, above, v));
}
}
