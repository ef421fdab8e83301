#include <array>
#include <cmath>
#include <limits>
#include <utility>

#include "Core/Items/ItemKinds.h"
#include "Core/Race/RunnerSim.h"
#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackQuery.h"
#include "Engine/Clock.h"
#include "Runner/BalloonBunch.h"
#include "Runner/SlimeEffects.h"
#include "Runner/Vfx/VfxPlayer.h"

namespace Tornik::Runner
{
using Core::ItemKind;

namespace
{
constexpr float SpringVelY = 13;        // metres a second up, that only a spring gives
constexpr float BurnEvery = 0.12f;      // seconds
constexpr float SpeedLinesFrom = 12.5f; // metres a second
constexpr float RingSize = 3.2f;        // metres
constexpr float RingSeconds = 0.4f;

constexpr Color SlamRing = {1, 1, 1, 0.85f};
constexpr Color SwapRing = {0.72f, 0.5f, 1, 1};
constexpr Color SwapOther = {0.35f, 0.95f, 0.9f, 1};
constexpr Color IceDust = {0.93f, 0.98f, 1, 1};
constexpr Color Ember = {1, 0.54f, 0.12f, 1};
constexpr Color EmberCore = {1, 0.88f, 0.5f, 1};
constexpr float FoamEvery = 0.09f; // seconds
constexpr Color PerfectGold = {1, 0.86f, 0.35f, 1};
constexpr std::array Gold = {Color{1, 0.76f, 0.1f, 1}, Color{1, 0.89f, 0.48f, 1}, Color{0.95f, 0.7f, 0.1f, 1},
                             Color{1, 0.96f, 0.88f, 1}, Color{0.95f, 0.55f, 0.15f, 1}};
constexpr std::array Party = {Color::FromHex(0xFF5A5A), Color::FromHex(0x59B8FF), Color::FromHex(0xFFD23F),
                              Color::FromHex(0x4CD6A0), Color::FromHex(0xFF8FB4)};
}

SlimeEffects::Seen SlimeEffects::Seen::Of(const Core::RunnerState& state)
{
    return {.BalloonPops = state.BalloonPops,
            .Absorbs = state.ShieldAbsorbs,
            .Walls = state.WallsBroken,
            .Dodges = state.Dodges,
            .Picked = state.ItemsPicked,
            .Used = state.ItemsUsed,
            .Crashes = state.ObstacleHits,
            .SwapTick = state.LastSwapTick,
            .Jumps = state.JumpsUsed,
            .Landings = state.LandingCount,
            .VelY = state.VelY,
            .Grounded = state.Grounded,
            .Slamming = !state.Grounded && state.Slamming,
            .Respawning = state.RespawnRemaining > 0,
            .Boosting = state.BoostRemaining > 0 && !state.Finished,
            .Finished = state.Finished};
}

void SlimeEffects::Forget(const Core::RunnerState& state)
{
    EndHits();
    _burnLeft = 0;
    _isBurning = state.EmberRemaining > 0;
    _seen = Seen::Of(state);
}

// Counts that a rollback lowers are taken back in silence.
void SlimeEffects::StepCounts(const Core::RunnerState& state)
{
    if (!_vfx)
        return;
    const auto risen = [this](std::int32_t& seen, std::int32_t now)
    { return std::exchange(seen, now) < now && _isPrimed; };
    const RaceEffects& effects = _vfx->Effects;
    if (risen(_seen.BalloonPops, state.BalloonPops))
        PopBalloons();
    if (risen(_seen.Absorbs, state.ShieldAbsorbs))
        Play(IsToon() ? effects.ToonShieldAbsorb : effects.ShieldAbsorb);
    if (risen(_seen.Walls, state.WallsBroken))
        Play(IsToon() ? effects.ToonWallBreak : effects.WallBreak, {1, 0.6f, 0});
    if (risen(_seen.Dodges, state.Dodges))
        Play(effects.ToonFormPoof, Vec3::Up(), state.LastDodgePerfect ? 1.5f : 1, {0, 0.5f, 0});
    const float before = std::exchange(_seen.VelY, state.VelY);
    if (_isPrimed && !state.Grounded && state.VelY >= SpringVelY && before < 0.6f * SpringVelY)
        Play(IsToon() ? effects.ToonSpringLaunch : effects.SpringLaunch);
    const bool isFrozen = _view.Rig() && _view.Rig()->Frozen;
    if (std::exchange(_seen.Frozen, isFrozen) != isFrozen && _isPrimed && !IsToon())
        Play(isFrozen ? effects.Freeze : effects.Thaw);
}

void SlimeEffects::StepBurning(const Core::RunnerState& state, float dt)
{
    const bool burns = state.EmberRemaining > 0 || _burnLeft > 0;
    _burnLeft = std::max(0.0f, _burnLeft - dt);
    const bool didBurn = std::exchange(_isBurning, burns);
    _gag.Burn(burns && IsToon());
    if (!_vfx || !std::exchange(_isPrimed, true))
        return;
    const RaceEffects& effects = _vfx->Effects;
    _nextBurn -= dt;
    if (burns && !didBurn)
    {
        Play(IsToon() ? effects.ToonIgnite : effects.Ignite);
        _nextBurn = BurnEvery;
    }
    else if (burns && _nextBurn <= 0)
    {
        Play(IsToon() ? effects.ToonBurn : effects.Burn);
        _nextBurn += BurnEvery;
    }
    else if (!burns && didBurn)
        Play(IsToon() ? effects.ToonSmolder : effects.Smolder);
}

void SlimeEffects::StepLanding(const Core::RunnerState& state)
{
    // Who jumps again at once may be in the air in both frames.
    const bool hasTouched = std::exchange(_seen.Landings, state.LandingCount) < state.LandingCount;
    const bool hasLanded = !std::exchange(_seen.Grounded, state.Grounded) && (state.Grounded || hasTouched);
    const bool wasSlam = std::exchange(_seen.Slamming, !state.Grounded && state.Slamming);
    const float fallSpeed = std::exchange(_seen.FallSpeed, -state.VelY);
    StepTrophies(state, hasLanded, wasSlam);
    if (!hasLanded)
        return;
    if (wasSlam)
        _particles.LandDust->Emit(14);
    if (state.LastLanding == Core::LandingQuality::Perfect)
    {
        Ring(_abilityRing);
        RunnerParticles::EmitColored(*_particles.Sparkle, PerfectGold, 14);
    }
    else if (wasSlam)
        Ring(SlamRing);
    const float force = Clamp01(fallSpeed / 12);
    _particles.LandDust->Emit(5 + TruncateToInt(RoundHalfEven(11 * force)));
}

// What earned things do.
void SlimeEffects::StepTrophies(const Core::RunnerState& state, bool hasLanded, bool wasSlam)
{
    if (hasLanded && wasSlam && _view.Wears("Crown_Ice"))
        RunnerParticles::EmitColored(*_particles.LandDust, IceDust, 18);
    if (std::exchange(_seen.Jumps, state.JumpsUsed) < state.JumpsUsed && _view.Wears("Wings_Ember"))
    {
        RunnerParticles::EmitColored(*_particles.Sparkle, Ember, 5);
        RunnerParticles::EmitColored(*_particles.Sparkle, EmberCore, 3);
    }
    const bool foams = state.Grounded && _view.Ride().IsOn() && _view.Ride().Id() == "Ferry";
    _foamClock = foams ? _foamClock + Clock::Frame().GameDelta : 0;
    if (_foamClock >= FoamEvery)
    {
        _foamClock = 0;
        RunnerParticles::EmitColored(*_particles.RunDust, Color::White(), 2);
    }
}

void SlimeEffects::FollowFeet()
{
    CastRig* rig = _view.Rig();
    if (_feetOf == rig)
        return;
    _feetOf = rig;
    if (rig)
        rig->Footfall = [this] { _particles.RunDust->Emit(3); };
}

void SlimeEffects::StepSpeed(const Core::RunnerState& state)
{
    FollowFeet();
    const float speed = _view.ShownSpeed();
    const bool runs = state.Grounded && !state.Finished && speed > 4;
    _particles.RunDust->Settings.Rate = !runs ? 0 : _view.Rig() ? speed * 0.4f + 2 : speed * 1.3f + 6;
    _particles.SpeedLines->Settings.Rate = std::max(0.0f, (speed - SpeedLinesFrom) * 12);
}

// These follow whatever changes, back as well.
void SlimeEffects::StepItems(const Core::RunnerState& state)
{
    const auto changed = [](auto& seen, auto now) { return std::exchange(seen, now) != now; };
    if (changed(_seen.Picked, state.ItemsPicked))
        _particles.Sparkle->Emit(18);
    if (const ItemKind form = RunnerView::FormOf(state); form != _seen.Form)
        StepForm(form);
    if (changed(_seen.SwapTick, state.LastSwapTick) && state.LastSwapTick >= 0)
        SwapPop();
    const Core::RunnerSim* const sim = _view.Sim();
    const bool isInPit = sim && Track::PitWater::Holds(state, sim->Track().Profile(), PitWater);
    if (!std::exchange(_seen.InPit, isInPit) && isInPit)
        SplashIn(state);
    if (std::exchange(_seen.Respawning, state.RespawnRemaining > 0) && state.RespawnRemaining <= 0)
        _particles.Splash->Emit(16);
    const bool boosts = state.BoostRemaining > 0 && !state.Finished;
    if (!std::exchange(_seen.Boosting, boosts) && boosts)
        Ring(_boostRing);
}

// Where it passes the water: it may be far below when a frame shows it.
void SlimeEffects::SplashIn(const Core::RunnerState& state)
{
    _particles.Splash->Emit(28);
    const Vec3 at = Owner().Position();
    const float water = _view.Sim()->Track().HeightAt(state.X) - PitWater;
    if (_vfx && IsToon())
        _vfx->Play(_vfx->Effects.ToonSplash, {at.X, water + 0.5f, at.Z}, {});
}

void SlimeEffects::CastSkill(bool isSuper)
{
    Ring(_abilityRing);
    _particles.Zap->Emit(isSuper ? 30 : 12);
    _particles.UseBurst->Emit(isSuper ? 24 : 10);
    if (CastRig* const rig = _view.Rig())
        rig->CastSkill();
}

void SlimeEffects::StepForm(ItemKind to)
{
    const ItemKind from = std::exchange(_seen.Form, to);
    if (!IsToon())
        return PopInto(to);
    if (to != ItemKind::None)
        Play(_vfx->Effects.ToonFormPoof);
    if (to == ItemKind::Balloon)
        AttachBalloons();
    else if (from == ItemKind::Balloon && _view.Flyer().IsVisible())
        _view.Flyer().Release();
    else if (from == ItemKind::Balloon && _balloons)
        _balloons->Release();
}

void SlimeEffects::AttachBalloons()
{
    CastRig* rig = _view.Rig();
    if (_view.Flyer().Show() || !rig)
        return;
    if (!_balloons)
        _balloons = &BalloonBunch::Create(Owner());
    _balloons->Attach(*rig, _ownColor);
}

void SlimeEffects::PopBalloons()
{
    if (!IsToon())
        return Play(_vfx->Effects.BalloonPop);
    const auto pop = [this](Vec3 at, Color tint) { _vfx->Play(_vfx->Effects.ToonBalloonPop, at, {.Tint = tint}); };
    if (const auto broken = _view.Flyer().TryBreak(); broken.Is)
    {
        _vfx->Play(_vfx->Effects.ToonFormPoof, broken.At, {.Scale = 1.3f});
        if (broken.Style == FlyerBreak::Pop)
            pop(broken.At, _ownColor);
    }
    else if (_balloons && _balloons->Held())
    {
        for (std::size_t i = 0; i < BalloonBunch::Count; ++i)
            pop(_balloons->BalloonPosition(i), _balloons->ColorOf(i));
        _balloons->Clear();
    }
    else
        Play(_vfx->Effects.ToonBalloonPop);
}

void SlimeEffects::ClearBalloons()
{
    if (_balloons)
        _balloons->Clear();
    _view.Flyer().Hide();
}

float SlimeEffects::CarryTopY() const
{
    const float balloons = _balloons ? _balloons->TopY() : -std::numeric_limits<float>::infinity();
    return std::max(_view.Flyer().TopY(), balloons);
}

void SlimeEffects::StepLate(const Core::RunnerState& state, float dt)
{
    if (std::exchange(_seen.Used, state.ItemsUsed) != state.ItemsUsed)
        _particles.UseBurst->Emit(14);
    if (std::exchange(_seen.Crashes, state.ObstacleHits) != state.ObstacleHits)
    {
        _particles.Stars->Emit(13);
        _particles.LandDust->Emit(12);
    }
    _ring.Step(dt);
    if (!std::exchange(_seen.Finished, state.Finished) && state.Finished)
        Celebrate(70, false);
}

void SlimeEffects::SwapPop()
{
    RunnerParticles::EmitColored(*_particles.TransformPop, SwapRing, 18);
    RunnerParticles::EmitColored(*_particles.TransformPop, SwapOther, 12);
    _particles.Sparkle->Emit(24);
    Ring(SwapRing);
}

void SlimeEffects::Celebrate(int count, bool isGold)
{
    for (int i = 0; i < count; ++i)
        RunnerParticles::EmitColored(*_particles.Confetti,
                                     (isGold ? Gold : Party)[static_cast<std::size_t>(i) % Gold.size()], 1);
}
void SlimeEffects::Puff(int count)
{
    _particles.LandDust->Emit(count);
}

void SlimeEffects::Ring(Color color)
{
    _ring.Start(color, RingSize, RingSeconds);
}
}
