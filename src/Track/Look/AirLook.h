#pragma once

#include <memory>
#include <vector>

#include "Engine/Render/Environment.h"
#include "Engine/Render/Material.h"
#include "Engine/Scene/Template.h"
#include "Track/Look/LookColor.h"

namespace Tornik::Track
{
// Light, air and weather, and what is in the sky.
struct AirLook
{
    LookColor AmbientSky, AmbientEquator, AmbientGround;
    LookColor LightColor = Color::White();
    float LightIntensity = 1.05f, ShadowStrength = 1;
    Vec3 LightEuler{50, -30, 0}; // degrees
    LookColor FogColor;
    float FogStart = 70, FogEnd = 190; // metres from the camera
    float FogClearFrom = 0;            // where along the course it lifts; 0: nowhere
    MaterialPtr Sky;
    std::shared_ptr<const PostProfile> Post;
    TemplatePtr WeatherPrefab; // moves with the camera

    // Over all that is drawn; an alpha is how much of the colour there is.
    LookColor EnvTint = Color{1, 1, 1, 0}, SnowCover = Color{1, 1, 1, 0};
    bool AtmoKeepContrast = false; // light and dark stay apart under the tint
    float GroundEffectNear = 0;    // how much of the tint reaches the ground beside the course, 0..1
    float EdgeFadeStart = 0, EdgeFadeEnd = 0;

    // From there on night falls towards the finish; 0: nowhere.
    float DuskFrom = 0, DuskIntensity = 0.5f;
    LookColor DuskTint = Color{0.5f, 0.58f, 0.9f, 0.4f};
    MaterialPtr LightPoolMaterial; // what lamps throw onto the ground

    // Below runners' feet; clear: that of the ground.
    LookColor DustColor = Color{1, 1, 1, 0}, DustColorAlt = Color{1, 1, 1, 0};

    std::vector<TemplatePtr> Clouds;
    bool HighClouds = false, CloudShadows = false;
    bool ClearSky = false;        // without clouds
    bool FarMarkClearSky = false; // no clouds above landmarks that are FarMarkMinDepth metres away; 0: 100
    float FarMarkMinDepth = 0;
    std::vector<TemplatePtr> Flyers;
    float FlyerGap = 0; // metres between them at least; 0: they are many
    float FlyerScale = 1;
    bool GullNoShadow = false;
};
}
