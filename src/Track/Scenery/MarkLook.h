#pragma once

#include <string>
#include <vector>

#include "Engine/Render/Material.h"
#include "Engine/Scene/Template.h"
#include "Track/Look/LookColor.h"

namespace Tornik::Track
{
// How landmarks stand, what is around them, and that they are seen. Which ones and where: BiomeProfile.
struct MarkLook
{
    // Without places they are strewn: so many metres apart and across, in order or by chance.
    float LandmarkSpacing = 380, LandmarkZ = 95;
    bool LandmarksInOrder = false;
    float LandmarkScale = 1.9f; // of those without one of their own

    bool SeatLandmarks = false;     // buildings get a plinth
    bool LandmarkRiseFit = false;   // they are smaller on terraces
    bool LandmarkLowCamFit = false; //   and where the course dips before them
    float HeroSquare = 0;           // metres of room on both sides of wide ones

    // Far ones are seen.
    bool MarkClearance = false;   // no woods before them,
    bool MarkClearSide = false;   //   nor beside them
    bool MarkClearNear = false;   //   nor single trees
    bool FinishMarkClear = false; // the one behind the finish, from FinishClearFrom on
    float FinishClearFrom = 0;

    // Two buildings on each side, and more behind.
    std::vector<TemplatePtr> HeroFlanks;
    bool HeroFlankNative = false; // in their own size, apart from it, and none behind
    bool HeroFlankBehind = false; // at its back
    float AlpsFlankScale = 0;     // 0: by the landmark's height
    bool AlpsNoBackBand = false;  // none behind
    // Smaller ones along the way there; the last is the nearest.
    std::vector<TemplatePtr> HeroEchoes;
    int HeroEchoCount = 8;
    LookColor HeroGround, HeroPath; // a square and a path; clear: none
    float HeroGroundReach = 10;     // metres beyond its sides

    // The sign of a training camp.
    TemplatePtr CampSignPrefab;
    MaterialPtr CampSignTextMaterial;
    std::string CampSignFont;
};
}
