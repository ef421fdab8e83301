#pragma once

#include "Track/Routes/RouteSite.h"

namespace Tornik::Track::IceFall
{
// A step of ice. The first of a flight brings the frozen waterfall that the steps lead up along, and the coast road
// below them.
bool BuildStep(const RouteSite& site, int index, const Core::LedgeSpan& deck);
}
