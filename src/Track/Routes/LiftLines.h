#pragma once

#include "Track/Routes/RouteSite.h"

namespace Tornik::Track
{
// All that stands of the lifts up a slope: cables, pylons, stations, a sign, and a lamp that says when one can get on.
// A world with cabins has cable cars, any other has chairs.
void BuildLiftLines(const RouteSite& site);
}
