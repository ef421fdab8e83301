#pragma once

#include "Track/Routes/RouteSite.h"

namespace Tornik::Track
{
// Rails in a city's street with their wire above, wherever a tram may come, and the lines that its look lays.
void BuildTramLines(const RouteSite& site);
}
