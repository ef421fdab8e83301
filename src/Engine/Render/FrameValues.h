#pragma once

#include "Engine/Math/Transforms.h"

namespace Tornik
{
constexpr int MostPointLights = 4;
constexpr int MostGlobals = 16;

// FrameBlock of assets/shaders/Common.glsl, member by member.
struct FrameValues
{
    Matrix ViewProjection;
    Matrix SunProjection; // from the world to the shadow map: 0..1 on all axes
    Vec4 CameraPosition;  // w: depth of the fog's start
    Vec4 CameraForward;   // w: 1 / depth of the fog
    Vec4 CameraRight;     // as long as half the picture is wide at 1 m; w: 1 without perspective
    Vec4 CameraUp;
    Vec4 SunDirection; // towards it; w: strength of its shadows
    Vec4 SunColor;     // times intensity
    Vec4 AmbientSky;
    Vec4 AmbientEquator;
    Vec4 AmbientGround;
    Vec4 FogColor;                     // w: 0 without fog
    Vec4 Picture;                      // width and height in pixels, near, far
    Vec4 Time;                         // game seconds, real seconds, number of point lights
    Vec4 LightPlaces[MostPointLights]; // w: range
    Vec4 LightColors[MostPointLights];
    Vec4 Globals[MostGlobals];
};
}
