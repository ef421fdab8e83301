#pragma once

#include "Track/Routes/RouteSite.h"

namespace Tornik::Track
{
// A tunnel through snow, in the mesh of all ground, column by column: on a floor that is there already. Where too
// little snow lies over it, it is a way between drifts.
void AddSnowTunnelColumn(const RouteSite& site, const Core::LedgeSpan& tunnel, Extent along);
}
