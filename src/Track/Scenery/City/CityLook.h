#pragma once

#include <vector>

#include "Engine/Math/Vectors.h"
#include "Engine/Scene/Template.h"
#include "Track/Look/AlpsAccentRun.h"
#include "Track/Look/StreetDistrict.h"

namespace Tornik::Track
{
// Streets, quays and skylines, villages and their roofs.
struct CityLook
{
    // Along the course, in order. With districts it's a city; without them a street has these.
    std::vector<StreetDistrict> Districts;
    std::vector<TemplatePtr> StreetFronts, StreetHeroes, StreetProps;
    float StreetZ = 10;                       // metres across; fronts stand 4 nearer
    float StreetModule = 5;                   // metres of a gap, or of what has no width
    float StreetGapMin = 0, StreetGapMax = 0; // metres between plain fronts
    float StreetHeroSpacing = 170;            // metres between the buildings that stand out
    float StreetHeroPatience = 150;           // metres that one waits for a place where it hides no item box
    float AccentSpacing = 80;                 // metres
    bool StreetAlignBounds = false;           // plain fronts stand wall to wall
    bool StreetNoOverlap = false;             // what makes room for an item box stays out of others
    bool LandmarkStreetGap = false;           // the street opens before far landmarks

    // How fronts take turns.
    int FrontNoRepeat = 0;                        // a city's rules for them; how many others come before one returns
    float FrontRepeatGap = 0;                     //   and after how many metres
    bool FreshPick = false, StreetFresh2 = false; // no pairs or near twins, in cities and in plain streets
    bool FrontVary = false;                       // mirrored, and of different colours; herds vary as well
    bool FrontMirrorOnly = false;                 //   but not turned
    bool KitVariation = false;                    // rocks among them are turned and differ in size

    // What is seen of the houses' sides and behind them.
    bool SideDress = false, SideDressStoneOnly = false; // windows and ledges on side walls; on stone ones alone
    bool GapBackRow = false;                            // facades behind gaps
    bool VillageForest = false;                         // a wood
    std::vector<TemplatePtr> RoofRow;                   // roofs, RoofRowZ metres across
    float RoofRowZ = 30;
    Vec2 RoofRowSpan;
    std::vector<Vec2> RoofRowSpans;   // in place of the one
    std::vector<Vec2> TramDecorSpans; // a tram line without trams behind the course

    // Open quays, each with the metres down to its water and across to its edge; 0: 1.1 and 8.
    std::vector<Vec2> QuayOpenSpans;
    std::vector<float> QuaySpanDrop, QuaySpanEdgeZ;
    float QuayOpenFrom = 0; // one more, up to the finish
    TemplatePtr QuayBoat;
    std::vector<float> QuayBoatsAt;
    TemplatePtr MooredFerry, BridgeFisher;
    float MooredFerryAt = 0;
    std::vector<float> StraitFerryAt;

    // Beyond the water.
    float FarShoreZ = 0;         // metres across; 0: there is no other shore
    bool FarShoreRich = false;   // with landings, in strong colours
    bool FarShoreGalata = false; // comes near beside the bridge, where the old town stands
    float FarMosqueAt = 0;
    Vec2 PeninsulaSpan;          // with the palace and great mosques
    bool PeninsulaFinal = false; //   only the palace and the farthest mosque
    bool ModelSkyline = false;   // of models, not of painted houses
    float SkylineShoreZ = 0;     // metres across; 0: by the land
    float SkylineShoreNear = 0;  // from there it comes nearer; 0: nowhere
    std::vector<Vec2> HillSkylineSpans;
    float LowFrontRadius = 0; // metres around far landmarks where houses stay low

    // Villages.
    std::vector<TemplatePtr> Village; // houses on headlands above the sea
    std::vector<AlpsAccentRun> AlpsAccents;
};
}
