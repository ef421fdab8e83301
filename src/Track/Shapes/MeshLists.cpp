/*
 * Turns what the painters have gathered into mesh data with normals computed from its triangles.
 * ToData copies the lists, so they stay filled until Clear and can serve for another mesh.
 */
#include "Track/Shapes/MeshLists.h"

namespace Tornik::Track
{
void MeshLists::Reserve(std::size_t positions, std::size_t corners)
{
    Positions.reserve(positions);
    Colors.reserve(positions);
    Triangles.reserve(corners);
}

void MeshLists::Clear()
{
    Positions.clear();
    Colors.clear();
    Triangles.clear();
}

MeshData MeshLists::ToData() const
{
    MeshData data{.Positions = Positions, .Colors = Colors, .Submeshes = {Triangles}};
    data.RecalculateNormals();
    return data;
}

MeshPtr MeshLists::ToMesh(std::string name) const
{
    return std::make_shared<Mesh>(std::move(name), ToData());
}
}
