#pragma once

#include "Track/Scenery/Scenery.h"

namespace Tornik::Track::Grazers
{
void PlaceGrazers(Scenery& s); // groups anywhere, or herds where the look wants them
}
