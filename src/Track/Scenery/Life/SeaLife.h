#pragma once

#include "Track/Scenery/Scenery.h"

// What swims and floats in the sea behind the course, at the height at which the sea lies there.
namespace Tornik::Track::SeaLife
{
void PlaceBoats(Scenery& s); // buoys and sails
void PlaceSwimmers(Scenery& s);
void Wake(Scenery& s); // adds dolphins, and lets the waves move all
}
