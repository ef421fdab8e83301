/*
 * Turns the state of a simulated runner into the pose of a body without bones: squash, stretch,
 * lean, face, limbs and eyes. Frame calls the steps in an order that matters: NoticeLanding sets
 * the squash and the slam tuck, ShapeFor makes a width and a height of them, PlaceBody applies
 * these to the body, and the eyes copy the result last. The stride phase that ShapeFor advances
 * also drives the feet and the crest. A character with a rig takes another path, BendRig, where
 * only Tip, Spin, Lift and Crush count.
 */
#include "Runner/SlimeAnimator.h"

#include <algorithm>
#include <utility>

#include "Core/Race/RunnerSim.h"
#include "Engine/Clock.h"
#include "Engine/Math/Random.h"
#include "Runner/AboutDepth.h"
#include "Runner/RunnerView.h"

namespace Tornik::Runner
{
namespace
{
constexpr float BottomOffset = RunnerBody::HalfHeight;
constexpr float LandSquash = 0.3f;
constexpr float AirStretch = 0.18f;
constexpr float RunBob = 0.045f;
constexpr float StepLift = 0.08f; // metres
constexpr float StepSwing = 0.05f;
constexpr float PawLift = 0.1f;
constexpr float LeanDegrees = 7; // into the run
constexpr float SlamTuckSeconds = 0.07f;
constexpr float SlamTuck = 0.2f; // draws itself together before it shoots down
constexpr float SlamStretch = 0.22f;
constexpr float SlamLeanDegrees = 26;
constexpr float SlamImpactBoost = 1.35f;
constexpr float SlideSquashY = 0.6f;
constexpr float SlideWidenXZ = 1.25f;
constexpr float TipLiftMeters = 0.12f;
constexpr float CrushDepth = 0.62f;
constexpr float CrushWiden = 0.42f;
constexpr float BlinkSeconds = 0.11f;
constexpr float BlinkInterval = 3.4f; // seconds, on average

float Approach(float value, float target, float share)
{
    // The share is cut off at 1, so a long frame ends on the target rather than beyond it: 6 * dt
    // with dt at 0.25 would be 1.5.
    return value + (target - value) * Clamp01(share);
}
}

SlimeAnimator::Limb SlimeAnimator::Rested(Object* part)
{
    // Where the part is at the time of the call becomes the rest that AnimateLimbs adds its swing
    // to, so parts must be handed over in their resting pose.
    return {part, part ? part->LocalPosition() : Vec3{}};
}

void SlimeAnimator::SetLimbs(Object* footFront, Object* footBack, Object* pawFront)
{
    _footFront = Rested(footFront);
    _footBack = Rested(footBack);
    _pawFront = Rested(pawFront);
}

void SlimeAnimator::SetFace(Object* browBack, Object* browFront, Object* mouth, Object* crest)
{
    _browBack = browBack;
    _browFront = browFront;
    _mouth = mouth;
    _crest = crest;
}

// Pupils has to be filled by now: AnimateEyes goes by the number of rests taken here, so pupils
// added later wouldn't move, and the list mustn't get shorter afterwards.
void SlimeAnimator::Started()
{
    _blinkTimer = BlinkInterval * (0.4f + 0.6f * Random::Value());
    for (const Ref<Object>& pupil : Pupils)
        _pupilRests.push_back(pupil ? pupil->LocalPosition() : Vec3{});
}

void SlimeAnimator::Frame()
{
    const RunnerView* view = View.Get();
    if (!view || !view->Sim() || !Body || Clock::Frame().Real < HoldUntil)
        return;
    if (view->HasRig())
    {
        BendRig();
        return;
    }
    if (Frozen)
    {
        ShowFrozen();
        return;
    }
    const Core::RunnerState& state = view->Sim()->State();
    const float dt = Clock::Frame().GameDelta;
    _speed = view->ShownSpeed();
    NoticeLanding(state);
    PlaceBody(state, ShapeFor(state, dt), dt);
    AnimateFace(state, dt);
    AnimateLimbs(state, dt);
    AnimateEyes(state, dt);
}

void SlimeAnimator::ShowFrozen()
{
    Body->SetLocalScale(Vec3{1.04f, 0.94f, 1.04f} * BaseScale);
    Body->SetLocalRotation(AboutDepth(4));
    if (Object* eyes = Eyes.Get())
        eyes->SetLocalScale(Body->LocalScale());
}

void SlimeAnimator::BendRig()
{
    Object* root = RigRoot.Get();
    if (!root)
        return;
    // Dividing by the owner's world scale keeps the lift in metres: at a scale of 2, a Tip of 60
    // or more gives 0.06 here and 0.12 in the world.
    const float tipLift = TipLiftMeters * Clamp01(Tip / 60) / std::max(Owner().WorldScale().Y, 0.01f);
    const float width = 1 + CrushWiden * Crush;
    root->SetLocal({0, Lift + tipLift - BottomOffset, 0}, Quaternion::AngleAxis(Spin, Vec3::Up()) * AboutDepth(Tip),
                   {width, 1 - CrushDepth * Crush, width});
}

void SlimeAnimator::NoticeLanding(const Core::RunnerState& state)
{
    if (!state.Grounded)
    {
        if (state.Slamming && !_wasSlamming)
            _slamTuck = SlamTuckSeconds;
        _wasSlamming = state.Slamming;
        _wasGrounded = false;
        _lastVelY = state.VelY;
        return;
    }
    if (!std::exchange(_wasGrounded, true))
    {
        // A fall at 12 or faster is the full impact. A plain landing at -6 gives 0.3 * (0.35 +
        // 0.325), about 0.2; a slam at -12 gives 0.3 * 1.35, about 0.41.
        const float impact = Clamp01(_lastVelY / -12);
        const float boost = _wasSlamming ? SlamImpactBoost : 1;
        _squash = std::max(_squash, LandSquash * (0.35f + 0.65f * impact) * boost);
    }
    _wasSlamming = false;
}

SlimeAnimator::Shape SlimeAnimator::ShapeFor(const Core::RunnerState& state, float dt)
{
    _squash = MoveTowards(_squash, 0, 2.4f * dt);
    float stretch = 0;
    float width = 1;
    if (state.Grounded)
    {
        // Goes with the distance run, not with time alone: 1.7 radians a metre make a full stride
        // about every 3.7 metres.
        _phase += dt * std::max(_speed, 0.0f) * 1.7f;
        stretch = RunBob * std::sin(_phase) * Clamp01(_speed / 6);
        width = 1 - 0.6f * stretch;
    }
    else
    {
        // Runs from 1 to 0 over the tuck. A slam thus first shortens the body by up to 0.2, then
        // draws it out by up to 0.18 + 0.22 = 0.4.
        const float tuck = _slamTuck / SlamTuckSeconds;
        const float pull =
            AirStretch * std::min(std::abs(state.VelY) / 14, 1.0f) + (state.Slamming ? SlamStretch * (1 - tuck) : 0);
        width = 1 + 0.12f * tuck - 0.5f * pull;
        stretch = pull - SlamTuck * tuck;
    }
    const float squash = SmoothStep(_squash);
    Shape shape{(1 + 0.7f * squash) * width, (1 - squash) * (1 + stretch)};
    // A slide has its own height, so the squash of a landing only widens the body here.
    if (state.Sliding)
        shape = {(1 + 0.7f * squash) * width * SlideWidenXZ, SlideSquashY * (1 + stretch)};
    shape.Height *= 1 - CrushDepth * Crush;
    shape.Width *= 1 + CrushWiden * Crush;
    return shape;
}

// The feet stay where they are: the body gives way above them, and tips over them.
void SlimeAnimator::PlaceBody(const Core::RunnerState& state, Shape shape, float dt)
{
    // The scale works about the middle, so the body sinks by what it would lose at its feet: at a
    // height of 0.6 and a BaseScale of 1 it goes down by 0.4 * BottomOffset.
    Vec3 place{0, (shape.Height * BaseScale - 1) * BottomOffset + Lift, 0};
    if (Tip != 0)
    {
        const float reach = BaseScale * shape.Height * BottomOffset;
        // Turning about the middle alone would swing the feet away. These two terms move the
        // middle on a circle around them instead: at a Tip of 90 it is reach to the side and level
        // with the feet.
        place.Y += reach * (std::cos(Tip * Radians) - 1);
        place.X = -reach * std::sin(Tip * Radians);
        if (Tip > 0)
            place.Y += TipLiftMeters * Clamp01(Tip / 60) / std::max(Owner().WorldScale().Y, 0.01f);
    }

    const bool isSlammingDown = !state.Grounded && state.Slamming;
    const float lean = isSlammingDown   ? -SlamLeanDegrees
                       : state.Grounded ? -LeanDegrees * Clamp01(_speed / 12)
                                        : -0.4f * std::clamp(state.VelY, -8.0f, 8.0f);
    // Counted down after ShapeFor has read it, so the first frame of a slam shows the whole tuck.
    _slamTuck = std::max(_slamTuck - dt, 0.0f);
    _lean = Approach(_lean, lean, 6 * dt);
    const float wobble = state.StunRemaining > 0 ? 9 * static_cast<float>(std::sin(22 * Clock::Frame().Game)) *
                                                       (1 - std::min(std::abs(Tip) / 30, 1.0f))
                                                 : 0;
    Body->SetLocal(place, Quaternion::AngleAxis(Spin, Vec3::Up()) * AboutDepth(_lean + Tip + wobble),
                   Vec3{shape.Width, shape.Height, shape.Width} * BaseScale);
}

void SlimeAnimator::AnimateFace(const Core::RunnerState& state, float dt)
{
    struct Mood
    {
        float MouthWidth;
        float BrowTilt; // degrees; above 0 they frown
        float MouthHeight;
    };
    const Mood mood = state.StunRemaining > 0    ? Mood{1, 22, -0.9f} // the smile turned over
                      : state.Finished           ? Mood{1.15f, -12, 1.5f}
                      : state.BoostRemaining > 0 ? Mood{1.1f, 14, 1.25f}
                      : state.Grounded           ? Mood{1, 0, 1}
                                                 : Mood{0.8f, -14, 1.35f};
    // Who speaks opens and shuts its mouth.
    const float talk = View->Talks() ? 0.6f * static_cast<float>(std::sin(17 * Clock::Frame().Game)) : 0;
    _browTilt = Approach(_browTilt, mood.BrowTilt, 9 * dt);
    // The mouth follows faster while it talks, as the slower share would flatten the quick swing
    // of talk.
    _mouthHeight = Approach(_mouthHeight, mood.MouthHeight + talk, (talk == 0 ? 9 : 25) * dt);
    _mouthWidth = Approach(_mouthWidth, mood.MouthWidth, 9 * dt);
    if (Object* brow = _browBack.Get())
        brow->SetLocalRotation(AboutDepth(-_browTilt));
    if (Object* brow = _browFront.Get())
        brow->SetLocalRotation(AboutDepth(_browTilt));
    if (Object* mouth = _mouth.Get())
        mouth->SetLocalScale({_mouthWidth, _mouthHeight, 1});
}

void SlimeAnimator::AnimateLimbs(const Core::RunnerState& state, float dt)
{
    const float stride = state.Grounded ? Clamp01(_speed / 6) : 0;
    // The feet take turns: each is off the ground for its half of the stride.
    const auto step = [&](const Limb& foot, float side)
    {
        // The side puts them half a turn apart: at a phase of 90 degrees the front foot is 0.08 up
        // and the back one isn't lifted.
        const Vec3 swing{StepSwing * side * std::cos(_phase), StepLift * std::max(side * std::sin(_phase), 0.0f), 0};
        if (Object* part = foot.Part.Get())
            part->SetLocalPosition(foot.Rest + swing * stride);
    };
    step(_footFront, 1);
    step(_footBack, -1);

    if (Object* paw = _pawFront.Part.Get())
    {
        const float air = state.Grounded ? 0.0f : 1.0f;
        const Vec3 raised = _pawFront.Rest + Vec3{0.03f, PawLift, 0} * air;
        paw->SetLocalPosition(Lerp(paw->LocalPosition(), raised, 10 * dt));
        paw->SetLocalRotation(Slerp(paw->LocalRotation(), AboutDepth(28 * air), Clamp01(10 * dt)));
    }
    if (Object* crest = _crest.Get())
    {
        // Falling at 6 or faster gives 0.09: the crest is 1.09 high and turned by -5.4 degrees.
        const float flap =
            state.Grounded ? stride * 0.06f * std::sin(_phase + 0.6f) : -0.015f * std::clamp(state.VelY, -6.0f, 6.0f);
        crest->SetLocalScale({1, 1 + flap, 1});
        crest->SetLocalRotation(AboutDepth(-60 * flap));
    }
}

void SlimeAnimator::AnimateEyes(const Core::RunnerState& state, float dt)
{
    if (Object* eyes = Eyes.Get())
    {
        eyes->SetLocal(Body->LocalPosition(), Body->LocalRotation(), Body->LocalScale());
        _blinkTimer -= dt;
        const float open = _blinkTimer < BlinkSeconds ? 0.12f : 1;
        if (_blinkTimer < 0)
        {
            const double turns = 0.37 * Clock::Frame().Game;
            // The fraction of a running clock serves as a random number: the next blink comes in
            // 2.38 to 4.42 s.
            _blinkTimer = BlinkInterval * (0.7f + 0.6f * static_cast<float>(turns - std::floor(turns)));
        }
        for (int i = 0; i < eyes->ChildCount(); ++i)
        {
            const Vec3 scale = eyes->Child(i).LocalScale();
            // The height is taken from the width: scaling the old height by 0.12 would shrink it
            // further with each frame of a blink.
            eyes->Child(i).SetLocalScale({scale.X, open * scale.X, scale.Z});
        }
    }
    const float gaze = std::clamp(state.VelY / 12, -1.0f, 1.0f);
    for (std::size_t i = 0; i < _pupilRests.size(); ++i)
        if (Object* pupil = Pupils[i].Get())
            pupil->SetLocalPosition(_pupilRests[i] + Vec3{0.006f, 0.02f * gaze, 0});
}
}
