#pragma once

namespace Tornik::Core
{
struct RunnerState;
class TrackProfile;
}

namespace Tornik::Track
{
struct BiomeProfile;
}

namespace Tornik::Track::PitWater
{
inline constexpr float Depth = 2.6f;      // of its surface below the course,
inline constexpr float BasinDepth = 1.6f; // and of a harbour's basin
[[nodiscard]] float DepthOf(const BiomeProfile& look);

// Whether somebody who missed a jump has reached it. They stay in it until they are back on the course.
[[nodiscard]] bool Holds(const Core::RunnerState& runner, const Core::TrackProfile& course, float depth = Depth);
}
