#pragma once

#include <array>
#include <cstdint>

#include "Engine/Scene/Object.h"
#include "Runner/Rig/FlyerPose.h"

namespace Tornik::Runner
{
class CastRig;

// What becomes of a flyer that is hit.
enum class FlyerBreak : std::uint8_t
{
    Pop = 0,     // its rest flutters up
    Swap = 1,    // its rest falls
    FlyAway = 2, // it leaves, whole
    Shed = 3     // it falls, and loses its rotor
};

// Something that carries a runner through the air: balloon, glider, pack or bird. It hangs on the runner's hands or
// back, leans with the way it moves, flaps while it climbs and folds while it dives. Let go, it floats off.
class FlyerRig final : public Component
{
public:
    struct Build
    {
        FlyerPose Pose = FlyerPose::Hand;
        FlyerBreak Break = FlyerBreak::Pop;
        float RefHeight = 1.4f; // metres: the height of head for which it was made
    };
    explicit FlyerRig(Build build) : _build(std::move(build)) {}

    void Attach(CastRig& rig, Quaternion localBase); // hangs it on and shows it
    void SetState(float lift01, float low01);        // how hard it flaps, how far it dives
    void Release();
    bool Break();        // whether there was anything to break
    void Clear();        // hides it at once
    void Step(float dt); // as every frame does

    [[nodiscard]] bool Visible() const { return _mode != Mode::Off; }
    [[nodiscard]] FlyerPose Pose() const { return _build.Pose; }
    [[nodiscard]] FlyerBreak BreakStyle() const { return _build.Break; }
    [[nodiscard]] Vec3 Center() const;
    [[nodiscard]] float TopY() const; // of the held one; else far below everything

    void Created() override;
    void LateFrame() override;
    [[nodiscard]] int Order() const override { return 1; } // after the rig that carries it

private:
    enum class Mode : std::uint8_t
    {
        Off,
        Held,
        Released,
        Breaking
    };
    enum PartName : std::uint8_t
    {
        Body,
        Canopy,
        Spin,
        Flame,
        WingL,
        WingR,
        Tail,
        Neck,
        Banner,
        Broken,
        PartCount
    };
    struct Part
    {
        Ref<Object> Is;
        Vec3 Place; // as it was made
        Quaternion Turn;
        Vec3 Size;
    };

    void ShowBroken(bool isBroken);
    void FindAnchors();
    [[nodiscard]] Vec3 AnchorPlace() const;
    [[nodiscard]] float ParentScale() const;
    [[nodiscard]] float WorldScale() const { return _scale * ParentScale(); }
    [[nodiscard]] float DiveShrink() const;
    void Hang(float dt);
    void FlyOff(float dt, float seconds, bool isBroken);
    void MoveParts(float dt);
    void TurnPart(PartName part, Quaternion turn);

    Build _build;
    std::array<Part, PartCount> _parts;
    Mode _mode = Mode::Off;
    Ref<CastRig> _rig;
    Ref<Object> _anchorA;
    Ref<Object> _anchorB; // it hangs midway between both
    Quaternion _base;
    Vec3 _place; // of the anchor
    Vec3 _speed; // of the anchor
    Vec3 _flySpeed;
    float _lean = 0; // degrees
    float _leanSpeed = 0;
    float _time = 0;  // in this mode
    float _clock = 0; // of its parts
    float _scale = 1;
    float _lift = 0;
    float _liftTarget = 0;
    float _low = 0;
    float _lowTarget = 0;
    float _spin = 0; // degrees
};
}
