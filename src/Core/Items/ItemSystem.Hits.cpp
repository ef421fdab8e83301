/*
 * Carries out what a strike does to a runner: a hit stuns and slows it, a rewind sets it back
 * along its own trail. Hit and Rewind check for immunity before they call the Core methods, while
 * Graze goes straight to RewindCore. The rewinds count trail entries as ticks, so RecordTrails has
 * to run once a tick. It leaves the newest point at TrailHead.
 */
#include <algorithm>
#include <cmath>

#include "Base/Numbers.h"
#include "Core/Items/ItemSystem.Search.h"
#include "Core/Race/RunnerSim.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Core
{
void ItemSystem::Hit(std::int32_t runner, ItemKind by, float stunSeconds, std::int32_t tick, std::int32_t from)
{
    if (!Immune(At(runner)))
        HitCore(runner, by, stunSeconds, tick, from);
}

void ItemSystem::HitCore(std::int32_t runner, ItemKind by, float stunSeconds, std::int32_t tick, std::int32_t from)
{
    RunnerState& s = At(runner);
    const float stun = _tuning.V5StunScale * stunSeconds;

    // Whoever was stunned for long enough within a while is left alone for longer.
    if (s.StunWindow <= 0)
    {
        s.StunWindow = _tuning.StunWindowSeconds;
        s.StunInWindow = 0;
    }
    s.StunInWindow += stun;
    // With a cap of 2 seconds, stuns of 1.2 and 0.9 in one window make 2.1 and earn the longer
    // immunity. The window then closes, so that the next hit starts a new sum.
    if (s.StunInWindow >= _tuning.StunWindowCapSeconds)
    {
        s.StunWindow = 0;
        s.StunInWindow = 0;
        s.StunImmune = stun + _tuning.StunImmuneSeconds;
    }
    s.StunRemaining = stun;
    // The stun is included so that the grace outlasts it. A longer immunity from above is kept.
    s.StunImmune = std::max(s.StunImmune, stun + _tuning.HitGraceSeconds);

    if (s.Transformation == ItemKind::Balloon)
    {
        s.Transformation = ItemKind::None;
        s.TransformRemaining = 0;
        ++s.BalloonPops;
    }
    s.BoostRemaining = 0;
    // With half kept, a speed of 20 becomes 10, or 12 if that is MinSpeed.
    s.Speed = std::max(_runners[runner]->Params().MinSpeed, s.Speed * _tuning.V5HitSpeedKeep);
    s.Combo = 0;
    s.Sliding = s.Sliding && s.LedgeIndex < 0 && _track.TryGetNextObstacle(s.X, 0); // no room to stand
    ++s.HitsTaken;
    s.LastHitTick = tick;
    s.LastHitBy = by;
    s.LastHitFrom = from;
    // A runner caught by its own item gets neither the credit nor the boost.
    if (IsRunner(from) && from != runner)
    {
        RunnerState& attacker = At(from);
        ++attacker.HitsDealt;
        attacker.BoostRemaining = std::max(attacker.BoostRemaining, _tuning.HitBoostToAttackerSeconds);
    }
}

namespace
{
std::int32_t RewindLength(float seconds)
{
    // Rounds to the nearest tick: 0.51 seconds is 30.6, which makes 31.
    return FloorToInt(seconds * 60 + 0.5f);
}
}

// A rewind puts a runner back to where it was. All of them answer the distance lost.
float ItemSystem::Rewind(std::int32_t victim, float seconds, ItemKind by, std::int32_t tick, std::int32_t attacker)
{
    return Immune(At(victim)) ? 0 : RewindCore(victim, seconds, by, tick, attacker, true, NoCap);
}

float ItemSystem::Graze(std::int32_t victim, ItemKind by, float seconds, std::int32_t tick, std::int32_t from)
{
    // Ignores immunity and grants none afterwards. A graze of 20 ticks may stretch to 30 in search
    // of a safe point, but no further.
    const std::int32_t length = RewindLength(seconds);
    return RewindCore(victim, seconds, by, tick, from, false, length + length / 2);
}

float ItemSystem::RewindCore(std::int32_t victim, float seconds, ItemKind by, std::int32_t tick, std::int32_t attacker,
                             bool grace, std::int32_t cap)
{
    const std::int32_t back = RewindTicks(victim, seconds, cap);
    if (back <= 0)
        return 0;
    RunnerState& s = At(victim);
    float fromX = s.X;
    if (s.WindTarget >= 0)
        EndWind(victim);
    else
    {
        RunnerSim& sim = *_runners[victim];
        sim.DropHang();
        // Read again in case DropHang has moved the runner.
        fromX = s.X;
        // TrailBack counts from TrailHead, so the point has to be restored before the head moves.
        sim.RestoreTrail(TrailBack(victim, back));
        // From head 10, going back 30 leads to entry 130. The count shrinks as well, so that the
        // undone ticks are no longer part of the trail.
        _state.TrailHead[victim] = (_state.TrailHead[victim] - back + TrailTicks) % TrailTicks;
        _state.TrailCount[victim] -= back;
    }
    ++s.RewindCount;
    s.RewindFromX = fromX;
    s.RewindBy = by;
    s.RewindFrom = attacker;
    s.RewindTick = tick;
    if (IsRunner(attacker) && attacker != victim)
        ++At(attacker).HitsDealt;
    if (grace)
        s.StunImmune = std::max(s.StunImmune, _tuning.HitGraceSeconds);
    return fromX - s.X;
}

// How many ticks a rewind goes back; 0 when there's none.
std::int32_t ItemSystem::RewindTicks(std::int32_t victim, float seconds, std::int32_t cap) const
{
    const RunnerState& s = At(victim);
    if (s.Finished || s.RespawnRemaining > 0 || s.Transformation == ItemKind::Ghost)
        return 0;
    // The 1 merely passes the zero check in RewindCore, which then ends the ride without using the
    // trail. A capped rewind leaves the ride alone.
    if (s.WindTarget >= 0)
        return cap == NoCap ? 1 : 0; // ends the ride
    // The newest entry stands for the present, so 40 entries reach back 39 ticks at most.
    const std::int32_t want = std::min(RewindLength(seconds), _state.TrailCount[victim] - 1);
    return want <= 0 ? 0 : SafeRewindTicks(victim, want, cap);
}

// The safe point nearest to the wanted one, the older of two that are as near.
std::int32_t ItemSystem::SafeRewindTicks(std::int32_t victim, std::int32_t want, std::int32_t cap) const
{
    const bool floats = At(victim).Transformation == ItemKind::Balloon;
    const auto safe = [&](std::int32_t ticks) { return floats || SafeToReturn(TrailBack(victim, ticks)); };
    const std::int32_t limit = std::min(_state.TrailCount[victim] - 1, cap);
    // For a wanted 30 this tries 30, 31, 29, 32, 28 and so on within the limits. Without a safe
    // point the answer is 0 and the rewind doesn't happen.
    for (std::int32_t i = 0; want + i <= limit || want - i >= 1; ++i)
    {
        if (want + i <= limit && safe(want + i))
            return want + i;
        if (i >= 1 && want - i >= 1 && safe(want - i))
            return want - i;
    }
    return 0;
}

bool ItemSystem::SafeToReturn(const TrailPoint& point) const
{
    // On a ledge, being grounded is enough. Elsewhere the track must also have ground for some way
    // ahead, or the runner would be put back right before a gap.
    if (!point.Grounded || point.LedgeIndex >= 0)
        return point.Grounded;
    for (float ahead = 0; ahead <= RewindGapRoom; ahead += 0.5f)
    {
        if (!_track.HasGround(point.X + ahead))
            return false;
    }
    return true;
}

const TrailPoint& ItemSystem::TrailBack(std::int32_t runner, std::int32_t ticks) const
{
    // Adding TrailTicks keeps the index from going negative, as long as ticks is no more than
    // TrailTicks.
    return _state.Trail[runner][(_state.TrailHead[runner] - ticks + TrailTicks) % TrailTicks];
}

void ItemSystem::RecordTrails()
{
    for (std::int32_t i = 0; i < RacerCount(); ++i)
    {
        const RunnerState& s = At(i);
        if (s.RespawnRemaining > 0)
        {
            // Keeps a rewind from reaching back past a respawn.
            ClearTrail(i);
            continue;
        }
        std::int32_t& head = _state.TrailHead[i];
        head = (head + 1) % TrailTicks;
        // Whoever is a balloon by the time it's put back here may have no ground below to float by.
        const float floatsAbove = s.Transformation == ItemKind::Balloon ? s.BalloonBaseY : _track.HeightAt(s.X);
        _state.Trail[i][head] = {s.X,        s.Y,       s.VelY,       s.LastPadX, floatsAbove, s.SlideRemaining,
                                 s.Grounded, s.Sliding, s.LedgeIndex, s.JumpsUsed};
        _state.TrailCount[i] = std::min(_state.TrailCount[i] + 1, TrailTicks);
    }
}

void ItemSystem::EndWind(std::int32_t runner)
{
    _runners[runner]->BreakWind();
    // Keeps a later rewind from leading back into the ride or before it.
    ClearTrail(runner);
}
}
