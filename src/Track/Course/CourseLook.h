#pragma once

#include <vector>

#include "Engine/Math/Vectors.h"
#include "Engine/Render/Texture.h"
#include "Track/Look/LookColor.h"
#include "Track/Look/SurfaceStyle.h"

namespace Tornik::Track
{
// The course itself: what one runs on, its faces, steps and pits.
struct CourseLook
{
    LookColor TrackTop, TrackInk, SkirtA, SkirtB, GroundFill, DeckTop, DeckSide, GatePost, GateBar, Obstacle,
        ObstacleTop, Wall, WallTop, Tunnel, TunnelTop, Boost, BoostAlt, Water, WaterFoam, Ice, IceAlt, Ash, AshAlt;
    // Its faces and signs.
    LookColor GrassLip, GrassLipDark, Soil, SoilDeep, Stone, StoneDark, WaterDeep, SignPlate, SignIcon;
    LookColor TrackTopAlt;                              // patches on the top, as strong as its alpha
    LookColor ApronSand = Color{0.9f, 0.82f, 0.64f, 1}; // of beaches: in faces, banks and beside the course
    TexturePtr GroundDetail;
    float GroundDetailTiling = 0, GroundDetailStrength = 0;

    // Its face.
    SurfaceStyle Surface = SurfaceStyle::Layered;
    bool ColumnarFace = false;       // of basalt
    bool LavaCrustFace = false;      // of cooled lava that glows in its cracks
    bool StrataFace = false;         // of bands of rock,
    bool StrataLenses = false;       //   which swell and thin out
    bool StrataBeds = false;         // of many beds in place of those bands, and then
    bool StrataRough = false;        //   they stand out unevenly
    bool StrataBlocks = false;       //   and are cut into blocks
    float StrataSoft = 0;            //   or differ little in colour, 0..1
    std::vector<Vec2> AshlarSpans;   //   there it is a wall of hewn stone
    bool AshlarVary = false;         //   with stones of different size and colour
    std::vector<Vec2> SandFaceSpans; //   there it is a dune

    // A city's wall in its place: 0 plain, 1 a quay where there is water before it, 2 with windows, 3 of a palace.
    int CityWallStyle = 0;
    std::vector<Vec3> CityWallStyleSpans; // (from, to, style)
    bool QuayPontoon = false;             // moored along open quays

    LookColor StairRiser;
    bool StairPlainRiser = false; // they all have one colour

    // Pits: the first of these that holds.
    bool SnowCleft = false; // cracks in deep snow,
    float CleftFrom = 0;    //   from there on; holes in the ice before
    bool CleftIce = false;  //   with ice at their bottom
    bool IceHole = false;
    bool QuayPits = false, QuayPitR4 = false; // harbour basins, and those with steps, ladders and fenders
    bool PitStrata = false, RockPits = false; // gorges; both: in the beds of a rocky coast
    // Pits in lava.
    bool PitStrataTones = false; // they show the beds of the face
    bool PitMouthRubble = false; // stones lie at their edges and below the ends of bridges

    bool HarborShallow = false; // water on the course lies 0.1 m over its ground, not 0.32
    float LavaRiverCrust = 0;   // how much of a river of lava has cooled, 0..1
};
}
