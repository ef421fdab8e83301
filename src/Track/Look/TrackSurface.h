#pragma once

#include "Engine/Render/Material.h"
#include "Track/Look/SurfaceStyle.h"

namespace Tornik::Track
{
struct BiomeProfile;

// What the faces of a course look like and are made of.
struct TrackSurface
{
    SurfaceStyle Style = SurfaceStyle::Layered;
    bool IsCityWall = false;
    bool IsLavaFace = false;
    bool IsColumnar = false;
    bool HasStrata = false;
    bool HasLenses = false;
    bool HasBeds = false;
    bool HasOwnSlidePass = false;

    Color32 Grass;
    Color32 GrassDark;
    Color32 Soil;
    Color32 SoilDeep;
    Color32 Stone;
    Color32 StoneDark;
    Color TopAlt = Color::Clear(); // alpha: how much of it mottles the top
    Color WaterDeep = Color::Clear();
    Color SignPlate = Color::Clear();
    Color SignIcon = Color::Clear();

    MaterialPtr Wood;
    MaterialPtr Rock;
    MaterialPtr Metal;
    MaterialPtr Lip; // none: grass lips are part of the course's own material
    MaterialPtr Water;
    MaterialPtr Ice;
    MaterialPtr Sign;

    [[nodiscard]] static TrackSurface Of(const BiomeProfile& look);
};
}
