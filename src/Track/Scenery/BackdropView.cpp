#include "Track/Scenery/BackdropView.h"

#include "Engine/Render/Light.h"
#include "Track/Look/BiomeEnvironment.h"

namespace Tornik::Track
{
void BackdropView::Use(BiomeProfilePtr look, Rect clearZone)
{
    if (look)
        Profile = std::move(look);
    if (Biome)
        Biome->SetClearZone(clearZone);
}

void BackdropView::BuildNow()
{
    if (!Biome)
        return;
    if (Profile)
        Biome->ApplyBiome(Profile);
    ApplyEnvironment();
    Biome->BuildBackdrop(Length, FarOnly);
    Built();
}

void BackdropView::ApplyEnvironment(const BiomeProfile* look)
{
    BiomeEnvironment::Apply(look, Owner().Scene(), Sun.Get(), false);
}

void BackdropView::SetBackdropVisible(bool visible)
{
    if (Biome)
        Biome->SetBuiltVisible(visible);
}
}
