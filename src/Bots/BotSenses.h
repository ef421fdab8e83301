#pragma once

#include <cstdint>
#include <limits>

namespace Tornik::Core
{
struct RunnerState;
class TrackQuery;
}

// What a bot sees around its own runner. Rivals are the runners still running but itself.
namespace Tornik::Bots::BotSenses
{
inline constexpr float NoRival = -1;
inline constexpr float NoItem = std::numeric_limits<float>::max();

struct Rival
{
    float Distance = NoRival; // ahead
    const Core::RunnerState* State = nullptr;
};
[[nodiscard]] Rival NearestRunnerAhead(const Core::RunnerState& s, const Core::TrackQuery& track);
[[nodiscard]] float NearestRunnerBehind(const Core::RunnerState& s, const Core::TrackQuery& track);
[[nodiscard]] std::int32_t RunnersWithin(const Core::RunnerState& s, const Core::TrackQuery& track, float range);
[[nodiscard]] std::int32_t IndexOf(const Core::RunnerState& s, const Core::TrackQuery& track); // -1 = not in the race

// Metres to what lies ahead, NoItem without any.
[[nodiscard]] float TrapAheadDistance(const Core::RunnerState& s, const Core::TrackQuery& track);
[[nodiscard]] float OilAheadDistance(const Core::RunnerState& s, const Core::TrackQuery& track); // 0 = in it
[[nodiscard]] float SnowmanAheadDistance(const Core::RunnerState& s, const Core::TrackQuery& track);
// Metres to a saw behind; one that is just past still counts.
[[nodiscard]] float IncomingSawDistance(const Core::RunnerState& s, const Core::TrackQuery& track);

struct BallCrossing
{
    float Seconds = NoItem;
    bool Low = false; // too low to duck under
};
[[nodiscard]] BallCrossing BeachBallCrossing(const Core::RunnerState& s, const Core::TrackQuery& track);
}
