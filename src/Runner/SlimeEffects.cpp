#include "Runner/SlimeEffects.h"

#include <algorithm>
#include <array>

#include "Core/Items/ItemKinds.h"
#include "Core/Race/IConfirmedView.h"
#include "Core/Race/RunnerSim.h"
#include "Engine/Clock.h"
#include "Engine/Math/Random.h"
#include "Engine/Render/Camera.h"
#include "Runner/BalloonBunch.h"
#include "Runner/IceBlock.h"
#include "Runner/SliceHalves.h"
#include "Runner/TopacKick.h"
#include "Runner/Vfx/VfxPlayer.h"
#include "Runner/XRaySkeleton.h"

namespace Tornik::Runner
{
using Core::Element;
using Core::ItemKind;

namespace
{
using Reaction = ElementReaction::Kind;
using Fx = RaceEffects;

// Of abilities, by element.
constexpr std::array AbilityHits = {&Fx::ToonHitWater, &Fx::ToonHitAbility, &Fx::ToonHitPoison, &Fx::ToonHitAbility,
                                    &Fx::ToonHitIce,   &Fx::ToonHitStone,   &Fx::ToonHitWind,   &Fx::ToonHitShadow,
                                    &Fx::ToonHitMetal, &Fx::ToonHitNature};

constexpr float SlimeHeight = 1.1f; // metres, for the ice around it
constexpr float Crest = 0.45f;      // that grows on a figure's head

// Of the course's own hazards.
SlimeEffects::HitLook HazardLook(Core::HazardKind hazard)
{
    using Core::HazardKind;
    switch (hazard)
    {
    case HazardKind::Saw:
        return {&Fx::ToonSlice, Reaction::None, false, true};
    case HazardKind::Icicle:
        return {&Fx::ToonHitIce, Reaction::Ice};
    case HazardKind::Crab:
    case HazardKind::Coconut:
        return {&Fx::ToonBonk, Reaction::Bonk};
    case HazardKind::Boulder:
        return {&Fx::ToonHitStone, Reaction::Crush};
    case HazardKind::Avalanche:
        return {&Fx::ToonHitIce, Reaction::Crush};
    case HazardKind::LavaBomb:
    case HazardKind::LavaFall:
        return {&Fx::ToonHit, Reaction::None, true};
    case HazardKind::SulfurVent:
        return {&Fx::ToonHitPoison, Reaction::Sick};
    case HazardKind::Geyser:
    case HazardKind::Tram:
    case HazardKind::TramOncoming:
        break;
    }
    return {};
}
}

// ---- Set-up

void SlimeEffects::Created()
{
    _animator = Owner().Get<SlimeAnimator>();
    _particles = RunnerParticles::Make(Owner());
    _ring = {Owner(), "Ring"};
}

void SlimeEffects::SetTheme(Color primary, Color secondary)
{
    _abilityRing = _ownColor = primary;
    _boostRing = primary.WithAlpha(0.9f);
    RunnerParticles::SetColors(*_particles.Zap, primary, secondary);
    RunnerParticles::SetColors(*_particles.UseBurst, primary, Color::White());
}

void SlimeEffects::SetEventSource(const Core::IConfirmedView* confirmed, std::int32_t index)
{
    _confirmed = confirmed;
    _index = index;
}

void SlimeEffects::SetVfx(VfxPlayer* vfx)
{
    _vfx = vfx;
    _isPrimed = false;
    if (!_ice)
        _ice = &IceBlock::Create(Owner());
    if (const TemplatePtr top = Template::Find("items/Topac"); !_kick && top && Owner().Parent())
        _kick = &TopacKick::Create(*Owner().Parent(), *top);
    if (!_vfx || !_view.Rig())
        return;
    // Made now, so that nothing is built in the middle of a race.
    if (!_balloons)
        _balloons = &BalloonBunch::Create(Owner());
    if (!_halves)
    {
        _halves = &SliceHalves::Create(Owner());
        _halves->Prewarm(*_view.Rig(), Camera::Main());
    }
}

void SlimeEffects::SetDustColor(Color a, Color b)
{
    if (a.A <= 0)
        return;
    for (ParticleSystem* dust : {_particles.LandDust, _particles.RunDust})
        RunnerParticles::SetColors(*dust, a, b.A > 0 ? b : a);
}

void SlimeEffects::Enabled()
{
    _mounted = _view.Ride().Mounted.Subscribe(
        [this](Vec3)
        {
            _particles.LandDust->Emit(18);
            RunnerParticles::EmitColored(*_particles.TransformPop, Color::White(), 12);
        });
}

void SlimeEffects::Disabled()
{
    _mounted.End();
    EndHits();
}

void SlimeEffects::EndHits()
{
    ClearBalloons();
    _gag.Reset();
    _reaction.Reset();
    _xrayLeft = 0;
    _view.SetXRay(false);
    ShowSkeleton(false);
    if (_ice)
        _ice->Hide();
    if (_kick)
        _kick->Hide();
}

// ---- In every frame

// The order counts: what comes first may hide what comes later.
void SlimeEffects::Frame()
{
    if (!_view.Sim())
        return;
    const Core::RunnerState& live = _view.Sim()->State();
    const float dt = Clock::Frame().GameDelta;
    const bool isStunned = live.StunRemaining > 0;
    const auto news = News(live);
    if (std::ranges::find(news, Core::RaceEvent::Kind::SetBack, &Core::RaceEvent::What) != news.end())
        Forget(live);
    StepCounts(live);
    StepBurning(live, dt);
    StepLanding(live);
    StepSpeed(live);
    StepItems(live);
    for (const Core::RaceEvent& event : news)
        if (event.Runner == _index)
            Notice(event);
    StepXRay(dt);
    _gag.Step(dt, isStunned);
    _reaction.Step(dt, isStunned);
    if (_ice && _ice->Visible())
        _view.SetFrozen(true); // nobody else thaws a runner inside the ice
    StepLate(live, dt);
}

void SlimeEffects::Play(const EffectDefinition& effect, Vec3 direction, float scale, Vec3 offset)
{
    const Core::RunnerSim* sim = _view.Sim(); // none in menus
    if (_vfx)
        _vfx->Play(effect, Owner().Position() + offset,
                   {.Direction = direction, .Scale = scale, .IsGrounded = !sim || sim->State().Grounded});
}

bool SlimeEffects::IsToon() const
{
    return _vfx && _vfx->Toon();
}

// ---- Hits

SlimeEffects::HitLook SlimeEffects::LookOf(const Core::RunnerState& hit, std::optional<Element> attacker)
{
    const bool isByRunner = hit.LastHitFrom >= 0;
    if (Core::ItemKinds::IsSkill(hit.LastHitBy))
        return attacker ? HitLook{AbilityHits[static_cast<std::size_t>(*attacker)], ElementReaction::For(*attacker),
                                  *attacker == Element::Fire}
                        : HitLook{&Fx::ToonHitAbility};
    switch (hit.LastHitBy)
    {
    case ItemKind::Missile:
        return {&Fx::ToonMissile};
    case ItemKind::BeachBall:
        return {&Fx::ToonBonk, Reaction::Bonk};
    case ItemKind::Snowman:
        return {&Fx::ToonHitIce, Reaction::Ice};
    case ItemKind::Saw:
        return isByRunner ? HitLook{&Fx::ToonBonk, Reaction::Trip} : HazardLook(hit.LastHazard);
    case ItemKind::Trap:
        return isByRunner ? HitLook{&Fx::ToonOuch, Reaction::Ouch} : HazardLook(hit.LastHazard);
    default:
        return {};
    }
}

std::span<const Core::RaceEvent> SlimeEffects::News(const Core::RunnerState& live)
{
    if (!_confirmed)
        _own.Look(_index, -1, live, live);
    return (_confirmed ? _confirmed->Events() : _own).Since(_heard);
}

void SlimeEffects::Notice(const Core::RaceEvent& event)
{
    if (event.What == Core::RaceEvent::Kind::Hit)
        NoticeHit(event.State, event.Lag);
    else if (event.What == Core::RaceEvent::Kind::Skill)
        CastSkill(event.State.LastAbilityTier == Core::ItemKinds::SuperTier);
}

void SlimeEffects::NoticeHit(const Core::RunnerState& hit, float lag)
{
    if (hit.StunRemaining > 0)
    {
        if (!ShowHit(hit, hit.StunRemaining - lag))
        {
            _view.HitFlash();
            _particles.Stars->Emit(6);
        }
    }
    else if (hit.LastHitBy == ItemKind::Oil && IsToon())
        Play(_vfx->Effects.ToonOilSlip, Vec3::Right());
}

// True when the runner is gone for a while, so that no stars are due.
bool SlimeEffects::ShowHit(const Core::RunnerState& hit, float seconds)
{
    if (!IsToon())
    {
        ShowClassicHit(hit, seconds);
        return false;
    }
    if (hit.LastHitBy == ItemKind::Lightning)
    {
        Play(_vfx->Effects.ToonZap);
        return _gag.Zap(seconds);
    }
    const auto attacker = _vfx->TryElementOf(hit.LastHitFrom);
    const HitLook look = LookOf(hit, attacker);
    const Vec3 direction = DirectionOf(hit);
    _vfx->Play(
        _vfx->Effects.*look.Effect, Owner().Position(),
        {.Direction = direction, .Tint = _vfx->ColorOf(hit.LastHitFrom), .IsGrounded = _view.Sim()->State().Grounded});
    if (look.Burns)
        CatchFire(hit);
    _reaction.Begin(look.Reaction, seconds, direction.X);
    if (hit.LastHitBy == ItemKind::Saw && hit.LastHitFrom >= 0 && _kick)
        _kick->Play(Owner().Position() - Vec3{0, _view.FootOffset(), 0}, direction.X);
    _sliceSide = direction.X;
    return hit.LastHitBy == ItemKind::Missile ? _gag.Blast(seconds) : look.Slices && _view.Rig() && _gag.Slice(seconds);
}

// It burns a little longer than it feels it.
void SlimeEffects::CatchFire(const Core::RunnerState& hit)
{
    _burnLeft = std::max(_burnLeft, std::max(hit.StunRemaining, hit.SlowRemaining) + 0.6f);
}

void SlimeEffects::Zap(float seconds)
{
    if (!IsToon())
        return FlickerXRay(seconds + 0.3f, 40);
    Play(_vfx->Effects.ToonZap);
    _gag.Zap(seconds);
}

// Thrown the way the attack came.
Vec3 SlimeEffects::DirectionOf(const Core::RunnerState& hit) const
{
    const bool isFromBehind =
        hit.LastHitFrom >= 0 && _confirmed && hit.X >= _confirmed->ConfirmedRunner(hit.LastHitFrom).X;
    return {isFromBehind ? 1.0f : -1.0f, 0.35f, 0};
}

void SlimeEffects::PlayCue(ReactionCue cue)
{
    if (!_vfx)
        return;
    const RaceEffects& effects = _vfx->Effects;
    switch (cue)
    {
    case ReactionCue::Drip:
        return Play(effects.ToonDrip, -Vec3::Up());
    case ReactionCue::Bubble:
        return Play(effects.ToonBubble);
    case ReactionCue::Wisp:
        return Play(effects.ToonWisp);
    case ReactionCue::Leaf:
        return Play(effects.ToonLeafFall, -Vec3::Up());
    case ReactionCue::Bolt:
        return Play(effects.ToonBoltDrop);
    case ReactionCue::Gust:
        return Play(effects.ToonGust, Random::Value() < 0.5f ? -Vec3::Right() : Vec3::Right());
    case ReactionCue::Shatter:
        return Play(effects.ToonIceShatter);
    case ReactionCue::PopBack:
        return Play(effects.ToonPopBack);
    }
}

void SlimeEffects::PlayCue(GagCue cue)
{
    if (_vfx)
        Play(cue == GagCue::Ash ? _vfx->Effects.ToonAsh : _vfx->Effects.ToonRespawn);
}

void SlimeEffects::ShowIce(bool on)
{
    _view.SetFrozen(on);
    const CastRig* rig = _view.Rig();
    if (_ice)
        on ? _ice->Show(rig ? rig->BodyHeight() + Crest : SlimeHeight) : _ice->Hide();
}

void SlimeEffects::SetTripPose(int side)
{
    CastRig* rig = _view.Rig();
    if (!rig)
        return;
    rig->StunClip.reset();
    if (side != 0)
        rig->StunClip = side > 0 ? RigClip::Slip : RigClip::Tumble;
}

void SlimeEffects::ShowSkeleton(bool on)
{
    if (on && !_skeleton)
        _skeleton = &XRaySkeleton::Create(Owner());
    if (_skeleton)
        _skeleton->Show(on ? _view.Rig() : nullptr);
}

void SlimeEffects::ShowSlice(bool on, float seconds)
{
    CastRig* rig = _view.Rig();
    if (on && rig)
    {
        if (!_halves)
            _halves = &SliceHalves::Create(Owner());
        _halves->Show(*rig, _sliceSide, seconds);
    }
    else if (_halves)
        _halves->Hide();
}
}
