/*
 * Compares each hazard's state with that of the last Observe and marks the changes, which hold
 * until the next call.
 */
#include "Race/HazardEdgeWatch.h"

#include <utility>

#include "Core/Race/RaceSim.h"

namespace Tornik::Race
{
void HazardEdgeWatch::Observe(const Core::RaceSim& race)
{
    const auto& hazards = race.Track().Hazards();
    // Starting from false, a hazard that is already active counts as started on the first look.
    if (_hazards.size() != hazards.size())
        _hazards.assign(hazards.size(), {});
    const std::int32_t tick = race.RaceTick();
    for (std::size_t i = 0; i < hazards.size(); ++i)
    {
        const bool active = hazards[i].Active(tick);
        const bool grounded = Grounded(hazards[i], tick);
        Watched& watched = _hazards[i];
        watched.Started = !std::exchange(watched.Active, active) && active;
        watched.Landed = !std::exchange(watched.Grounded, grounded) && grounded;
    }
}

bool HazardEdgeWatch::Grounded(const Core::HazardSpan& hazard, std::int32_t tick)
{
    // With LowY at 2, anything up to 2.05 is on the ground.
    return hazard.Active(tick) && !hazard.Horizontal() && hazard.CenterOffset(tick) <= hazard.LowY + GroundTolerance;
}
}
