#pragma once

#include <vector>

#include "Engine/Math/Vectors.h"
#include "Engine/Scene/Template.h"
#include "Track/Look/LookColor.h"

namespace Tornik::Track
{
// What stands, drives and falls on the course. Where a world has none of its own, the game's plain one serves.
struct PropLook
{
    TemplatePtr StartGate, FinishGate, PadPrefab;

    // Obstacles. Walls up to LowWallTop metres are low ones; a city's districts may have their own bars and passes.
    TemplatePtr WallPrefab, LowWallPrefab, HurdlePrefab, SlidePassPrefab;
    float LowWallTop = 0.6f;

    // Hazards.
    TemplatePtr CoconutPrefab, BoulderPrefab, GeyserPrefab, IciclePrefab, LavaCliffPrefab;
    TemplatePtr BombVentPrefab;   // throws bombs of lava
    TemplatePtr BoardVentPrefab;  // a vent below a boardwalk,
    TemplatePtr CreekPrefab;      //   and one in a hot creek
    TemplatePtr VentPrefab;       // the mouth of any other, which gets the look's rock
    TemplatePtr SignalPrefab;     // the light that tells of waves on a beach,
    TemplatePtr SignalLampPrefab; //   and another for all but the far ones of the first and the last wave
    TemplatePtr MistPrefab;       // where warm air rises
    TemplatePtr Sparks;           // what a volcano throws up

    // Icicles hang from the first of these that there is.
    bool IcicleLedge = false; // ledges of rock, but for the stretches of IcicleEaveSpans
    bool IcicleKnoll = false; //   which are round
    LookColor IcicleRock;     //   and of that colour
    bool IcicleEave = false;  // the eaves of these houses, or of IcicleSource
    std::vector<TemplatePtr> IcicleHouses;
    std::vector<Vec4> IcicleEaveSpans; //   (from, to, first house, houses in the row)
    TemplatePtr IcicleSource;          // a wall of its own
    bool SnowballCornice = false;      // balls of snow break from an edge of snow

    // What carries or pulls runners.
    TemplatePtr DrawbridgePrefab, DrawbridgePier, RackCarPrefab, FerryPrefab;
    TemplatePtr CabinPrefab; // of a cable car with stations, in place of chairs
    TemplatePtr TramPrefab;
    std::vector<Vec2> TramSpans; // elsewhere trams are plain; none: nowhere

    // Beside the course.
    TemplatePtr CaravanPrefab, NichePrefab; // donkeys that walk against the runners, and shelters from the wind
    TemplatePtr PloughPrefab, ConvoyGatePrefab, LaybyPrefab, SnowFencePrefab;
    TemplatePtr WetStonesPrefab;         // in the pools of caves
    std::vector<TemplatePtr> ShelfRocks; // below shelves of rock
    std::vector<TemplatePtr> FootbridgeCrowd, StreetCrowd;
};
}
