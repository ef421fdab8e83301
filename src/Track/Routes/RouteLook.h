#pragma once

#include <vector>

#include "Engine/Math/Vectors.h"
#include "Engine/Scene/Template.h"
#include "Track/Look/LookColor.h"

namespace Tornik::Track
{
// Ways beside and above the course: decks, bridges, lifts, and the signs at their forks.
struct RouteLook
{
    TemplatePtr ForkSignPrefab, RouteLampPrefab;
    bool TrailSigns = false; // boards of a walking trail
    LookColor SignBox;       // the item box on a sign

    // Shelves of rock and promenades of the coast.
    bool ShelfTint = false;   // rock in the colours of the course, thinner
    bool ShelfR3 = false;     // with lumps before it, joints in its floor and trail signs
    bool ShelfVary = false;   // each begins elsewhere in the pattern
    bool KordonLedge = false; // promenades on arcades
    bool ShelfPlain = false;  //   which are thinner, with a plain kerb

    // Quays and piers.
    bool WharfStone = false;     // of hewn stone
    bool RockWharfClear = false; // their piles stand clear of the lanes, and of boats
    bool StonePier = false;      // on pillars in place of piles
    bool PierShore = false;      // they begin on a bed of stones
    bool PierWalk = false;       // they have planks, rails and lamps

    // Iceland.
    TemplatePtr BoardwalkPrefab; // with it, decks are rock of lava
    TemplatePtr CavePathPrefab, BasaltStepsPrefab, LavaArchPrefab;
    TemplatePtr SinterShelfPrefab; // with it, decks with gaps are terraces of hot springs
    TemplatePtr ScreePrefab;       // 10 m of loose stones, which are bent to the ground

    // Winter.
    bool SnowArch = false;                     // passes to slide through are of snow
    TemplatePtr IceFallPrefab, IceFallPrefabB; // frozen falls beside steps, which take turns
    TemplatePtr CoastRoadPrefab;               // a piece of road, for the decks along a coast
    TemplatePtr SnowMoundPrefab;               // with it, snow tunnels run below mounds of snow
    std::vector<TemplatePtr> Tykky;            //   and these trees under snow stand on them
    TemplatePtr LakePlatePrefab;               // plates of ice to run on
    TemplatePtr LakePrefab;                    //   and the lake behind them
    TemplatePtr SnowBridgePrefab;              // with it, gaps are spanned by bridges of snow

    // Of cable cars.
    TemplatePtr PylonPrefab, StationLowPrefab, StationTopPrefab, StairsPrefab;

    // Roofs and bridges of a city.
    bool BazaarRoof = false;           // the domes of a covered market
    std::vector<Vec2> PalaceRoofSpans; // there, roofs are a palace's
    std::vector<Vec2> TramLineSpans;   // there are rails and wires
    bool GalataGallery = false;        // the bridge between GalataFrom and GalataTo has a lower deck
    float GalataFrom = 0, GalataTo = 0;
    float BridgeHumpFrom = 0, BridgeHumpTo = 0; // the bridge over a strait
    float TrackLineAt = 0;                      // where a line is painted across the course; 0: none
};
}
