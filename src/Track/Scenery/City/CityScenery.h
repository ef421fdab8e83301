#pragma once

#include "Track/Scenery/Scenery.h"

// Streets along the course, what stands on their pavements, skylines behind them, quays and stairs.
namespace Tornik::Track::CityScenery
{
// In place of the plain apron, with its ground; nothing where the land is natural.
[[nodiscard]] bool BuildTerraceApron(Scenery& s);
[[nodiscard]] std::optional<float> TerraceY(const Scenery& s, float x, float z);
void BuildQuayWall(Scenery& s); // where the land behind the course ends at the sea
void BuildCityBackdrop(Scenery& s);

// After the landmarks, in this order.
void CityAfterLandmarks(Scenery& s); // a skyline that leaves room for them
bool PlaceStreet(Scenery& s);        // false where there is none
void PlaceGalataLife(Scenery& s);
}
