#pragma once

#include <array>
#include <chrono>
#include <cstdint>

namespace Tornik
{
// How long the graphics card works on a frame. It answers some frames later, so what Stop gives is the latest answer.
// Answers that can't be are left out: of a clock that jumped, or longer than since the frame began.
class GpuTimer
{
public:
    void Start();
    float Stop(); // milliseconds; 0 where the device doesn't tell

private:
    std::array<unsigned, 4> _queries{};
    std::array<std::chrono::steady_clock::time_point, 4> _starts; // by query
    std::uint32_t _generation = 0;
    int _started = 0;
    int _answered = 0;
    float _latest = 0;
    bool _isRunning = false;
};
}
