/*
 * Ground comes before ferries; a ferry counts only while it is over x at this tick and close to
 * the main level.
 */
#include "Items/FloorAt.h"

#include <cmath>

#include "Core/Items/ItemSystem.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Items
{
std::optional<float> FloorAt(const Core::TrackQuery& track, float x, std::int32_t tick)
{
    const float ground = track.HeightAt(x);
    if (track.HasGround(x))
        return ground;
    // The first ferry that fits wins, by index.
    for (int ferry = 0; ferry < static_cast<int>(track.Profile().Ferries().size()); ++ferry)
        if (const float top = track.FerryTopY(ferry, tick);
            track.FerryOnDeck(ferry, x, tick) && std::abs(top - ground) <= Core::ItemSystem::MainLevelTolerance)
            return top;
    return {};
}
}
