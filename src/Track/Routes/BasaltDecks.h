#pragma once

#include "Track/Routes/RouteSite.h"

// Ways over basalt: the path through a cave behind a fall, and the heads of columns.
namespace Tornik::Track::BasaltDecks
{
bool BuildCavePath(const RouteSite& site, int index, const Core::LedgeSpan& deck);
bool BuildSteps(const RouteSite& site, int index, const Core::LedgeSpan& deck);
}
