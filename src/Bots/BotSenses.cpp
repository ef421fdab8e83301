#include "Bots/BotSenses.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "Core/Items/ItemSystem.h"
#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Bots::BotSenses
{
using namespace Core;

namespace
{
constexpr float SnowmanLevelTolerance = 1.6f;
constexpr float SawPast = 0.5f;
constexpr float LeastClosingSpeed = 0.5f;
constexpr float DuckRoom = 0.55f; // under a ball

// The least distance that is above 0, in a direction: 1 ahead, -1 behind.
Rival Nearest(const RunnerState& s, const TrackQuery& track, float direction)
{
    Rival nearest;
    for (const RunnerState* const rival : track.Runners())
    {
        const float distance = (rival->X - s.X) * direction;
        if (rival != &s && !rival->Finished && distance > 0 && (!nearest.State || distance < nearest.Distance))
            nearest = {distance, rival};
    }
    return nearest;
}

// The least that the function gives for a live object of a pool.
template <typename Item, typename Distance>
float Least(std::span<const Item> pool, const Distance& distance)
{
    float least = NoItem;
    for (const Item& item : pool)
        if (item.Active)
            least = std::min(least, distance(item));
    return least;
}

float Ahead(float distance)
{
    return distance > 0 ? distance : NoItem;
}
}

Rival NearestRunnerAhead(const RunnerState& s, const TrackQuery& track)
{
    return Nearest(s, track, 1);
}

float NearestRunnerBehind(const RunnerState& s, const TrackQuery& track)
{
    return Nearest(s, track, -1).Distance;
}

std::int32_t RunnersWithin(const RunnerState& s, const TrackQuery& track, float range)
{
    return static_cast<std::int32_t>(std::count_if(track.Runners().begin(), track.Runners().end(),
                                                   [&](const RunnerState* rival) {
                                                       return rival != &s && !rival->Finished &&
                                                              std::abs(rival->X - s.X) <= range;
                                                   }));
}

std::int32_t IndexOf(const RunnerState& s, const TrackQuery& track)
{
    const auto runners = track.Runners();
    const auto found = std::find(runners.begin(), runners.end(), &s);
    return found == runners.end() ? -1 : static_cast<std::int32_t>(found - runners.begin());
}

float TrapAheadDistance(const RunnerState& s, const TrackQuery& track)
{
    if (!track.Items())
        return NoItem;
    return Least(track.Items()->Traps(), [&](const TrapState& trap) { return Ahead(trap.X - s.X); });
}

float OilAheadDistance(const RunnerState& s, const TrackQuery& track)
{
    if (!track.Items() || track.Items()->CrashOilGuarded(s))
        return NoItem;
    return Least(track.Items()->Oils(),
                 [&](const OilState& oil)
                 {
                     const float distance = oil.X - s.X;
                     if (distance >= 0)
                         return distance;
                     return s.X <= oil.X + oil.Length ? 0 : NoItem;
                 });
}

float SnowmanAheadDistance(const RunnerState& s, const TrackQuery& track)
{
    if (!track.Items())
        return NoItem;
    return Least(track.Items()->Snowmen(),
                 [&](const SnowmanState& snowman)
                 {
                     // They stand on the ground and don't bother who runs on a deck above.
                     const bool onLevel =
                         s.LedgeIndex < 0 || std::abs(s.Y - track.HeightAt(snowman.X)) <= SnowmanLevelTolerance;
                     return onLevel ? Ahead(snowman.X - s.X) : NoItem;
                 });
}

float IncomingSawDistance(const RunnerState& s, const TrackQuery& track)
{
    if (!track.Items())
        return NoItem;
    return Least(track.Items()->Saws(),
                 [&](const SawState& saw)
                 {
                     const float distance = s.X - saw.X;
                     return distance >= -SawPast ? distance : NoItem;
                 });
}

BallCrossing BeachBallCrossing(const RunnerState& s, const TrackQuery& track)
{
    BallCrossing first;
    if (!track.Items())
        return first;
    for (const BeachBallState& ball : track.Items()->BeachBalls())
    {
        const float distance = ball.X - s.X;
        const float closing = distance > 0 ? s.Speed - ball.VelX : ball.VelX - s.Speed;
        if (!ball.Active || closing <= LeastClosingSpeed)
            continue;
        const float t =
            std::max(0.0f, (std::abs(distance) - ItemSystem::BeachBallRadius - ItemSystem::RunnerHalfWidth) / closing);
        if (t >= first.Seconds)
            continue;
        const float bottom = ball.Y + ball.VelY * t + t * (t * (ItemSystem::BallGravity * -0.5f)) -
                             ItemSystem::BeachBallRadius - track.HeightAt(ball.X + ball.VelX * t);
        first = {t, bottom < DuckRoom};
    }
    return first;
}
}
