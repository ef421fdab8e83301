#pragma once

#include "Core/Track/TrackSpans.h"
#include "Track/Shapes/TrackMesh.h"

namespace Tornik::Core
{
class TrackProfile;
}

// The fall that hides the path of a cave: the rock around it and the water have to agree on where it is.
namespace Tornik::Track::CaveCurtain
{
inline constexpr int NarrowFrom = 3; // the first caves of a course have wide ones
inline constexpr float Lip = 2.95f;  // metres over the path,
inline constexpr float Z = -3.35f;   // and how far before it

[[nodiscard]] int OrdinalOf(const Core::TrackProfile& profile, int ledge); // among the caves
[[nodiscard]] Extent Along(const Core::TrackProfile& profile, const Core::LedgeSpan& cave, int ordinal);
// The rock it comes over: it reaches out from above the path.
[[nodiscard]] MeshPtr BrowMesh(Extent fall, float lip, int ordinal);
}
