#pragma once

#include "Track/Scenery/Scenery.h"

namespace Tornik::Track
{
// As MakeMeshObject does, in pieces along the course: what is out of sight then costs nothing. Quads stay whole.
void MakePieces(Scenery& s, const std::string& name, const MeshData& mesh, const MaterialPtr& material = nullptr);
}
