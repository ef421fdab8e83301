#pragma once

#include "Track/Scenery/Scenery.h"

namespace Tornik::Track
{
class FrontWater;
}

// Animals, boats far out, and the mark at the finish. Those that stand come first, so that one that hides an item box
// moves or goes. Those that move are placed behind that, and only move what is still there.
namespace Tornik::Track::Wildlife
{
void PlaceLife(Scenery& s);
void WakeLife(Scenery& s);
void PlaceFrontSwimmers(Scenery& s, const FrontWater& water, Extent along);
void TriggerFlock(Scenery& s); // birds rise before the player
}
