#pragma once

#include <cstdint>
#include <vector>

namespace Tornik::Core
{
struct HazardSpan;
class RaceSim;
}

namespace Tornik::Race
{
// Tells the moments at which a hazard of the course begins to hurt, and at which it hits the ground.
class HazardEdgeWatch
{
public:
    static constexpr float GroundTolerance = 0.05f;

    void Observe(const Core::RaceSim& race);
    [[nodiscard]] bool Started(int hazard) const { return _hazards[static_cast<std::size_t>(hazard)].Started; }
    [[nodiscard]] bool Landed(int hazard) const { return _hazards[static_cast<std::size_t>(hazard)].Landed; }
    [[nodiscard]] static bool Grounded(const Core::HazardSpan& hazard, std::int32_t tick);

private:
    struct Watched
    {
        bool Active = false;
        bool Grounded = false;
        bool Started = false;
        bool Landed = false;
    };
    std::vector<Watched> _hazards;
};
}
