#pragma once

#include "Track/Scenery/Scenery.h"

// Houses that stand together on the land, and what they stand on.
namespace Tornik::Track::Villages
{
void PlaceAlpsAccents(Scenery& s); // after the landmarks
void VillageForest(Scenery& s);
void PlaceRoofRow(Scenery& s);
void PlaceVillage(Scenery& s); // on the headlands of the sea
// A wall of loose stones from the lowest to the highest ground below a house.
void DryStoneSet(Scenery& s, MeshLists& to, const Bounds& foot, float low, float high, Color32 wall);
}
