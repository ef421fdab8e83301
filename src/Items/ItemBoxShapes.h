#pragma once

#include "Core/Items/BoxType.h"
#include "Engine/Render/Mesh.h"

namespace Tornik::Items
{
// A golden box of about a metre around its middle, with a sign on each side: a question mark for what may hold
// anything, a flash on red corners for attacks, a shield on blue ones for defence.
[[nodiscard]] MeshPtr ItemBoxShape(Core::BoxType type);
}
