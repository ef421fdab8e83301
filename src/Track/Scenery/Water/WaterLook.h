#pragma once

#include <vector>

#include "Engine/Math/Vectors.h"
#include "Engine/Render/Material.h"
#include "Engine/Scene/Template.h"
#include "Track/Look/LookColor.h"

namespace Tornik::Track
{
// Lakes, sea, fjords and ice around the course.
struct WaterLook
{
    LookColor BackdropA, BackdropB, BackdropC; // near water, far water and foam

    // ---- Before the course, towards the viewer

    bool FrontLake = false;
    float FrontLakeFrom = 0, FrontLakeTo = 1; // 0 and 1: beyond the course's ends, and then
    float FrontLakeLead = 0;                  //   so many metres before its start
    float FrontLakeDrop = 1.4f;               // metres below the course
    Vec2 FrontLake2;                          // the stretch of a second one
    TemplatePtr FrontLakeMirror;              // what is mirrored in it at FrontLakeMirrorAt
    float FrontLakeMirrorAt = 0;

    // It's a sea: as high everywhere, or by steps (where they begin, metres).
    bool FrontSeaLevel = false;
    std::vector<Vec2> SeaSteps;
    bool SeaDryLow = false;  // where the course is lower, so is the water; else there is none,
    bool SeaMoatDry = false; //   and none at drawbridges in any case
    bool ShoreBreak = false; // surf on a shore that comes and goes

    // How it ends. The first that holds: spits of rock as in fjords, piers of wood, lumps of rock.
    bool FjordSpits = false, WoodPiers = false;
    float SeaSpitMaxRise = 0; // metres above the course's edge; 0: no lumps
    float SeaSpitReach = 0;   // metres; 0: 7.4
    LookColor SeaSpitRock;
    bool SeaSpitShelf = false; // steps of rock in place of lumps,
    bool AshlarHarbor = false; //   or of hewn stone beside such walls

    std::vector<TemplatePtr> FrontRocks;
    float FrontRockSpacing = 30;                      // metres
    float FrontRockMaxTop = 0, FrontRockWaterTop = 0; // metres that they stay below the course, and rise from the water
    bool FrontRockTall = false;

    std::vector<TemplatePtr> FrontBoats;
    float FrontBoatsFrom = 0, FrontBoatsTo = 1, FrontBoatSpacing = 55, FrontBoatOut = 0; // parts, then metres
    float FrontBoatMinDrop = 0, FrontBoatMaxDrop = 0; // metres from the course down to the water; 0: 0.15 and 4.5
    std::vector<Vec2> FrontBoatWindows;               // boats lie there only; none: everywhere

    bool FrontIce = false;        // it's frozen
    bool FrontIceStepped = false; //   and follows the course by steps
    float FrontBankHeight = 0;    // metres of the snow bank behind it; 0: 2.2
    float FrontIce2From = 0, FrontIce2To = 0;
    MaterialPtr FrontIce2Material; // of that second stretch of ice
    bool IceRink = false;          // with a rink at the finish

    // ---- Behind the course

    float SeaDrop = 0;                 // metres below the course; 0: there is no quay
    float BeachSlope = 0;              // metres that a beach falls to the sea; 0: there is none
    bool SeaPatchFollowsBeach = false; // the water around ferries and landmarks lies as low as the beach's
    bool NaturalShore = false;         // a city without quays
    bool BridgeShoreDip = false;       // large bridges, with the sea below them on both sides

    std::vector<Vec4> Harbors; // (from, to, near and far edge in metres)
    bool HarborBay = false;    // deepest in the middle
    bool HarborInset = false;  // the ground around them is lower
    TemplatePtr HarborBollard;
    float HarborBollardScale = 0; // 0: as it is
    std::vector<TemplatePtr> HarborBoats;
    float HarborBoatSpacing = 18, HarborBoatScale = 0.8f;

    float CapeFrom = 0; // there the land ends in a cape; 0: nowhere
    TemplatePtr CapeHeadland, CapeRocks;

    float FarFjordZ = 0;                            // metres across to a fjord behind the land; 0: there is none
    float FarFjordDrop = 0;                         // metres below the land; 0: 0.9
    float FarFjordDropFrom = 0, FarFjordDropTo = 0; // from there on it lies so many metres lower
    bool FarFjordCity = false;                      // lights on its other shore
    bool StraitLandmarks = false;                   // water around the landmarks that stand in it
    std::vector<Vec3> WaterPockets; // ponds before landmarks: (which one, metres higher, metres behind it)
};
}
