#pragma once

#include <vector>

#include "Core/Track/BridgeSpan.h"
#include "Core/Track/FerrySpan.h"
#include "Core/Track/HazardSpan.h"
#include "Core/Track/LedgeSpan.h"
#include "Core/Track/ObstacleSpan.h"
#include "Core/Track/PlateSpan.h"
#include "Core/Track/PloughSpan.h"
#include "Core/Track/StairSpan.h"
#include "Core/Track/Stretches.h"
#include "Core/Track/WaveSpan.h"

namespace Tornik::Core
{
// Everything on a course but its ground and its item boxes, each list in the order in which it was laid.
struct TrackSpans
{
    std::vector<ObstacleSpan> Obstacles;
    std::vector<BridgeSpan> Bridges;
    std::vector<LedgeSpan> Ledges;
    std::vector<float> BouncePads;
    std::vector<BoostSpan> Boosts;
    std::vector<HazardSpan> Hazards;
    std::vector<IceSpan> Ice;
    std::vector<AshSpan> Ash;
    std::vector<WaveSpan> Waves;
    std::vector<UpdraftSpan> Updrafts;
    std::vector<WaveSpan> Winds;
    std::vector<WaveSpan> CrossWinds;
    std::vector<IceSpan> Viaducts;
    std::vector<IceSpan> Crowds;
    std::vector<IceSpan> ConvoyLanes;
    std::vector<StairSpan> Stairs;
    std::vector<FerrySpan> Ferries;
    std::vector<ScreeSpan> Screes;
    std::vector<PlateSpan> Plates;
    std::vector<PloughSpan> Ploughs;

    // Entries of the lists above that are something in particular, by index.
    std::vector<int> SignalWaves; // of Hazards
    std::vector<int> IceDrips;    // of Hazards
    std::vector<int> Mists;       // of Updrafts
    std::vector<int> Donkeys;     // of Winds

    int GateCount = 0;
};
}
