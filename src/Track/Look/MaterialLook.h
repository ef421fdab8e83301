#pragma once

#include "Engine/Render/Material.h"

namespace Tornik::Track
{
// What the course, its routes and the land are made of.
struct MaterialLook
{
    MaterialPtr TrackMaterial, WoodMaterial, RockMaterial, MetalMaterial, IceMaterial, WaterMaterial, LavaMaterial;
    MaterialPtr LipMaterial;        // the edge of grass, sand or snow along the course
    MaterialPtr SignMaterial;       // painted boards, and most of what is built in cities
    MaterialPtr FreshWaterMaterial; // ponds and creeks
    MaterialPtr FallMaterial;       // falling water; with it there are ponds below the ledges of caves
    MaterialPtr SteamMaterial, EmberMaterial;

    MaterialPtr ApronMaterial, HillMaterial, PeakMaterial, CloudMaterial;
    MaterialPtr IceMassMaterial, SnowMassMaterial; // thick bodies of it, such as frozen falls and snow bridges
    MaterialPtr GlowMaterial;                      // lit windows and lamps
};
}
