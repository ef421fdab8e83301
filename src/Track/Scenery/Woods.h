#pragma once

#include "Track/Scenery/Backdrop.h"

// Trees on the hills behind the course, and who lives there.
namespace Tornik::Track::Woods
{
// Along a ridge: the look's far trees, or a saw-toothed edge of flat ones.
void BuildTreeLine(Scenery& s, const Backdrop::Ridge& hill);
// The look's lone houses, on the highest places of a ridge.
void PlaceSteads(Scenery& s, const Backdrop::Ridge& hill);
}
