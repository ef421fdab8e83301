#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "Core/Track/TrackSpans.h"
#include "Engine/Math/Vectors.h"
#include "Engine/Ref.h"
#include "Engine/Render/Material.h"
#include "Engine/Render/Mesh.h"
#include "Engine/Render/Particles.h"
#include "Engine/Scene/Object.h"

namespace Tornik::Core
{
class TrackProfile;
}

namespace Tornik::Track
{
class TrackPropsView;

// What only the winter world has on its courses: ploughs that drive in convoy, fences, the wind one can see, icicles
// that hang from eaves and ledges, and snowballs that break off a cornice. TrackPropsView builds and poses it.
class KuzeyProps
{
public:
    explicit KuzeyProps(TrackPropsView& view) : _view(view) {}

    void Build(const Core::TrackProfile& profile);
    // Builds the winter's own icicle or avalanche; false leaves the hazard to the view.
    [[nodiscard]] bool BuildHazard(int index, const Core::HazardSpan& span, const Core::TrackProfile& profile);
    void Pose(const Core::TrackProfile& profile);
    void Clear(); // the view destroys the objects

    // Particles a second that a gust blows off the snow, so many ticks before it; 0 while it blows.
    [[nodiscard]] static float SprayRate(std::int32_t until);

    // Where a snowball is, from its hazard's place, and how it is turned.
    struct BallPose
    {
        Vec3 Position;
        Vec3 Degrees;
    };
    [[nodiscard]] static BallPose FallingBall(const Core::HazardSpan& span, float warning);

    // Which of the houses the icicles of that number hang from: never the same one twice in a row.
    [[nodiscard]] static int HouseOrder(int number, int houses);
    static void MarkLanding(Object& root, float x, float z); // on the ground, from where the hazard is
    // Icicles at rest that will fall within half a second.
    [[nodiscard]] static bool IsAboutToFall(const Core::HazardSpan& span, bool isDrip, std::int32_t tick);

private:
    // ---- KuzeyProps.cpp: the convoy road and its wind
    struct Plough
    {
        Ref<Object> Shown;
        Core::PloughSpan Span;
        std::array<Ref<Object>, 2> Snow{}; // where it comes, and where it goes
    };
    void BuildPlough(int index, const Core::PloughSpan& span, const Core::TrackProfile& profile, const MeshPtr& snow);
    struct Stand
    {
        Vec3 Position;
        Quaternion Turn;
    };
    [[nodiscard]] static Stand StandOf(const Core::PloughSpan& span, float rear, const Core::TrackProfile& profile);
    void PosePlough(const Plough& plough, const Core::TrackProfile& profile) const;
    void BuildConvoyStops(const Core::PloughSpan& span, const Core::TrackProfile& profile);
    void BuildFences(int index, const Core::LedgeSpan& plateau, const Core::TrackProfile& profile);
    void FenceRun(int run, float from, float to, float deckY);
    struct Gust
    {
        Ref<ParticleSystem> Spray;
        Core::WaveSpan Span;
    };
    void BuildGustSpray(int index, const Core::WaveSpan& span, const Core::TrackProfile& profile);
    struct Streak
    {
        Ref<Object> Shown;
        std::size_t Lane; // of the profile's convoy lanes
        float Along;      // how far ahead of the first one, 0..1 of the lane
        float Height;
        float Depth;
    };
    void BuildHeadwind(const Core::TrackProfile& profile);
    void PoseStreak(const Streak& streak, const Core::TrackProfile& profile, double time) const;

    // ---- KuzeyProps.Avalanche.cpp
    struct Snowball
    {
        Core::HazardSpan Span;
        Ref<Object> Ball;
        float Depth;                       // of its way among the runners
        std::vector<Ref<Object>> Warnings; // along a bridge
    };
    bool BuildSnowball(int index, const Core::HazardSpan& span, const Core::TrackProfile& profile);
    void PoseSnowball(const Snowball& snowball) const;
    static std::vector<Ref<Object>> AddWarnings(Object& avalanche, float range);

    // ---- KuzeyProps.IceHangs.cpp
    struct IceHang
    {
        Core::HazardSpan Span;
        Ref<Object> Blade;
        Ref<Object> Glint; // shows before they fall
        Ref<Object> Cord;  // of ice, by which they hang and rise again
        bool IsDrip;
    };
    bool BuildIceHang(int index, const Core::HazardSpan& span, const Core::TrackProfile& profile, bool isDrip);
    void AddEave(Object& root, const Core::HazardSpan& span, const Vec4& row);
    void PoseIceHang(const IceHang& hang, float time) const;

    TrackPropsView& _view;
    std::vector<Plough> _ploughs;
    std::vector<Gust> _gusts;
    std::vector<Streak> _headwind;
    std::vector<Snowball> _snowballs;
    std::vector<IceHang> _iceHangs;
};
}
