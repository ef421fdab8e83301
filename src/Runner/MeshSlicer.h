#pragma once

#include <cstdint>
#include <vector>

#include "Engine/Render/Mesh.h"

// Cuts triangles along a plane.
namespace Tornik::Runner::MeshSlicer
{
using Triangles = std::vector<std::uint32_t>;

// `distances` are those of the mesh's vertices from the plane; on it counts as above. Triangles that it crosses are
// cut, which adds vertices to the mesh. The cut stays open.
void Split(MeshData& mesh, std::vector<float>& distances, const Triangles& triangles, Triangles& above,
           Triangles& below);
}
