#pragma once

#include <memory>

#include "Engine/Math/Vectors.h"
#include "Engine/Ref.h"

namespace Tornik
{
class Light;
class Material;

// What a picture goes through before it is shown.
struct PostProfile
{
    Color Tint = Color::White();
    float Saturation = 1;
    float Contrast = 1;
    float Corners = 1; // how bright the corners are

    bool operator==(const PostProfile&) const = default;
};

// The air of a scene: light from all around, fog and sky. May change at any time; what counts is what stands there when
// the frame is drawn.
struct Environment
{
    std::shared_ptr<Material> Sky; // none: the horizon's colour everywhere

    Color AmbientSky = Color::FromHex(0xBFE9FF);
    Color AmbientEquator = Color::FromHex(0xFFE0B8);
    Color AmbientGround = Color::FromHex(0xC48A5A);

    bool HasFog = true; // linear between the two distances from the camera, along its view
    Color FogColor = Color::FromHex(0xDDF4FF);
    float FogStart = 70; // metres
    float FogEnd = 190;

    Ref<Light> Sun; // none: the first one found in the scene
    std::shared_ptr<const PostProfile> Post;
};
}
