#pragma once

#include <array>
#include <cstdint>

namespace Tornik::Services::Perf
{
// How long frames took, in steps of half a millisecond. Adding one is quick and takes no memory.
class FrameStats
{
public:
    static constexpr float StepMs = 0.5f;
    static constexpr std::size_t Steps = 201;  // the last one has all that are longer
    static constexpr float LongestMs = 60'000; // whatever a clock says after a sleep

    void Add(float ms);

    [[nodiscard]] std::int32_t Count() const { return _count; }
    [[nodiscard]] double Seconds() const { return _sumMs / 1000; }
    [[nodiscard]] float MostMs() const { return _mostMs; }
    [[nodiscard]] float Percentile(float share) const; // so many frames took no longer, milliseconds
    [[nodiscard]] float ShareFrom(float ms) const;     // 0..1 of the frames took so long or longer

private:
    std::array<std::int32_t, Steps> _steps{};
    std::int32_t _count = 0;
    double _sumMs = 0;
    float _mostMs = 0;
};
}
