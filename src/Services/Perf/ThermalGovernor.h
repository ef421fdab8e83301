#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <limits>
#include <string_view>

namespace Tornik::Services::Perf
{
// How warm the system says that the device is.
enum class ThermalLevel : std::int32_t
{
    Nominal = 0,
    Fair = 1,
    Serious = 2,
    Critical = 3
};

[[nodiscard]] constexpr std::string_view NameOf(ThermalLevel level)
{
    constexpr std::array<std::string_view, 4> names = {"Nominal", "Fair", "Serious", "Critical"};
    return names[static_cast<std::size_t>(level)];
}

// Eases the picture of a warm device, step by step: quickly when it heats up, slowly back, so that it doesn't swing.
class ThermalGovernor
{
public:
    static constexpr std::int32_t Hottest = 3;
    static constexpr double UpSeconds = 10;   // between two steps up
    static constexpr double DownSeconds = 60; // of cool readings before each step down

    [[nodiscard]] std::int32_t Step() const { return _step; } // 0 cool .. 3
    [[nodiscard]] float Scale() const;                        // of the picture
    [[nodiscard]] bool IsRateReduced() const { return _step == Hottest; }

    // `headroom`: what is used up of what the device can bear, 1 is where the system slows it down; NaN when unknown.
    // True when the step changed.
    bool Update(ThermalLevel level, float headroom, double now);

    [[nodiscard]] static std::int32_t StepFor(ThermalLevel level, float headroom);

private:
    std::int32_t _step = 0;
    double _lastUp = -std::numeric_limits<double>::infinity();
    double _coolSince = -1; // below 0: it isn't cool
};
}
