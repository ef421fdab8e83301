#pragma once

#include <vector>

#include "Engine/Render/Material.h"
#include "Engine/Scene/Template.h"
#include "Track/Look/LookColor.h"

namespace Tornik::Track
{
// Animals, boats that sail, and the landmark at the finish. What stands in a list is taken by chance.
struct LifeLook
{
    bool AmbientLife = false; // without it there is nothing of all this but swimmers before the course
    bool Butterflies = true;

    std::vector<TemplatePtr> Grazers;
    std::vector<float> GrazerAt; // parts of the course where a herd stands; none: groups of one to three all along it
    float GrazerGap = 0;         // metres between groups, or more; 0: 45
    float GrazersNearZ = 7;      // metres behind the course's middle, or more
    float GrazerScale = 1;       // of herds
    bool GrazersFaceX = false;   // groups look along the course
    std::vector<TemplatePtr> Hares, Lizards, Swimmers;
    LookColor PerchBody = Color::FromHex(0x604E3E), PerchTip = Color::FromHex(0xECD6AA); // birds that sit on things
    std::vector<float> PigeonSquaresAt;        // parts of the course where such birds always sit
    TemplatePtr Dolphin, Sailboat, BuoyPrefab; // where the land ends at the sea

    TemplatePtr FinishLandmark;
    float FinishMarkScale = 0; // 0: as it is
    LookColor FinishGlow;
    MaterialPtr FinishHaloMaterial, FinishCoreMaterial;
};
}
