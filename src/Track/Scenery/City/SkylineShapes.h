#pragma once

#include "Track/Scenery/City/Silhouette.h"
#include "Track/Scenery/Scenery.h"

// What stands in the rows of a skyline beside plain houses. Each returns how far the row goes on behind it.
namespace Tornik::Track::SkylineShapes
{
float Tree(Scenery& s, Silhouette& to, Vec3 foot, Color32 leaf);
float Mosque(Scenery& s, Silhouette& to, Vec3 foot, Color32 stone, Color32 lead);

enum class Roof : std::uint8_t
{
    Gable,
    Hipped,
    Mansard,
    Flat
};
// A house's roof on its wall's top left corner, another than the last one.
Roof RoofOn(Scenery& s, Silhouette& to, Vec3 corner, float width, Color32 tile, Color32 slate,
            std::optional<Roof> last);
}
