#pragma once

#include <vector>

#include "Engine/Render/Material.h"
#include "Engine/Scene/Template.h"
#include "Track/Look/LookColor.h"

namespace Tornik::Track
{
// Animals, boats that sail, and the landmark at the finish.
struct LifeLook
{
    bool AmbientLife = false; // all of it but for the finish
    bool Butterflies = true;

    std::vector<TemplatePtr> Grazers;
    std::vector<float> GrazerAt; // herds; without them groups, GrazerGap metres apart or more; 0: 45
    float GrazerGap = 0, GrazersNearZ = 7, GrazerScale = 1;
    bool GrazersFaceX = false; // along the course
    std::vector<TemplatePtr> Hares, Lizards, Swimmers;
    LookColor PerchBody = Color::FromHex(0x604E3E), PerchTip = Color::FromHex(0xECD6AA); // birds that sit on things
    std::vector<float> PigeonSquaresAt;
    TemplatePtr Dolphin, Sailboat, BuoyPrefab;

    TemplatePtr FinishLandmark;
    float FinishMarkScale = 0; // 0: as it is
    LookColor FinishGlow;
    MaterialPtr FinishHaloMaterial, FinishCoreMaterial;
};
}
