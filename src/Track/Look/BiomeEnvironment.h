#pragma once

#include "Engine/Render/Material.h"
#include "Engine/Scene/Scene.h"
#include "Track/Look/BiomeProfilePtr.h"

namespace Tornik
{
class Light;
}

// The light and air of a scene, as a look has them. What was set last counts.
namespace Tornik::Track::BiomeEnvironment
{
// Makes a scene's object its sun: plain daylight, until a look says otherwise.
Light& AddSun(Object& sun);

// Without a look nothing changes. The sun may be none. `post`: the look's picture settings go to the scene too.
void Apply(const BiomeProfile* look, Scene& scene, Light* sun, bool post = true);

// From one look at t = 0 to another at t = 1. `sky` is a copy of a sky's material that takes on the colours between;
// without it the scene keeps its sky.
void Blend(const BiomeProfile* a, const BiomeProfile* b, float t, Scene& scene, Light* sun, const MaterialPtr& sky);

// In front of the camera, where it stays. None when the look has no weather or there is no camera.
Object* SpawnWeather(const BiomeProfile* look, Object* camera);
}
