#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <limits>

namespace Tornik::UI
{
// Tells how smoothly something moves on the screen, from where it is in every frame. What stands still doesn't count.
class JudderStats
{
public:
    void Add(float x, float dt); // metres, seconds since the last frame
    void Break();                // what follows is something else

    [[nodiscard]] std::int32_t Frames() const { return _frames; }
    [[nodiscard]] std::int32_t Jumps() const { return _jumps; } // frames much faster or slower than the one before
    [[nodiscard]] std::int32_t Pairs() const { return _pairs; }
    [[nodiscard]] double JumpPercent() const { return _pairs > 0 ? 100.0 * _jumps / _pairs : 0; }
    // How much the speed varies within eight frames.
    [[nodiscard]] double WindowCvPercent() const { return _windows > 0 ? 100 * _variation / _windows : 0; }

private:
    static constexpr std::size_t Window = 8;
    static constexpr float Unknown = std::numeric_limits<float>::quiet_NaN();

    void Rest();
    [[nodiscard]] double Variation() const;

    float _lastX = Unknown;
    float _lastSpeed = Unknown;
    std::array<float, Window> _speeds{};
    std::size_t _next = 0;
    std::size_t _known = 0;
    std::int32_t _frames = 0;
    std::int32_t _jumps = 0;
    std::int32_t _pairs = 0;
    std::int32_t _windows = 0;
    double _variation = 0; // their sum
};
}
