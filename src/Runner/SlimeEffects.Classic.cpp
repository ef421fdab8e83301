/*
 * Shows hits, the x-ray flicker and changes of form with particles, rings and played effects.
 * ShowClassicHit chooses by what hit the runner; for lightning it hands over to FlickerXRay, which
 * sets a countdown that StepXRay has to run down step by step.
 */
#include <algorithm>
#include <cstdint>

#include "Core/Items/ItemKinds.h"
#include "Core/Race/RunnerState.h"
#include "Engine/Clock.h"
#include "Runner/SlimeEffects.h"
#include "Runner/Vfx/VfxPlayer.h"

// The classic look, and all there is without an effect player: particles, rings and an x-ray instead of gags.
namespace Tornik::Runner
{
using Core::ItemKind;

namespace
{
constexpr Color ZapRing = {0.55f, 0.85f, 1, 1};
constexpr Color FormRing = {1, 1, 1, 0.9f};
constexpr Color RockPop = {0.62f, 0.58f, 0.53f, 1};
constexpr Color BalloonPop = {0.6f, 0.86f, 1, 1};
constexpr Color GhostPop = {0.95f, 0.97f, 1, 1};
constexpr double FlickersPerSecond = 30; // on and off
}

void SlimeEffects::ShowClassicHit(const Core::RunnerState& hit, float seconds)
{
    // Comes before the check for _vfx, as the flicker does without it.
    if (hit.LastHitBy == ItemKind::Lightning)
        return FlickerXRay(seconds, 30);
    if (!_vfx)
        return;
    const bool isSkill = Core::ItemKinds::IsSkill(hit.LastHitBy);
    const RaceEffects& effects = _vfx->Effects;
    // The missile is asked for first, so it explodes whether or not it counts as a skill.
    _vfx->Play(hit.LastHitBy == ItemKind::Missile ? effects.Explosion
               : isSkill                          ? effects.HitAbility
                                                  : effects.Hit,
               Owner().Position(), {.Direction = DirectionOf(hit), .Tint = _vfx->ColorOf(hit.LastHitFrom)});
    if (isSkill && _vfx->TryElementOf(hit.LastHitFrom) == Core::Element::Fire)
        CatchFire(hit);
}

// A shorter one never cuts a longer one off: the runner would stay as the last flicker left it.
void SlimeEffects::FlickerXRay(float seconds, int sparks)
{
    _xrayLeft = std::max(_xrayLeft, seconds);
    _particles.Zap->Emit(sparks);
    Ring(ZapRing);
}

void SlimeEffects::StepXRay(float dt)
{
    if (_xrayLeft <= 0)
        return;
    _xrayLeft -= dt;
    const auto flicker = static_cast<std::int64_t>(Clock::Frame().Real * FlickersPerSecond);
    // The step that uses up the time gives false, so the x-ray is switched off before the early
    // return leaves it alone. At 2.00 s the count is 60, which is on; at 2.04 s it is 61, which is
    // off.
    const bool isOn = _xrayLeft > 0 && flicker % 2 == 0;
    _view.SetXRay(isOn);
    ShowSkeleton(isOn);
}

void SlimeEffects::PopInto(ItemKind form)
{
    if (form == ItemKind::None)
        return;
    // Any form but rock and balloon gets the colour of the ghost.
    RunnerParticles::EmitColored(*_particles.TransformPop,
                                 form == ItemKind::Rock      ? RockPop
                                 : form == ItemKind::Balloon ? BalloonPop
                                                             : GhostPop,
                                 26);
    Ring(FormRing);
}
}
