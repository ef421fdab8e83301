#pragma once

#include "Core/Race/Element.h"
#include "Engine/Render/Mesh.h"

// What the elements throw: about half a metre, white but for its shading, since it takes its runner's colour.
namespace Tornik::Items::AbilityShapes
{
[[nodiscard]] MeshPtr Shot(Core::Element element);
[[nodiscard]] MeshPtr Wave(); // a metre wide, breaking towards x
[[nodiscard]] MeshPtr Fog();
}
