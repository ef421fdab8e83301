#include "Track/Scenery/City/CityScenery.h"

#include "Track/Scenery/Water/WaterScenery.h"

namespace Tornik::Track::CityScenery
{
bool BuildTerraceApron(Scenery&)
{
    return false;
}
std::optional<float> TerraceY(const Scenery&, float, float)
{
    return std::nullopt;
}
void BuildCityBackdrop(Scenery& s)
{
    WaterScenery::BuildSea(s);
}
void CityAfterLandmarks(Scenery&) {}
void PlaceHeroSettings(Scenery&) {}
void PlaceRoadside(Scenery&) {}
void PlaceZoneDressing(Scenery&) {}
bool PlaceStreet(Scenery&)
{
    return false;
}
void PlaceGalataLife(Scenery&) {}
void ClearNearTreesBeforeMarks(Scenery&) {}
}
