#pragma once

#include "Engine/Math/Vectors.h"

namespace Tornik::FlagCloth
{
// Where the wind has moved one vertex of a flag. Weight is 0 at the pole and 1 at the free edge.
[[nodiscard]] Vec3 Pose(Vec3 vertex, float weight, float time, float phase, float waveLength, float speed,
                        float amplitude);
}
