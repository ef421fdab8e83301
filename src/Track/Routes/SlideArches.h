#pragma once

#include "Track/Routes/RouteSite.h"

namespace Tornik::Track
{
// Masses of snow or rock over all passages that one has to slide through, for worlds without models for them.
void BuildSlideArches(const RouteSite& site);
}
