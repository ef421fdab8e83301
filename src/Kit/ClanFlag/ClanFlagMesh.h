#pragma once

#include "Core/Clan/ClanFlag.h"
#include "Engine/Ui/Mesh.h"

namespace Tornik::UI
{
// The colours of one flag.
struct ClanFlagPalette
{
    Color Ground, Pattern, Emblem, Frame, Edge, Corner, Season, Pole, Top;
};

// A clan's flag on its pole as triangles over one atlas, cloth that waves in the wind.
namespace ClanFlagMesh
{
inline constexpr int MaxVertices = 2515;
inline constexpr int MaxIndices = 11316;

struct Pose
{
    float Time = 0;  // seconds
    float Phase = 0; // so that neighbours don't wave alike
    float Amplitude = 0;
};

// Both take the place of what the mesh held and keep its room. It stays empty for a flag that can't be, or no area.
void Build(Ui::Mesh& mesh, const Core::Clan::ClanFlag& flag, const ClanFlagPalette& palette, const Rect& area,
           const Pose& pose);
void BuildGlyph(Ui::Mesh& mesh, int cell, Color color, const Rect& area); // one emblem, flat
}
}
