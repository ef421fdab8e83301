#pragma once

#include "Track/Routes/RouteSite.h"

// A plain slab on piers, in worlds that have no better one. Darts along its front show the way.
namespace Tornik::Track::SpanDecks
{
bool BuildRidge(const RouteSite& site, int index, const Core::LedgeSpan& deck);
bool BuildLanding(const RouteSite& site, int index, const Core::LedgeSpan& deck);
bool BuildIceBridge(const RouteSite& site, int index, const Core::LedgeSpan& deck);
}
