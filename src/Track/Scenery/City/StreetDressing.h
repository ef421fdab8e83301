#pragma once

#include "Track/Scenery/Scenery.h"

// What a city's street gets once its houses stand.
namespace Tornik::Track::StreetDressing
{
void Dress(Scenery& s);

// Trees and facades where the street opens, beds beside landmarks, rails and their wires, a square before a tower.
void PlantTrees(Scenery& s);
void PlantYards(Scenery& s); // crowns over the roofs
void DressSides(Scenery& s); // of houses that stand free, or over their neighbours
void BuildBackFacades(Scenery& s);
void BuildParks(Scenery& s);
void BuildTramLine(Scenery& s);
void SetOutTowerSquare(Scenery& s);
}
