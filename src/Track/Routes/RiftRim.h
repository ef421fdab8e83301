#pragma once

#include "Track/Routes/RouteSite.h"

namespace Tornik::Track
{
// A mossy rim along a rift: a wall of rock below it, in courses of blocks, and a deeper one behind its gaps.
bool BuildRiftRim(const RouteSite& site, int index, const Core::LedgeSpan& deck);
}
