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
// The scenery around a course, or behind a menu: land that follows the course up and down, hills and peaks behind it,
// and what stands on the land.
class BiomeView final : public Component
{
public:
    void ApplyBiome(BiomeProfilePtr look) { _look = std::move(look); } // for the next build
    void Build(const Core::TrackProfile& profile);
    // Without a course: a strip of that many metres.
    void BuildBackdrop(float length, bool farOnly);
    void SetBuiltVisible(bool visible);

    Rect ClearZone; // in the plane of the scenery; a backdrop keeps it empty
    // Where the way out of the training camp is; not a number outside of it.
    [[nodiscard]] float CampExitX() const { return std::numeric_limits<float>::quiet_NaN(); }

private:
    // The height of the land beside the course, every few metres from x = -Lead.
    static constexpr float Lead = 60;
    static constexpr float Step = 5;
    [[nodiscard]] float LandAt(float x) const;
    [[nodiscard]] float GroundAt(float x, float z) const; // hills included

    void BuildAll(bool farOnly);
    void BuildLand();
    void BuildRidge(float z, float height, float seed, Color low, Color high);
    void BuildSea();
    void BuildPeaks();
    void BuildClouds();
    // One in every so many metres, somewhere between the two depths.
    struct Rows
    {
        float Spacing;
        float FromZ;
        float ToZ;
        float Seed;
        float Room; // metres around each that others keep free
    };
    void Scatter(const std::vector<TemplatePtr>& things, const Rows& rows);

    BiomeProfilePtr _look;
    std::vector<float> _land;
    bool _hasSea = false;
    std::vector<Vec3> _taken; // x, z and radius of what stands already
    Ref<Object> _built;
};
}
