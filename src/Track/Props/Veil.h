#pragma once

#include <cstdint>

#include "Engine/Render/Mesh.h"
#include "Engine/Scene/Object.h"

// A cloud that hides how something behind it comes or goes from one tick to the next: it rises before, and thins after.
namespace Tornik::Track::Veil
{
void Add(Object& to, MeshPtr cloud);
// So many ticks after that moment, which returns in every period.
void Pose(Object& veil, float since, std::int32_t period);
}
