#pragma once

#include <cstdint>
#include <optional>
#include <span>

#include "Core/Items/ItemKind.h"
#include "Core/Race/RaceEvents.h"
#include "Core/Track/HazardSpan.h"
#include "Runner/ElementReaction.h"
#include "Runner/RunnerGag.h"
#include "Runner/RunnerParticles.h"
#include "Runner/RunnerView.h"
#include "Runner/SlimeAnimator.h"
#include "Runner/Vfx/ExpandingRing.h"
#include "Runner/Vfx/RaceEffects.h"
#include "Track/Course/PitWater.h"

namespace Tornik::Core
{
class IConfirmedView;
struct RunnerState;
}

namespace Tornik::Runner
{
class BalloonBunch;
class IceBlock;
class SliceHalves;
class TopacKick;
class VfxPlayer;
class XRaySkeleton;

// Turns what changes about a runner into what is seen: hits with all that they do to its body, dust, sparks, rings,
// confetti. A hit shows once: the player's own doing at once, that of others when it's certain.
class SlimeEffects final : public Component
{
public:
    explicit SlimeEffects(RunnerView& view) : _view(view) {}

    // Set up by the race's driver, in this order.
    void SetTheme(Color primary, Color secondary);
    void SetEventSource(const Core::IConfirmedView* confirmed, std::int32_t index); // the runner's own
    void SetVfx(VfxPlayer* vfx);
    float PitWater = Track::PitWater::Depth; // of this world, below the course
    void SetDustColor(Color a, Color b);     // of the world; a clear first one changes nothing

    void Zap(float seconds); // of an ability
    void Celebrate(int count, bool isGold);
    void Puff(int count);
    [[nodiscard]] float CarryTopY() const; // of what carries it through the air; far below everything without

    // How a hit looks.
    struct HitLook
    {
        EffectDefinition RaceEffects::*Effect = &RaceEffects::ToonHit;
        ElementReaction::Kind Reaction = ElementReaction::Kind::None;
        bool Burns = false;
        bool Slices = false;
    };
    // `attacker` is the element of whoever did it; none for one that isn't known.
    [[nodiscard]] static HitLook LookOf(const Core::RunnerState& hit, std::optional<Core::Element> attacker);

    void Created() override;
    void Enabled() override;
    void Frame() override;
    void Disabled() override;

private:
    struct ReactionBody final : IReactionBody
    {
        explicit ReactionBody(SlimeEffects& effects) : Effects(effects) {}
        void SetCrush(float amount) override { Effects.Pose(&SlimeAnimator::Crush, amount); }
        void SetSpin(float degrees) override { Effects.Pose(&SlimeAnimator::Spin, degrees); }
        void SetLift(float meters) override { Effects.Pose(&SlimeAnimator::Lift, meters); }
        void SetIce(bool on) override { Effects.ShowIce(on); }
        void SetTip(float degrees) override { Effects.Pose(&SlimeAnimator::Tip, degrees); }
        void SetTripPose(int side) override { Effects.SetTripPose(side); }
        void PlayCue(ReactionCue cue) override { Effects.PlayCue(cue); }
        SlimeEffects& Effects;
    };
    struct GagBody final : IGagBody
    {
        explicit GagBody(SlimeEffects& effects) : Effects(effects) {}
        void SetGagHidden(bool hidden) override { Effects._view.SetGagHidden(hidden); }
        void SetSoot(float body, float face) override { Effects._view.SetSoot(body, face); }
        void SetSkeleton(bool on) override { Effects.ShowSkeleton(on); }
        void SetSlice(bool on, float seconds) override { Effects.ShowSlice(on, seconds); }
        void RespawnFlash() override { Effects._view.RespawnFlash(); }
        void PlayCue(GagCue cue) override { Effects.PlayCue(cue); }
        SlimeEffects& Effects;
    };

    [[nodiscard]] bool IsToon() const;

    // Hits.
    [[nodiscard]] std::span<const Core::RaceEvent> News(const Core::RunnerState& live);
    void Notice(const Core::RaceEvent& event);
    void NoticeHit(const Core::RunnerState& hit, float lag);   // seconds that it was over when it became certain
    bool ShowHit(const Core::RunnerState& hit, float seconds); // for which it still lasts
    [[nodiscard]] Vec3 DirectionOf(const Core::RunnerState& hit) const;
    void ShowClassicHit(const Core::RunnerState& hit, float seconds);
    void CatchFire(const Core::RunnerState& hit);
    void FlickerXRay(float seconds, int sparks);
    void StepXRay(float dt);
    void PlayCue(ReactionCue cue);
    void PlayCue(GagCue cue);
    void Play(const EffectDefinition& effect, Vec3 direction = Vec3::Up(), float scale = 1, Vec3 offset = {});
    void ShowIce(bool on);
    void EndHits(); // whatever they still do to the body
    // Of characters with bones.
    void SetTripPose(int side);
    void ShowSkeleton(bool on);
    void ShowSlice(bool on, float seconds);
    void Pose(float SlimeAnimator::*part, float value)
    {
        if (_animator)
            _animator->*part = value;
    }

    // Everything else that changes.
    void Forget(const Core::RunnerState& state); // the race was set back to it
    void StepCounts(const Core::RunnerState& state);
    void StepBurning(const Core::RunnerState& state, float dt);
    void StepLanding(const Core::RunnerState& state);
    void StepSpeed(const Core::RunnerState& state);
    void StepItems(const Core::RunnerState& state);
    void StepLate(const Core::RunnerState& state, float dt);
    void StepForm(Core::ItemKind to);
    void PopInto(Core::ItemKind form);
    void SplashIn(const Core::RunnerState& state);
    void CastSkill(bool isSuper);
    void AttachBalloons();
    void PopBalloons();
    void ClearBalloons();
    void StepTrophies(const Core::RunnerState& state, bool hasLanded, bool wasSlam);
    void FollowFeet();
    void SwapPop();
    void Ring(Color color);

    RunnerView& _view;
    SlimeAnimator* _animator = nullptr; // on the same object
    RunnerParticles _particles;
    VfxPlayer* _vfx = nullptr;
    const Core::IConfirmedView* _confirmed = nullptr;
    std::int32_t _index = 0;
    Core::RaceEvents _own; // without a race around the runner
    std::uint32_t _heard = 0;

    ReactionBody _reactionBody{*this};
    GagBody _gagBody{*this};
    ElementReaction _reaction{_reactionBody};
    RunnerGag _gag{_gagBody};
    IceBlock* _ice = nullptr;   // below this object
    TopacKick* _kick = nullptr; // beside it
    BalloonBunch* _balloons = nullptr;
    XRaySkeleton* _skeleton = nullptr;
    SliceHalves* _halves = nullptr;
    float _sliceSide = 1;
    Subscription _mounted;
    Ref<CastRig> _feetOf; // the rig whose footfalls are heard
    Color _ownColor = Color::White();

    // What was last seen of the runner.
    struct Seen
    {
        std::int32_t BalloonPops = 0;
        std::int32_t Absorbs = 0;
        std::int32_t Walls = 0;
        std::int32_t Dodges = 0;
        std::int32_t Picked = 0;
        std::int32_t Used = 0;
        std::int32_t Crashes = 0;
        std::int32_t SwapTick = -1;
        std::int32_t Jumps = 0; // of this flight
        std::int32_t Landings = 0;
        Core::ItemKind Form = Core::ItemKind::None;
        float VelY = 0;
        float FallSpeed = 0;
        bool Grounded = true;
        bool Frozen = false;
        bool Slamming = false; // in the air
        bool Respawning = false;
        bool InPit = false;
        bool Boosting = false;
        bool Finished = false;

        [[nodiscard]] static Seen Of(const Core::RunnerState& state);
    };
    Seen _seen;
    bool _isPrimed = false; // the counts were looked at once
    bool _isBurning = false;
    float _burnLeft = 0; // seconds, of a fire hit
    float _nextBurn = 0;
    float _foamClock = 0; // seconds
    float _xrayLeft = 0;

    ExpandingRing _ring;
    Color _abilityRing = {0.55f, 0.85f, 1, 1};
    Color _boostRing = {1, 0.85f, 0.3f, 0.9f};
};
}
