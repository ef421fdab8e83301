#pragma once

#include "Track/Scenery/Scenery.h"

// Groves, meadows, rocks, fences and grass beside the course.
namespace Tornik::Track::Decor
{
void PlaceDecor(Scenery& s);
// Low trees before the course, whose tops stay under the camera's view of it.
void PlaceFrontGrove(Scenery& s);
// When everything stands: nothing reaches into the lanes, and nothing grows in a house.
void KeepOffLanes(Scenery& s);
void ClearHouses(Scenery& s);

struct GroveForm
{
    int Trees;
    float Z;
    float MinScale;
    float MaxScale;
    float Spread; // metres of course for four trees
};
// Returns how wide it is along the course, also when there was no room for it.
float Grove(Scenery& s, float x, const GroveForm& form);
}
