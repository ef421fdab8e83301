#pragma once

#include "Track/Routes/RouteSite.h"

namespace Tornik::Track
{
// Lava rock on the walls of every pit of the course, boulders on its floor, and embers where a volcano breaks out.
void BuildIcelandPits(const RouteSite& site);
}
