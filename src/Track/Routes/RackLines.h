#pragma once

#include "Track/Routes/RouteSite.h"

namespace Tornik::Track
{
// The rails of all rack railways of the course: a line up, one back behind it, and a platform at both ends.
void BuildRackLines(const RouteSite& site);
}
