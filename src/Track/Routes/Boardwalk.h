#pragma once

#include "Track/Routes/RouteSite.h"

namespace Tornik::Track
{
// A wooden walkway over a field of hot mud: pools in front of it, and behind it a flat with steam.
bool BuildBoardwalk(const RouteSite& site, int index, const Core::LedgeSpan& deck);
}
