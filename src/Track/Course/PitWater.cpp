/*
 * Tells how deep below the course a pit's water lies, and whether a runner who fell has reached
 * it.
 */
#include "Track/Course/PitWater.h"

#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackProfile.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Scenery/Water/WaterLook.h"

namespace Tornik::Track::PitWater
{
// A basin is level with the sea before the course, where there is one.
float DepthOf(const BiomeProfile& look)
{
    // Snow and ice are tested first, so they keep the plain depth even with QuayPits or in the
    // city.
    if (look.Course->SnowCleft || look.Course->IceHole || (!look.Course->QuayPits && !look.IstanbulCity))
        return Depth;
    return look.Waters->FrontLake && !look.Waters->FrontIce ? look.Waters->FrontLakeDrop : BasinDepth;
}

bool Holds(const Core::RunnerState& runner, const Core::TrackProfile& course, float depth)
{
    // A runner who waits to respawn counts at whatever height. Otherwise, with the course at 10
    // and a depth of 2.6, one in the air over a gap counts below 7.4.
    return runner.RespawnRemaining > 0 ||
           (!runner.Grounded && !course.HasGround(runner.X) && runner.Y < course.HeightAt(runner.X) - depth);
}
}
