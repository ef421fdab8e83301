#pragma once

#include "Track/Scenery/Scenery.h"

namespace Tornik::Track
{
// What stands behind the finish line and can be seen to glow from afar.
void PlaceFinishMark(Scenery& s);
}
