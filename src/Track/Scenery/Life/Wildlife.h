#pragma once

#include "Track/Scenery/Scenery.h"

// Animals and whatever else moves on the land. Who is placed below Scenery::Life moves by components of its own.
namespace Tornik::Track::Wildlife
{
void PlaceLife(Scenery& s);
void TriggerFlock(Scenery& s); // birds rise before the player
}
