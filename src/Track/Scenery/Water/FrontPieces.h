#pragma once

#include "Track/Shapes/TrackMesh.h"

// What hides a step between two levels of water, or its end: rocks, hewn steps, jetties. Each reaches from the course
// towards the camera.
namespace Tornik::Track
{
struct BiomeProfile;
}
namespace Tornik::Track::FrontPieces
{
// A rounded body that grows out of the ground: a lobe of lava, moss, a bush.
void AddCushion(MeshLists& to, Vec3 foot, Vec3 half, float seed, const TrackMesh::RockColors& colors);

struct Levels
{
    float Top;
    float Bottom;
};
void AddRocks(MeshLists& to, float x, Levels y, bool isSnowy);
void AddShoreRocks(MeshLists& to, Vec2 along, float water); // small ones where a lake laps at the course
void AddSeaRocks(MeshLists& to, const BiomeProfile& look, float x, Levels y);
void AddStoneSteps(MeshLists& to, const BiomeProfile& look, float x, Levels y, bool isRock);
void AddJetty(MeshLists& to, float x, Levels y); // on a mole
// Planks on piles from a shore to where boats lie, with posts for them, bollards and a ladder.
void AddPier(MeshLists& to, Extent along, float shore, float free, Levels y);
// The end of a higher quay, which juts out towards the viewer, leaning by so many metres, and holds the water before
// it.
void AddQuayArm(MeshLists& to, float x, float lean, Levels y, Color32 stone);
void AddSnowHeap(MeshLists& to, float x, float y, Color32 snow, Color32 shade);
void AddQuay(MeshLists& to, float x, float y, bool isStart, Color32 side, Color32 top);
}
