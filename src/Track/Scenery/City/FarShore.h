#pragma once

#include "Track/Scenery/Scenery.h"

// The other coast of a strait: a quay, houses up the hill, landings and a great mosque.
namespace Tornik::Track::FarShore
{
void Build(Scenery& s);                               // and puts the far landmarks on it
[[nodiscard]] float LineZ(const Scenery& s, float x); // where it begins; beyond 250 m there is open water
[[nodiscard]] float WaterLevel(const Scenery& s, float x);
}
