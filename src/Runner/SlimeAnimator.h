#pragma once

#include <array>
#include <vector>

#include "Engine/Scene/Object.h"

namespace Tornik::Core
{
struct RunnerState;
}

namespace Tornik::Runner
{
class RunnerView;

// Gives a slime its life: it squashes when it lands, stretches in the air, bobs, leans, blinks, steps and shows its
// mood. It follows the state of the runner alone and changes nothing but the body's own parts.
class SlimeAnimator final : public Component
{
public:
    SlimeAnimator() = default;

    // What it moves. Whatever is missing stays still.
    Ref<RunnerView> View;
    Ref<Object> Body; // its origin is half its height above the ground
    Ref<Object> Eyes; // one child for each eye
    std::vector<Ref<Object>> Pupils;
    Ref<Object> RigRoot; // at the feet of a character with bones, which moves by itself: only reactions bend it

    // What reactions to hits do to the body.
    float BaseScale = 1;
    bool Frozen = false;  // stands like ice
    double HoldUntil = 0; // real time; stands still as it is
    float Crush = 0;      // 0..1 flat
    float Spin = 0;       // degrees about the vertical
    float Lift = 0;       // metres
    float Tip = 0;        // degrees sideways

    // Called whenever the runner's element gives it other parts.
    void SetLimbs(Object* footFront, Object* footBack, Object* pawFront);
    void SetFace(Object* browBack, Object* browFront, Object* mouth, Object* crest);

    void Started() override;
    void Frame() override;

private:
    struct Limb
    {
        Ref<Object> Part;
        Vec3 Rest;
    };
    // What the state and the time since the last frame make of the body.
    struct Shape
    {
        float Width = 1;
        float Height = 1;
    };

    [[nodiscard]] static Limb Rested(Object* part);
    void ShowFrozen();
    void BendRig();
    void NoticeLanding(const Core::RunnerState& state);
    [[nodiscard]] Shape ShapeFor(const Core::RunnerState& state, float dt);
    void PlaceBody(const Core::RunnerState& state, Shape shape, float dt);
    void AnimateFace(const Core::RunnerState& state, float dt);
    void AnimateLimbs(const Core::RunnerState& state, float dt);
    void AnimateEyes(const Core::RunnerState& state, float dt);

    Limb _footFront;
    Limb _footBack;
    Limb _pawFront;
    Ref<Object> _browBack;
    Ref<Object> _browFront;
    Ref<Object> _mouth;
    Ref<Object> _crest;
    std::vector<Vec3> _pupilRests;

    float _squash = 0; // of the last landing
    bool _wasGrounded = true;
    bool _wasSlamming = false;
    float _lastVelY = 0; // in the air
    float _speed = 0;    // at which it's seen to run, metres a second
    float _phase = 0;    // of the stride, radians
    float _blinkTimer = 2;
    float _browTilt = 0; // degrees
    float _mouthHeight = 1;
    float _mouthWidth = 1;
    float _lean = 0;     // degrees
    float _slamTuck = 0; // seconds left
};
}
