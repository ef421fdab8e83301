#pragma once

#include "Track/Scenery/Scenery.h"

namespace Tornik::Track
{
// Puffs that rise from a hut's child "Chimney", if it has one.
void AttachChimneySmoke(const Scenery& s, Object& hut);
}
