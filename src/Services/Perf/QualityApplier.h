#pragma once

#include "Services/Perf/QualityTier.h"

namespace Tornik::Services::Perf
{
// Makes the picture as rich as a tier says, and smaller while the device is warm.
namespace QualityApplier
{
void Apply(QualityTier tier, float thermalScale, std::int32_t shortSide); // of the window, in pixels

// What was applied last.
[[nodiscard]] QualityTier Tier();
[[nodiscard]] float Scale(); // of the world's picture
}
}
