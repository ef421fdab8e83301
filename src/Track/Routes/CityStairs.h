#pragma once

#include "Track/Routes/RouteSite.h"

namespace Tornik::Track
{
// A landing of a stairway: a stone terrace with a railing of wrought iron, lamps, and steps up from the landing before.
bool BuildCityStairs(const RouteSite& site, int index, const Core::LedgeSpan& deck);
}
