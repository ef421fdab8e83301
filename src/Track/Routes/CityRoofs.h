#pragma once

#include "Track/Routes/RouteSite.h"

// Roofs to run across, with the house below: of a bazaar, of a palace at the strait, or of a street with shops.
namespace Tornik::Track::CityRoofs
{
bool Build(const RouteSite& site, int index, const Core::LedgeSpan& deck);
}
