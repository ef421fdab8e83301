#pragma once

#include <cmath>

#include "Engine/Math/Vectors.h"

namespace Tornik::Runner
{
// From 0 to 1, shooting over on the way: how things pop up.
[[nodiscard]] inline float Elastic(float t)
{
    return t >= 1 ? 1 : 1 - (1 - t) * std::cos(1.5f * Pi * t);
}
}
