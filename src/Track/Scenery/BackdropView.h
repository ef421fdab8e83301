#pragma once

#include "Base/Event.h"
#include "Engine/Ref.h"
#include "Track/Scenery/BiomeView.h"

namespace Tornik
{
class Light;
}

namespace Tornik::Track
{
// Scenery without a course: the land behind a world's map is a picture of it.
class BackdropView final : public Component
{
public:
    // Set before it starts.
    Ref<BiomeView> Biome;
    Ref<Light> Sun;
    BiomeProfilePtr Profile;
    BiomeProfilePtr DawnProfile; // the same land at dawn, for whoever fades over to Profile
    float Length = 140;          // metres
    bool FarOnly = false;

    Event<> Built;

    // For the next build: another look, unless it is none, and a part of the picture to keep empty.
    void Use(BiomeProfilePtr look, Rect clearZone);
    void BuildNow();
    void ApplyEnvironment() { ApplyEnvironment(Profile.get()); }
    void ApplyEnvironment(const BiomeProfile* look);
    void SetBackdropVisible(bool visible);

    void Started() override { BuildNow(); }
};
}
