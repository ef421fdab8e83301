#pragma once

#include "Engine/Render/Mesh.h"
#include "Engine/Render/Particles.h"

// Steam that rises as a soft column. The same seed steams the same way in every race.
namespace Tornik::Track::SteamFx
{
struct Column
{
    float Height;     // metres
    float FootRadius; // where it comes out of the ground
    float PuffRadius;
    float Drift = 0; // metres that a puff leans along the course over its life
    float Density = 1;
    int Seed = 0;
    Color From{1, 1, 1, 0.6f}; // each puff has a colour between the two
    Color To = Color::White();
};

// An object "Steam" at the place below the parent.
ParticleSystem& Add(Object& parent, Vec3 at, const MaterialPtr& material, const Column& column);

[[nodiscard]] ParticleSettings Settings(const Column& column);

// Steam that stands still and faces the viewer, its foot at the origin, for jets that are scaled as they rise and sink.
// It thins towards its top, and has no normals: steam is lit as a whole.
[[nodiscard]] MeshPtr ColumnMesh(float radius, float height, Color32 color);

// A cloud of dust that hides whatever is as long and high and stands behind it, its foot at the origin.
[[nodiscard]] MeshPtr CloudMesh(float length, float height, Color32 color);
}
