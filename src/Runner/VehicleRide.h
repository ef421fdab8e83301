#pragma once

namespace Tornik::Core
{
class TrackQuery;
struct RunnerState;
}

// When a runner rides its vehicle: while a boost carries it, and as long as it glides on.
namespace Tornik::Runner::VehicleRide
{
inline constexpr float MinRideSeconds = 1;
inline constexpr float GlideSpeedFactor = 1.15f;
inline constexpr float MaxGlideSeconds = 3;

// Seconds of boost that are left, its own or that of the strip underfoot.
[[nodiscard]] float SpeedMomentRemaining(const Core::RunnerState& state, const Core::TrackQuery* track);
[[nodiscard]] bool CanRide(const Core::RunnerState& state);
[[nodiscard]] bool ShouldMount(const Core::RunnerState& state, const Core::TrackQuery* track);
[[nodiscard]] bool Gliding(const Core::RunnerState& state, float baseSpeed);
// For one that rides already. `glideFor` is the caller's to keep.
[[nodiscard]] bool KeepRiding(float momentRemaining, const Core::RunnerState& state, float baseSpeed, float& glideFor,
                              float dt);
}
