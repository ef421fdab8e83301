#pragma once

#include "Track/Scenery/Scenery.h"

// Clouds and birds above the land, the air that changes along the course, and the light of its lamps.
namespace Tornik::Track::Sky
{
void PlaceClouds(Scenery& s);
void PlaceFlyers(Scenery& s);
void PlaceLightPools(Scenery& s);
// Fog that clears and dusk that falls towards the end of a course, wherever the camera is.
void WatchAir(Scenery& s);

// Of the course, 0..1: how far its fog has cleared, and its dusk has fallen.
[[nodiscard]] float ClearAt(const BiomeProfile& look, float part);
[[nodiscard]] float DuskAt(const BiomeProfile& look, float part);
}
