#pragma once

#include "Engine/Render/Mesh.h"

// The parts of a lava fall. It stands behind the course: x runs along it, the cliff's face is at z = 3.3, and z grows
// away from the camera.
namespace Tornik::Track::LavaShapes
{
inline constexpr float PoolZ = 2.65f;
inline constexpr float LandZ = 2.62f;       // where it lands,
inline constexpr float FloodBackZ = 1.85f;  // runs on from
inline constexpr float FloodFrontZ = -2.9f; // and leaves the course

[[nodiscard]] MeshPtr PoolDisc(float radius);
[[nodiscard]] MeshPtr TongueMesh(float height); // on the cliff's lip
[[nodiscard]] MeshPtr CrustMesh(float radius);  // what earlier floods left on the course,
[[nodiscard]] MeshPtr CrackMesh(float radius);  // and what glows in it
[[nodiscard]] MeshPtr BraidMesh(float height);  // falls; its texture runs down
[[nodiscard]] MeshPtr FloodMesh(float radius);  // from z = 0 on
[[nodiscard]] MeshPtr RingMesh(float radius);
[[nodiscard]] MeshPtr LipDrips(float height);
}
