#pragma once

#include <algorithm>
#include <cstdint>

namespace Tornik::Core
{
struct LedgeSpan;
struct RunnerState;
class TrackProfile;
}

// Who stands where across the course, and what leaves room for it. Metres: 0 is the middle of the course, and z grows
// away from the viewer.
namespace Tornik::Track::Lanes
{
inline constexpr float Outermost = 1.8f; // lane, to both sides, however many runners there are
inline constexpr float Spacing = 1.2f;   // where they fit

// Of a runner at the start; the first is nearest to the viewer.
[[nodiscard]] constexpr float Of(std::int32_t runner, std::int32_t runners)
{
    const auto last = static_cast<float>(std::max(runners - 1, 1));
    return (static_cast<float>(runner) - static_cast<float>(runners - 1) / 2) * std::min(Spacing, 2 * Outermost / last);
}

// How far behind the finish a runner stops, so that each is seen: the player still on the line, the others further on.
[[nodiscard]] constexpr float RunOutOf(std::int32_t runner, std::int32_t player, std::int32_t runners)
{
    const std::int32_t place = (runner - player + runners) % runners;
    return 0.6f + static_cast<float>(place) * std::min(1.3f, 6.0f / static_cast<float>(std::max(runners - 1, 1)));
}

// Where a runner is seen that started in a lane: further back on decks and rides, and in front of them on the ground.
[[nodiscard]] float DepthOf(float lane, const Core::RunnerState& state, const Core::TrackProfile& profile);
// The same for what waits for runners at a place, such as an item box; y is the height of its foot.
[[nodiscard]] float DepthAt(float lane, const Core::TrackProfile& profile, float x, float y);

// The middle of all lanes on the ground, for what lies or rolls there. It changes gently along the way.
[[nodiscard]] float GroundDepth(const Core::TrackProfile& profile, float x);

// ---- Decks
inline constexpr float DeepLaneBackZ = 2.1f; // behind it stands whatever bears a deck
// Where decks over the course begin, so that whoever runs below is seen.
[[nodiscard]] constexpr float UpperDeckFrontZ(float halfWidth)
{
    return -0.2f * halfWidth;
}
// Where trams run on a deck, it comes forward: runners keep in front of them from there on. Its end without trams.
[[nodiscard]] float TramsFrom(const Core::LedgeSpan& deck, const Core::TrackProfile& profile);
inline constexpr float TramDeckFrontZ = -2.3f;

// ---- The middle of rides
inline constexpr float RackZ = 2.5f;
inline constexpr float RackReturnZ = 5.5f;
inline constexpr float TramZ = 1.2f;
inline constexpr float ChairZ = 0.9f;
inline constexpr float ChairReturnZ = 2.6f;
inline constexpr float ChairHangerZ = 1.35f; // from there to the bar a chair hangs by
}
