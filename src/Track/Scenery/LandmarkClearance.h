#pragma once

#include <vector>

#include "Engine/Math/Vectors.h"
#include "Track/Shapes/Extent.h"

namespace Tornik::Core
{
class TrackProfile;
}

// What of a course landmarks may not hide: its obstacles, hazards, decks and signs, as the race's camera sees them.
namespace Tornik::Track::LandmarkClearance
{
// A boulder that has less room than that gets it, half a width to each side.
[[nodiscard]] std::vector<Extent> Items(const Core::TrackProfile& track, float boulderHalf);
[[nodiscard]] std::vector<Extent> Boulders(const Core::TrackProfile& track, float boulderHalf);

// Metres of them hidden by something from a to b whose front stands at that depth.
[[nodiscard]] float Occlusion(const std::vector<Extent>& items, float a, float b, float depth);
[[nodiscard]] float Occlusion(const Core::TrackProfile* track, float a, float b, float depth = 0);

// How much of it a field that waits at the start doesn't see, because of the gate or because it lies behind the
// picture's left edge: 0 to 1, where 0 is as much as there is room for.
[[nodiscard]] float HiddenAtStart(const Bounds& landmark);

// The place nearest to x that hides nothing and begins behind minX, or the one that hides least.
[[nodiscard]] float FindSpot(const Core::TrackProfile* track, float x, float width, float minX, float depth,
                             float boulderHalf);

[[nodiscard]] float SmoothHeight(const Core::TrackProfile& track, float x); // mean of 8 m
}
