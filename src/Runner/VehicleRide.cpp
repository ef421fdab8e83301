/*
 * Decides when a runner gets on its vehicle and how long it stays there. ShouldMount wants a
 * second of boost ahead; from then on KeepRiding holds through the boost and less than 3 s of
 * gliding after it.
 */
#include "Runner/VehicleRide.h"

#include <algorithm>

#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Runner::VehicleRide
{
float SpeedMomentRemaining(const Core::RunnerState& state, const Core::TrackQuery* track)
{
    float moment = state.BoostRemaining;
    if (!track || !track->IsBoostAt(state.X))
        return moment;
    for (const Core::BoostSpan& boost : track->Boosts())
    {
        // The way to the strip's end at the present speed: 6 m at 12 m/s are 0.5 s. The floor of 1
        // keeps a standing runner from dividing by zero.
        if (boost.Start <= state.X && state.X < boost.End)
            moment = std::max(moment, (boost.End - state.X) / std::max(state.Speed, 1.0f));
    }
    return moment;
}

bool CanRide(const Core::RunnerState& state)
{
    return !state.Finished && state.Transformation == Core::ItemKind::None && state.StunRemaining <= 0 &&
           state.RespawnRemaining <= 0 && state.SledRemaining <= 0; // which is one already
}

bool ShouldMount(const Core::RunnerState& state, const Core::TrackQuery* track)
{
    return CanRide(state) && SpeedMomentRemaining(state, track) >= MinRideSeconds;
}

bool Gliding(const Core::RunnerState& state, float baseSpeed)
{
    return state.Speed > GlideSpeedFactor * baseSpeed;
}

bool KeepRiding(float momentRemaining, const Core::RunnerState& state, float baseSpeed, float& glideFor, float dt)
{
    if (momentRemaining > 0)
    {
        // Any new boost gives the glide its full time again.
        glideFor = 0;
        return true;
    }
    if (!Gliding(state, baseSpeed))
        return false;
    glideFor += dt;
    return glideFor < MaxGlideSeconds;
}
}
