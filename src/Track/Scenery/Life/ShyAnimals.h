#pragma once

#include "Track/Scenery/Scenery.h"

// Animals that wait beside the course and flee from whoever comes: birds on its edge, hares, lizards. There are a few
// of each kind, and one that has fled waits again further on.
namespace Tornik::Track::ShyAnimals
{
void AddPerchingBirds(Scenery& s);
void AddHares(Scenery& s);
void AddLizards(Scenery& s);
}
