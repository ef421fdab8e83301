#pragma once

#include <cstdint>

#include "Engine/Render/Mesh.h"
#include "Engine/Scene/Object.h"
#include "Track/Look/BiomeProfilePtr.h"

// A cloud that hides how something behind it comes or goes from one tick to the next: it rises before, and thins after.
namespace Tornik::Track::Veil
{
// As long and high as what it hides, in a colour that takes on that of the air, or it would shine at dusk.
[[nodiscard]] MeshPtr Cloud(const BiomeProfile& look, float length, float height, Color32 color);
void Add(Object& to, MeshPtr cloud);
// So many ticks after that moment, which returns in every period.
void Pose(Object& veil, float since, std::int32_t period);
}
