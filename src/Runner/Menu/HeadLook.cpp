#include "Runner/Menu/HeadLook.h"

#include "Base/Xorshift.h"
#include "Engine/Math/Vectors.h"

namespace Tornik::Runner
{
namespace
{
constexpr float TurnSeconds = 0.5f;
}

float HeadLook::Between(float a, float b)
{
    constexpr float steps = 1 << 24;
    return a + (b - a) * static_cast<float>(NextXorshift(_random) >> 8) / steps;
}

float HeadLook::Tick(double time)
{
    if (_nextAt < 0)
        _nextAt = time + static_cast<double>(Between(2, 3.5f));
    if (time >= _nextAt)
    {
        _from = Evaluate(time);
        _startedAt = time;
        const bool glances = _to == 0;
        const float side = !glances ? 0.0f : Between(0, 1) < 0.5f ? -1.0f : 1.0f;
        _to = glances ? side * Between(12, 26) : 0;
        _nextAt = time + static_cast<double>(TurnSeconds + (glances ? Between(1.5f, 3) : Between(4, 7)));
    }
    return Evaluate(time);
}

float HeadLook::Evaluate(double time) const
{
    return _from + (_to - _from) * SmootherStep(static_cast<float>(time - _startedAt) / TurnSeconds);
}
}
