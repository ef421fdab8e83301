#pragma once

#include "Track/Scenery/Scenery.h"

namespace Tornik::Track
{
// Puffs that rise from the chimney of a hut, if it is one that has a chimney: its name begins with "Cabin".
void AttachChimneySmoke(const Scenery& s, Object& hut);
}
