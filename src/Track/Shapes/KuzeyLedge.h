#pragma once

#include "Core/Track/HazardSpan.h"
#include "Engine/Scene/Object.h"
#include "Track/Look/BiomeProfilePtr.h"

namespace Tornik::Core
{
class TrackProfile;
}

namespace Tornik::Track::KuzeyLedge
{
// Rock that icicles hang from: a shelf with a lip of ice that juts out over the course, and what bears it. As a wall it
// stands just behind the course; otherwise far back, over a cliff. All of it follows from the hazard and its number.
void Build(Object& root, int index, const Core::HazardSpan& icicle, const Core::TrackProfile& profile,
           const BiomeProfile& look, bool isWall);
}
