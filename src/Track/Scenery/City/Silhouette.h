#pragma once

#include "Track/Look/CourseShades.h"
#include "Track/Scenery/SceneryShapes.h"
#include "Track/Shapes/Extent.h"

namespace Tornik::Track
{
// Flat shapes that face the camera: what a town on the horizon is made of. Nearer details lie a little before it.
class Silhouette
{
public:
    void Face(Extent x, Extent y, float z, Color32 top, Color32 bottom)
    {
        AddQuad(_mesh, {{x.From, y.To, z}, {x.To, y.To, z}, {x.To, y.From, z}, {x.From, y.From, z}},
                {top, top, bottom, bottom});
    }
    void Face(Extent x, Extent y, float z, Color32 color) { Face(x, y, z, color, color); }
    void Quad(const Vec3 (&corners)[4], Color32 color) { AddQuad(_mesh, corners, color); }
    void Triangle(Vec3 a, Vec3 b, Vec3 c, Color32 color);

    // A part of an ellipse around a point, by degrees from its right side upwards.
    struct Arc
    {
        Vec3 Center;
        float Wide; // to each side
        float High;
        float To = 180;
        int Parts = 10;
    };
    void Fan(const Arc& arc, Color32 color);

    [[nodiscard]] bool IsEmpty() const { return _mesh.Positions.empty(); }
    [[nodiscard]] MeshData Take() { return std::move(_mesh); }

private:
    MeshData _mesh;
};
}
