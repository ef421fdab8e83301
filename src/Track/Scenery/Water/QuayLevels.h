#pragma once

#include <limits>
#include <vector>

#include "Track/Shapes/Extent.h"

namespace Tornik::Core
{
class TrackProfile;
}

namespace Tornik::Track
{
// A city's water follows its quays, not the land in all: it lies as low before each as before the next one, and steps
// near a flight of stairs that leads from one to the other. Both the sea before the course and its basins ask here.
class QuayLevels
{
public:
    struct Reach
    {
        Extent Along;
        float Ground; // the lowest of its quay
    };

    // The lower water runs on so far before the higher quay: whoever is on the stairs doesn't see where that one's
    // begins.
    static constexpr float RunsOn = 14; // metres

    // Water lies this far below a quay.
    QuayLevels(const Core::TrackProfile& track, float drop);

    [[nodiscard]] const std::vector<Reach>& Reaches() const { return _reaches; }
    [[nodiscard]] std::size_t At(float x) const; // its number
    [[nodiscard]] float GroundAt(float x) const { return _reaches[At(x)].Ground; }

private:
    std::vector<Reach> _reaches;
};
}
