#include "Track/Course/PitWater.h"

#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackProfile.h"
#include "Track/Look/BiomeProfile.h"

namespace Tornik::Track::PitWater
{
// A basin is level with the sea before the course, where there is one.
float DepthOf(const BiomeProfile& look)
{
    if (look.SnowCleft || look.IceHole || (!look.QuayPits && !look.IstanbulCity))
        return Depth;
    return look.FrontLake && !look.FrontIce ? look.FrontLakeDrop : BasinDepth;
}

bool Holds(const Core::RunnerState& runner, const Core::TrackProfile& course, float depth)
{
    return runner.RespawnRemaining > 0 ||
           (!runner.Grounded && !course.HasGround(runner.X) && runner.Y < course.HeightAt(runner.X) - depth);
}
}
