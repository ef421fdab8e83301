#pragma once

#include "Track/Scenery/Scenery.h"

// Walls behind a stretch of the course: of stacked basalt, where the land was torn apart, and the sides of a valley.
namespace Tornik::Track::BackWalls
{
void BuildBackWalls(Scenery& s);
}
