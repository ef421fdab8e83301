#pragma once

#include "Track/Routes/RouteSite.h"

namespace Tornik::Track
{
// A white, blue and white line painted across the course where a look wants one: the Arctic Circle.
void AddCircleLine(const RouteSite& site);
}
