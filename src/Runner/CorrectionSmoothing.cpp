#include "Runner/CorrectionSmoothing.h"

namespace Tornik::Runner::CorrectionSmoothing
{
namespace
{
constexpr float Zero = 1e-6f; // square metres: less than that isn't seen

float Halved(float value, float dt, float halfLife)
{
    return value * std::exp(-0.6931472f * dt / halfLife);
}
}

Vec3 Step(Vec3 offset, float dt)
{
    if (!(dt > 0) || Dot(offset, offset) < 1e-10f)
        return offset;
    const float x = Halved(offset.X, dt, std::abs(offset.X) < SlowBelow ? SlowHalfLife : FastHalfLife);
    const float y = Halved(offset.Y, dt, FastHalfLife);
    return x * x + y * y < Zero ? Vec3{} : Vec3{x, y, 0};
}
}
