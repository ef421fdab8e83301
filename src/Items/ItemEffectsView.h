#pragma once

#include <limits>
#include <optional>
#include <vector>

#include "Engine/Math/Transforms.h"
#include "Engine/Scene/Template.h"
#include "Items/AshClouds.h"
#include "Items/DoorPortals.h"
#include "Items/MirrorCopies.h"
#include "Items/StepLerp.h"
#include "Items/WindTunnels.h"

namespace Tornik::Core
{
struct OilState;
}

namespace Tornik::Items
{
class ItemV3View;

// What runners place and throw: spinning tops, missiles, oil, traps, snowmen, beach balls. Sits at the course's origin.
// All objects are made when it is bound; they show the entries of the race's pools, each always the same one.
class ItemEffectsView final : public Component
{
public:
    // What things look like, around the point where they stand. Whatever is missing isn't shown.
    struct Art
    {
        TemplatePtr Saw; // upright
        TemplatePtr Trap;
        TemplatePtr Oil;     // 1 m along x; without it a flat disc takes its place
        TemplatePtr Missile; // flies along x
        TemplatePtr Snowman;
        TemplatePtr BeachBall; // of radius 0.45, around its middle

        [[nodiscard]] static const Art& OfTheGame();
    };
    explicit ItemEffectsView(Art art = Art::OfTheGame());

    // The race's own; both outlive the view's use.
    void Bind(const Core::ItemSystem& items, const Core::TrackQuery& track);
    // What doors, winds and mirrors need: the views by runner, and the player of effects, which may be null. After
    // Bind.
    void BindBlue(Runner::VfxPlayer* vfx, const Core::IConfirmedView* confirmed,
                  const std::vector<Runner::RunnerView*>& views);
    void OnSimStepped(); // after the race's steps of a fixed update

    // Of a spinning top on a slope; degrees.
    [[nodiscard]] static Quaternion TopacPose(float slope, float spin, float wobble, float lean);

    void Frame() override;

private:
    using Pool = std::vector<Object*>; // children of this object, which never destroys them
    struct Slick
    {
        Object* Shown = nullptr;
        MeshPtr Shape;                                    // its own, so that it lies on hills too
        std::vector<bool> IsBorne;                        // by vertex of the shape
        bool MayRide = false;                             // partly over a gap, where a platform may come
        float LaidAt = std::numeric_limits<float>::max(); // metres along the course
    };

    Object& Spawn(const TemplatePtr& from, const char* name, std::size_t index);
    Object& SpawnOilFallback(std::size_t index);
    void EnsurePools();
    [[nodiscard]] float SlopeDegrees(float x) const;
    [[nodiscard]] float DepthAt(float x) const; // of what lies or rolls on the ground

    void PoseSaws(float alpha, double time);
    void PoseMissiles(float alpha, double time);
    void PoseOils();
    void Lay(Slick& slick, const Core::OilState& oil) const;
    // Where a thing lies that was left on the course, as long as something bears it. It comes up as it appears.
    template <typename Entry>
    std::optional<Vec3> Rest(Object& object, const Entry& entry, double& shownAt, double time) const;
    void PoseTraps(double time);
    void PoseSnowmen(double time);
    void PoseBeachBalls(float alpha);

    Art _art;
    const Core::ItemSystem* _items = nullptr;
    const Core::TrackQuery* _track = nullptr;
    std::optional<AshClouds> _ash;
    ItemScene _scene; // of doors, winds and mirrors
    std::optional<DoorPortals> _doors;
    std::optional<WindTunnels> _winds;
    std::optional<MirrorCopies> _mirrors;

    Pool _saws;
    Pool _traps;
    Pool _missiles;
    std::vector<Slick> _oils;
    MeshPtr _flatOil; // 1 m long
    Pool _snowmen;
    Pool _balls;
    std::vector<double> _trapsShownAt; // game time
    std::vector<double> _snowmenShownAt;
    ItemV3View* _sky = nullptr; // on the same object
    StepLerp _sawLerp{0};
    StepLerp _missileLerp{0};
    StepLerp _ballLerp{0};
};
}
