#include "Runner/VaultPose.h"

#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Vectors.h"

namespace Tornik::Runner::VaultPose
{
namespace
{
// Metres.
constexpr float Clearance = 0.05f;  // between the bar and the feet
constexpr float RiseHeight = 0.25f; // of the real jump, at which the feet are over the bar already
constexpr float MergeHeight = 1.6f; // from which the runner is drawn where it is
constexpr float Lead = 0.45f;       // before the bar: fully lifted
constexpr float RampIn = 0.6f;      // before that
constexpr float Tail = 0.45f;       // behind the bar
constexpr float Release = 1.5f;     // behind that

float HeightOver(const Core::TrackProfile& profile, const Core::ObstacleSpan& bar, float y)
{
    return y - profile.HeightAt(bar.Start);
}

// How high the feet are seen for a real height: up over the bar at once, then level until the real jump catches up,
// which it meets rising as fast.
float SeenHeight(float height, float clear, float merge)
{
    if (height < RiseHeight)
        return clear * std::sin(height / RiseHeight * Pi / 2);
    const float u = (height - RiseHeight) / (merge - RiseHeight);
    const float k = (merge - RiseHeight) / (merge - clear);
    return clear + (merge - clear) * ((3 - k) * u * u + (k - 2) * u * u * u);
}
}

const Core::ObstacleSpan* TryBar(const Core::TrackProfile& profile, const Core::RunnerState& state)
{
    if (!state.Vaulting || state.Grounded)
        return nullptr;
    const Core::ObstacleSpan* bar = profile.TryGetNextObstacle(state.VaultedBarStart, 0);
    // The race has taken the number from this very bar.
    return bar && bar->Kind == Core::ObstacleKind::Low && bar->Start == state.VaultedBarStart ? bar : nullptr;
}

float Window(const Core::ObstacleSpan& bar, float x)
{
    const float in = SmoothStep((x - (bar.Start - Lead - RampIn)) / RampIn);
    const float out = SmoothStep((x - (bar.End + Tail)) / Release);
    return in * (1 - out);
}

float Lift(const Core::TrackProfile& profile, const Core::ObstacleSpan& bar, float x, float y)
{
    const float height = HeightOver(profile, bar, y);
    const float clear = bar.Top + Clearance;
    const float merge = std::max((3 * clear - RiseHeight) * 0.5f + 0.05f, MergeHeight);
    if (height <= 0 || height >= merge)
        return 0;
    return Window(bar, x) * std::max(SeenHeight(height, clear, merge) - height, 0.0f);
}

float Tuck(const Core::TrackProfile& profile, const Core::ObstacleSpan& bar, float x, float y)
{
    const float height = HeightOver(profile, bar, y);
    return height <= 0 ? 0 : Window(bar, x) * SmoothStep(4 * height);
}

float Lift(const Core::TrackProfile& profile, const Core::RunnerState& state)
{
    const Core::ObstacleSpan* bar = TryBar(profile, state);
    return bar ? Lift(profile, *bar, state.X, state.Y) : 0;
}
float Tuck(const Core::TrackProfile& profile, const Core::RunnerState& state)
{
    const Core::ObstacleSpan* bar = TryBar(profile, state);
    return bar ? Tuck(profile, *bar, state.X, state.Y) : 0;
}
}
