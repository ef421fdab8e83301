#pragma once

#include "Track/Scenery/Scenery.h"

// What all worlds set out between their landmarks and the course, and what goes again so that those stay in sight.
namespace Tornik::Track::Dressing
{
// After the landmarks, in this order.
void PlaceHeroSettings(Scenery& s);
void PlaceRoadside(Scenery& s);
void PlaceZoneDressing(Scenery& s);

void ClearWoodsBeforeMarks(Scenery& s);     // as soon as those stand
void ClearNearTreesBeforeMarks(Scenery& s); // when everything stands
}
