#pragma once

#include "Track/Scenery/Scenery.h"

// The bridge that carries the course across the sea: towers, cables and hangers behind the runners.
namespace Tornik::Track::SeaBridge
{
void BuildBridge(Scenery& s); // over each run of viaducts
// 1 on a viaduct of a large bridge, 0 from 60 m on: shores sink towards it.
[[nodiscard]] float BridgeWeight(const Scenery& s, float x);
}
