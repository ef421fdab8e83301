#pragma once

#include "Core/Track/TrackSpans.h"
#include "Track/TrackMesh.h"

namespace Tornik::Core
{
class TrackProfile;
}

// The fall that hides the path of a cave: the rock around it and the water have to agree on where it is.
namespace Tornik::Track::CaveCurtain
{
inline constexpr int NarrowFrom = 3; // the first caves of a course have wide ones

[[nodiscard]] int OrdinalOf(const Core::TrackProfile& profile, int ledge); // among the caves
[[nodiscard]] TrackMesh::Extent Along(const Core::TrackProfile& profile, const Core::LedgeSpan& cave, int ordinal);
}
