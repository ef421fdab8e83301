#pragma once

#include "Track/Scenery/Scenery.h"

// What mountain worlds add to the land: stones on their slopes, banks and lakes before the course, ice, villages.
namespace Tornik::Track::AlpsScenery
{
// Right after the apron.
void BuildCalata(Scenery& s);
void BuildSlopeStones(Scenery& s);

// After the landmarks, in this order.
void PlaceAlpsAccents(Scenery& s);
void PlaceAlpsFront(Scenery& s);

// What others ask for.
void VillageForest(Scenery& s);
void PlaceRoofRow(Scenery& s);
[[nodiscard]] float ClearMarkOfAlpsCrag(const Scenery& s, float x, float half, float depth);
// A wall of loose stones from the lowest to the highest ground below a house.
void DryStoneSet(MeshLists& to, const Bounds& foot, float low, float high, Color32 wall);
}
