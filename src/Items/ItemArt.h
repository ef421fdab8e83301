#pragma once

#include <string>

#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Template.h"

namespace Tornik::Items
{
// The shape on the root of assets/objects/items/NAME.xml, for whatever needs a material or parts of its own.
[[nodiscard]] inline MeshPtr ItemMesh(const std::string& name)
{
    const TemplatePtr item = Template::Find("items/" + name);
    const auto* shape = item ? item->Sample().Get<MeshRenderer>() : nullptr;
    return shape ? shape->Mesh : nullptr;
}
}
