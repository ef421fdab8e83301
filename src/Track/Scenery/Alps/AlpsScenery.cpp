#include "Track/Scenery/Alps/AlpsScenery.h"

#include "Track/TrackMesh.h"

namespace Tornik::Track::AlpsScenery
{
void BuildCalata(Scenery&) {}
void BuildSlopeStones(Scenery&) {}
void PlaceAlpsAccents(Scenery&) {}
void PlaceAlpsFront(Scenery&) {}
void VillageForest(Scenery&) {}
void PlaceRoofRow(Scenery&) {}

float ClearMarkOfAlpsCrag(const Scenery&, float x, float, float)
{
    return x;
}

void DryStoneSet(MeshLists& to, const Bounds& foot, float low, float high, Color32 wall)
{
    TrackMesh::AddBox(to, {foot.Min.X - 0.4f, foot.Max.X + 0.4f}, {low - 0.3f, high + 0.06f},
                      {foot.Min.Z - 0.4f, foot.Max.Z + 0.4f}, wall);
}
}
