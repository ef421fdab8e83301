#pragma once

#include <limits>
#include <vector>

#include "Engine/Scene/Object.h"
#include "Track/BiomeProfile.h"

namespace Tornik::Core
{
class TrackProfile;
}

namespace Tornik::Track
{
// The scenery around a course, or behind a menu: land, far silhouettes, and what stands between them.
class BiomeView final : public Component
{
public:
    void ApplyBiome(BiomeProfilePtr look); // for the next build
    void Build(const Core::TrackProfile& profile);
    // Without a course: a strip of that many metres.
    void BuildBackdrop(float length, bool farOnly);
    void SetBuiltVisible(bool visible);

    Rect ClearZone; // in the plane of the scenery; a backdrop keeps it empty
    // Where the way out of the training camp is; not a number outside of it.
    [[nodiscard]] float CampExitX() const { return std::numeric_limits<float>::quiet_NaN(); }

private:
    class Land;

    void Clear();
    void BuildLand(const Land& land, bool farOnly);
    void BuildGround(const Land& land);
    void BuildRidge(const Land& land, int row);
    void BuildPeaks(const Land& land);
    void Scatter(const Land& land);

    BiomeProfilePtr _look;
    Ref<Object> _built;
};
}
