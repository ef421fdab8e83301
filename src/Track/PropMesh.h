#pragma once

#include <cmath>
#include <string>

#include "Engine/Render/Renderer.h"
#include "Track/MeshLists.h"

// What the sets of the worlds build their props with, from MeshLists and TrackMesh.
namespace Tornik::Track
{
[[nodiscard]] inline float Fraction(float value)
{
    return value - std::floor(value);
}

// A child at the parent's origin that shows the mesh.
inline Object& AddMesh(Object& parent, const std::string& name, MeshPtr mesh, MaterialPtr material,
                       bool castsShadows = true)
{
    Object& child = parent.AddChild(name);
    child.Add<MeshRenderer>(std::move(mesh), std::move(material)).CastsShadows = castsShadows;
    return child;
}
}
