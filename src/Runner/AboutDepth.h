#pragma once

#include "Engine/Math/Transforms.h"

namespace Tornik::Runner
{
// How whoever runs along the course tips: back for degrees above 0, forwards below.
[[nodiscard]] inline Quaternion AboutDepth(float degrees)
{
    return Quaternion::AngleAxis(degrees, Vec3::Forward());
}
}
