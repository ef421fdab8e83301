#pragma once

#include "Track/Routes/RouteSite.h"

// What lights the decks of a city, and the awnings of its shops.
namespace Tornik::Track::StreetLights
{
inline constexpr float LampHeight = 4.7f;

// Whether a street lamp with its foot there would hide an item box. Only some worlds mind.
[[nodiscard]] bool HidesBox(const RouteSite& site, Vec3 foot);

void AddLamp(MeshLists& to, Vec3 foot);
void AddLantern(MeshLists& to, Vec3 bottom);
// Striped, from a wall towards the camera.
void AddAwning(MeshLists& to, Extent along, float top, float wallZ, Color32 color);
}
