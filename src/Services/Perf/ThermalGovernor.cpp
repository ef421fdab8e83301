#include "Services/Perf/ThermalGovernor.h"

#include <algorithm>
#include <array>
#include <cstddef>

namespace Tornik::Services::Perf
{
std::int32_t ThermalGovernor::StepFor(ThermalLevel level, float headroom)
{
    const std::int32_t byLevel = level < ThermalLevel::Serious ? 0 : static_cast<std::int32_t>(level);
    const std::int32_t byHeadroom = headroom > 1 ? 3 : headroom > 0.95f ? 2 : headroom > 0.85f ? 1 : 0;
    return std::max(byLevel, byHeadroom);
}

float ThermalGovernor::Scale() const
{
    constexpr std::array<float, Hottest + 1> scales = {1, 0.85f, 0.7f, 0.7f};
    return scales[static_cast<std::size_t>(_step)];
}

bool ThermalGovernor::Update(ThermalLevel level, float headroom, double now)
{
    const std::int32_t wanted = StepFor(level, headroom);
    if (wanted >= _step)
        _coolSince = -1;
    if (wanted > _step)
    {
        if (now - _lastUp < UpSeconds)
            return false;
        _lastUp = now;
        ++_step;
        return true;
    }
    if (wanted == _step)
        return false;
    if (_coolSince < 0)
    {
        _coolSince = now;
        return false;
    }
    if (now - _coolSince < DownSeconds)
        return false;
    _coolSince = now;
    --_step;
    return true;
}
}
