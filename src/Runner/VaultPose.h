#pragma once

namespace Tornik::Core
{
class TrackProfile;
struct ObstacleSpan;
struct RunnerState;
}

// The race lets a vaulting runner pass through a bar. Here it is seen to clear it: lifted, with its legs drawn up.
namespace Tornik::Runner::VaultPose
{
// The bar that the runner vaults; null without one.
[[nodiscard]] const Core::ObstacleSpan* TryBar(const Core::TrackProfile& profile, const Core::RunnerState& state);

[[nodiscard]] float Lift(const Core::TrackProfile& profile, const Core::RunnerState& state); // metres
[[nodiscard]] float Lift(const Core::TrackProfile& profile, const Core::ObstacleSpan& bar, float x, float y);
[[nodiscard]] float Tuck(const Core::TrackProfile& profile, const Core::RunnerState& state); // of the legs, 0..1
[[nodiscard]] float Tuck(const Core::TrackProfile& profile, const Core::ObstacleSpan& bar, float x, float y);
[[nodiscard]] float Window(const Core::ObstacleSpan& bar, float x); // how much of it counts there, 0..1
}
