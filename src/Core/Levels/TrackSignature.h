#pragma once

#include <optional>
#include <span>
#include <vector>

#include "Core/Track/TrackSegmentKind.h"

// The one segment kind that tells a level from the others of its world, for menus that have room for a single line.
namespace Tornik::Core::TrackSignature
{
using Kinds = std::vector<TrackSegmentKind>;

[[nodiscard]] bool Contains(const Kinds& kinds, TrackSegmentKind kind);
// `world` holds the kinds of each level, level 1 first. The number of the first level with the kind; 0 without one.
[[nodiscard]] int IntroducedAt(std::span<const Kinds> world, TrackSegmentKind kind);
// Of what the level holds, the kind that its world brings last. None when nothing on it is worth a line.
[[nodiscard]] std::optional<TrackSegmentKind> TryPick(std::span<const Kinds> world, int level);
}
