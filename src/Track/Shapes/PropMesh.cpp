/*
 * Builds the dart flat in the plane z = 0, from two triangles that share the line from its nearly
 * opaque tip to its transparent tail.
 */
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track
{
MeshPtr WindStreakMesh()
{
    constexpr Color32 Head{255, 255, 255, 240}, Tail{255, 255, 255, 0};
    MeshLists dart;
    dart.Add({0, 0, 0}, Head);
    dart.Add({0.9f, 0.11f, 0}, Head);
    dart.Add({WindStreakLength, 0, 0}, Tail);
    dart.Add({0.9f, -0.11f, 0}, Head);
    dart.AddTriangle(0, 1, 2);
    dart.AddTriangle(0, 2, 3);
    return dart.ToMesh("WindStreak");
}
}
