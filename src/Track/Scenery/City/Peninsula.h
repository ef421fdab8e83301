#pragma once

#include "Track/Scenery/Scenery.h"

// The old town across the water: a green hill with its great mosques, a palace and cypresses, all one silhouette.
namespace Tornik::Track::Peninsula
{
void Build(Scenery& s);
[[nodiscard]] bool Covers(const Scenery& s, float x); // nothing else of the horizon stands there
}
