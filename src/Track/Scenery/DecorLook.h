#pragma once

#include <string>
#include <vector>

#include "Engine/Math/Vectors.h"
#include "Engine/Scene/Template.h"
#include "Track/Look/StreetDistrict.h"

namespace Tornik::Track
{
// What grows and stands beside the course.
struct DecorLook
{
    // Groves, in each place with a chance of GroveShare, from GroveLateFrom on of GroveLateShare.
    std::vector<TemplatePtr> Trees, Pines, Bushes, Rocks, Flowers;
    std::vector<TemplatePtr> GroveTrees; // in place of trees and pines
    float GroveShare = 0.34f, GroveLateFrom = 0, GroveLateShare = 0;
    float BackRowSpacing = 9; // metres between those further back
    float TreesTo = 0;        // no trees behind that place but these; 0: everywhere
    std::vector<TemplatePtr> LateTrees;
    bool DeepSnow = false;               // which covers bushes, rocks and flowers
    std::vector<TemplatePtr> FrontTrees; // before the course, from FrontTreesFrom on
    float FrontTreesFrom = 0;
    std::vector<TemplatePtr> ApronScatter; // small things, such as pebbles
    std::vector<TemplatePtr> EdgeGrass;    // along the course's edge
    float EdgeGrassSpacing = 0.9f, EdgeGrassFrom = 0, EdgeGrassTo = 0;
    bool EdgeGrassClumps = false;
    // Woods and farms on the near hills.
    std::vector<TemplatePtr> FarTrees, HillSteads;
    bool FarTreeClumps = false;
    std::vector<Vec2> FarTreeSkip; // open stretches

    std::vector<TemplatePtr> Fences;
    float FenceModule = 2.05f;      // metres of one piece
    bool FencesOwnMaterial = false; // each piece is tilted with the slope, in its own colours
    bool LongFences = false;

    // Buildings and large things: one in each ZoneSlice metres.
    std::vector<TemplatePtr> ZoneDressing;
    std::vector<StreetDistrict> ZoneActs;      // their fronts in place of it, each from its own place on
    std::vector<TemplatePtr> ZoneDressingExit; //   and these from ZoneExitFrom on
    float ZoneSlice = 40, ZoneExitFrom = 1;
    float ZoneFlatRise = 0;            // metres by which the ground below one may differ; 0: any
    std::vector<TemplatePtr> ZoneNear; // those of them that stand near the course
    Vec2 NearKitBand;                  //   so many metres across; 0: 5.5 to 8.5
    bool DogaVariation = false;        // what grows differs in size

    std::vector<TemplatePtr> RoadSigns, RoadPoles; // before drops, and all along
    float RoadPoleClear = 3;                       // metres to both sides

    // How things stand on slopes; without any of it on plinths.
    bool DryStoneSeat = false, TurfSeat = false; // on walls of stones, on mounds of grass
    bool SinkRoadKit = false;                    // poles and flanks are sunk into the ground
    bool LooseNoSeat = false;                    // what is loose stands as it falls

    // Item boxes stay in sight.
    bool ClearBoxWindows = false;      // things before them make room,
    bool BoxClearSeaMarks = false;     //   landmarks in the sea too
    bool BoxClearHeroFallback = false; //   and one that can't stands between two boxes at least
    bool ClearBoxes = false;           // no groves beside them
    // Parts of names of what is loose or stands side by side in a street, though its file doesn't say so.
    std::vector<std::string> BoxLooseDecor, BoxStreetKits;

    bool CombineDecor = true; // what stands still is drawn together
};
}
