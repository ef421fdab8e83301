/*
 * Turns what happens in a race into colour: a tint and fog for the whole scene, a glow on the
 * ground, and a status on single runners. One air effect runs at a time; Trigger starts it and
 * StepAir lets it rise and fade, while each runner has a timer of its own. Frame reads the
 * hourglass and the race's events first, then counts the timers down and writes the shader globals
 * and the fog. Disabled takes the colours back.
 */
#include "Race/AtmosphereView.h"

#include <algorithm>
#include <array>
#include <utility>

#include "Core/Items/ItemKinds.h"
#include "Engine/Clock.h"
#include "Engine/Render/Material.h"
#include "Engine/Scene/Scene.h"
#include "Race/Camera/RaceCamera.h"
#include "Race/RaceStage.h"
#include "Runner/RunnerView.h"
#include "Runner/SlimeEffects.h"

namespace Tornik::Race
{
using Core::Element;

namespace
{
// The table below has a row for each element, found by the element's number, and the hourglass's
// last. That one leaves the ground and body colours empty, as it is used for the air alone.
struct Air
{
    Color Tint; // of the picture
    Color Fog;
    Color Ground;
    float GroundMode; // as _TornikGroundMode
    Color Body;       // of whoever is hit; alpha is how much
    Color Emission;
};
// clang-format off
constexpr std::array<Air, AtmosphereView::HourglassAir + 1> Airs = {{
    {{0.45f, 0.82f, 0.95f, 1}, {0.35f, 0.7f, 0.85f, 1}, {0.55f, 0.85f, 1, 1}, 1, {0.55f, 0.85f, 1, 0.6f}, {0.1f, 0.3f, 0.45f, 1}},
    {{1, 0.42f, 0.12f, 1}, {0.6f, 0.18f, 0.08f, 1}, {1, 0.45f, 0.08f, 1}, 2, {1, 0.35f, 0.08f, 0.75f}, {1.4f, 0.45f, 0.05f, 1}},
    {{0.45f, 0.95f, 0.3f, 1}, {0.55f, 0.85f, 0.4f, 1}, {0.45f, 1, 0.3f, 1}, 3, {0.4f, 0.95f, 0.2f, 0.92f}, {0.1f, 0.5f, 0.05f, 1}},
    {{0.75f, 0.85f, 1, 1}, {0.35f, 0.4f, 0.6f, 1}, {0.8f, 0.85f, 1, 1}, 4, {0.85f, 0.9f, 1, 0.5f}, {0.4f, 0.5f, 0.8f, 1}},
    {{0.62f, 0.86f, 1, 1}, {0.8f, 0.92f, 1, 1}, {0.85f, 0.95f, 1, 1}, 1, {0.85f, 0.94f, 1, 0.95f}, {0.3f, 0.45f, 0.6f, 1}},
    {{0.9f, 0.62f, 0.45f, 1}, {0.75f, 0.55f, 0.4f, 1}, {0.9f, 0.7f, 0.5f, 1}, 3, {0.82f, 0.6f, 0.45f, 0.7f}, {0.15f, 0.08f, 0.04f, 1}},
    {{1, 0.75f, 0.85f, 1}, {0.95f, 0.75f, 0.82f, 1}, {1, 0.75f, 0.85f, 1}, 3, {1, 0.8f, 0.88f, 0.5f}, {0.2f, 0.45f, 0.42f, 1}},
    {{0.45f, 0.35f, 0.6f, 1}, {0.12f, 0.08f, 0.18f, 1}, {0.55f, 0.3f, 0.7f, 1}, 3, {0.3f, 0.22f, 0.4f, 0.85f}, {0.5f, 0.15f, 0.45f, 1}},
    {{0.78f, 0.82f, 0.88f, 1}, {0.5f, 0.53f, 0.58f, 1}, {1, 0.55f, 0.2f, 1}, 2, {0.78f, 0.8f, 0.85f, 0.7f}, {0.6f, 0.18f, 0.05f, 1}},
    {{0.55f, 0.9f, 0.35f, 1}, {0.3f, 0.55f, 0.25f, 1}, {0.55f, 0.95f, 0.35f, 1}, 3, {0.6f, 0.95f, 0.4f, 0.75f}, {0.15f, 0.4f, 0.05f, 1}},
    {{0.95f, 0.78f, 0.52f, 1}, {0.85f, 0.7f, 0.5f, 1}, {}, 0, {}, {}},
}};
// clang-format on

const Air& AirOf(std::int32_t air)
{
    // Before the first effect the air is -1, and Colour still looks up a row: it gets row 0, which
    // does no harm at strength 0.
    return Airs[static_cast<std::size_t>(std::clamp(air, 0, AtmosphereView::HourglassAir))];
}
const Air& AirOf(Element element)
{
    return AirOf(static_cast<std::int32_t>(element));
}

Vec4 With(Color color, float w)
{
    // The colour's own alpha is dropped: w carries the strength of the effect to the shader.
    return {color.R, color.G, color.B, w};
}

const PropertyId AirId = "_TornikAtmoColor";
const PropertyId AirModeId = "_TornikAtmoMode";
const PropertyId GroundId = "_TornikGround";
const PropertyId GroundModeId = "_TornikGroundMode";
}

void AtmosphereView::Trigger(std::int32_t air, float seconds, float peak, Track::CameraImpact impact)
{
    // An equal or higher peak takes over, and the same air restarts whatever its peak. The
    // hourglass at 0.75 replaces the player's own ability at 0.6, but not a hit at 1. What is
    // turned away doesn't shake the camera either.
    if (_left > 0 && air != _air && _peak > peak)
        return;
    _air = air;
    _left = _length = seconds;
    _peak = peak;
    _camera.Impact(impact);
}

void AtmosphereView::Show(std::int32_t air, float seconds)
{
    Trigger(air, seconds, 1, Track::CameraImpact::None);
    // The hourglass is no element, so it leaves the runner as it is. The status ends a little
    // before the air: after 1.8 of 2 seconds.
    if (air >= 0 && air < HourglassAir)
        SetStatus(_stage.Player, static_cast<Element>(air), 0.9f * seconds);
}

void AtmosphereView::Frame()
{
    if (!_stage.Race())
        return;
    // Has to come before the news, since SetStatus ignores a runner beyond the end of this list.
    _runners.resize(_stage.Views().size());
    // Runs before NoticeNews, so that a race set back in this frame also clears the air that a
    // changed hourglass tick has just begun.
    WatchHourglass();
    NoticeNews();
    const float dt = Clock::Frame().GameDelta;
    for (std::int32_t runner = 0; runner < std::ssize(_runners); ++runner)
    {
        Seen& known = _runners[static_cast<std::size_t>(runner)];
        // The time is taken off only while some is left, so EndStatus runs once, in the frame that
        // uses it up.
        if (known.StatusLeft > 0 && (known.StatusLeft -= dt) <= 0)
            EndStatus(runner);
    }
    // The air fades in real time, even when the game runs slowly; statuses and the ground keep to
    // the game's time.
    StepAir(Clock::Frame().RealDelta);
    StepGround(dt);
}

void AtmosphereView::WatchHourglass()
{
    const std::int32_t tick = _stage.Race()->Items().LastHourglassTick();
    const std::int32_t seen = std::exchange(_seenHourglass, tick);
    // A tick that differs from the last frame's starts the effect, unless both are negative, which
    // means that there was no hourglass before or after.
    if (tick != seen && (tick >= 0 || seen >= 0))
        Trigger(HourglassAir, 1.1f, 0.75f, Track::CameraImpact::Hourglass);
}

void AtmosphereView::NoticeNews()
{
    using Kind = Core::RaceEvent::Kind;
    for (const Core::RaceEvent& event : _stage.Events().Since(_heard))
        if (event.What == Kind::SetBack)
            Forget();
        else if (event.What == Kind::Skill)
            NoticeAbility(event.Runner, event.State.LastAbilityTier == Core::ItemKinds::SuperTier);
        else if (event.What == Kind::Hit)
            NoticeHit(event.Runner, event.State, event.Lag);
}

void AtmosphereView::Forget()
{
    _left = 0;
    // Takes over the present tick, or the next frame would see the jump back as another hourglass.
    _seenHourglass = _stage.Race()->Items().LastHourglassTick();
    for (std::int32_t runner = 0; runner < std::ssize(_runners); ++runner)
        if (_runners[static_cast<std::size_t>(runner)].StatusLeft > 0)
            EndStatus(runner);
}

void AtmosphereView::NoticeAbility(std::int32_t runner, bool isSuper)
{
    const auto air = static_cast<std::int32_t>(_stage.Elements[static_cast<std::size_t>(runner)]);
    // A super ability colours the air whoever used it; an ordinary one does so for the player
    // alone, and more weakly.
    if (isSuper)
        Trigger(air, 2.4f, 1, Track::CameraImpact::Supernova);
    else if (runner == _stage.Player)
        Trigger(air, 0.7f, 0.6f, Track::CameraImpact::OwnAbility);
}

void AtmosphereView::NoticeHit(std::int32_t runner, const Core::RunnerState& hit, float lag)
{
    // The giver's index looks up the element below, so a hit from nobody has to leave here.
    if (!Core::ItemKinds::IsSkill(hit.LastHitBy) || hit.LastHitFrom < 0)
        return;
    const Element element = _stage.Elements[static_cast<std::size_t>(hit.LastHitFrom)];
    const float held = std::max({hit.StunRemaining, hit.SlipRemaining, hit.SlowRemaining});
    // The hit happened `lag` seconds ago, so that much is already over. A stun of 1 second, no
    // ember and a lag of 0.1 give 1 + 0.4 - 0.1 = 1.3 seconds; a hit that holds nobody still
    // counts as 0.8.
    SetStatus(runner, element, std::max({held, hit.EmberRemaining, 0.8f}) + 0.4f - lag);
    if (element == Element::Lightning)
        if (auto* effects =
                _stage.Views()[static_cast<std::size_t>(runner)]->Owner().Get<Tornik::Runner::SlimeEffects>())
            effects->Zap(hit.StunRemaining - lag);
    if (runner == _stage.Player)
        Trigger(static_cast<std::int32_t>(element), held + 1.2f - lag, 1,
                element == Element::Poison ? Track::CameraImpact::PoisonHit : Track::CameraImpact::AbilityHit);
}

void AtmosphereView::SetStatus(std::int32_t runner, Element element, float seconds)
{
    const auto index = static_cast<std::size_t>(runner);
    // A hit heard very late may have no time left: 0.8 + 0.4 - 1.5 is below zero, and nothing is
    // shown.
    if (seconds <= 0 || index >= _runners.size())
        return;
    // Read before the fields change: when another element replaces ice, the frozen look must go
    // now, as EndStatus looks only at the latest element. The time is tested too, because Status
    // keeps its value after it has ended.
    const bool wasFrozen = _runners[index].StatusLeft > 0 && _runners[index].Status == Element::Ice;
    _runners[index].StatusLeft = seconds;
    _runners[index].Status = element;
    Tornik::Runner::RunnerView& view = *_stage.Views()[index];
    view.SetStatus(AirOf(element).Body, AirOf(element).Emission);
    if (wasFrozen || element == Element::Ice)
        view.SetFrozen(element == Element::Ice);
}

void AtmosphereView::EndStatus(std::int32_t runner)
{
    const auto index = static_cast<std::size_t>(runner);
    _runners[index].StatusLeft = 0;
    _stage.Views()[index]->SetStatus(Color::Clear(), Color::Black());
    if (_runners[index].Status == Element::Ice)
        _stage.Views()[index]->SetFrozen(false);
}

void AtmosphereView::StepAir(float dt)
{
    // Taken once, before Colour first writes the fog; later it could be an already tinted one.
    if (!_clearFog)
        _clearFog = Owner().Scene().Environment.FogColor;
    if (_left <= 0 || _air < 0)
    {
        Colour(0);
        return;
    }
    constexpr float Rise = 0.05f; // of its time
    constexpr float Fall = 0.3f;
    _left -= dt;
    const float part = _left / _length;
    // `part` runs from 1 down to 0. An effect of 2 seconds is at its peak after 0.1, holds it, and
    // fades over the last 0.6; with 0.3 seconds left, part is 0.15 and the strength half the peak.
    // The clamp also catches the last step below zero.
    Colour(_peak * Clamp01(std::min((1 - part) / Rise, part / Fall)));
}

void AtmosphereView::Colour(float strength)
{
    const Air& air = AirOf(_air);
    ShaderGlobals::Set(AirId, With(air.Tint, strength));
    ShaderGlobals::Set(AirModeId, static_cast<float>(std::clamp(_air, 0, HourglassAir) + 1));
    // Even at full strength a quarter of the scene's own fog colour stays. At 0 it is written back
    // whole.
    Owner().Scene().Environment.FogColor = Lerp(*_clearFog, air.Fog, 0.75f * strength);
}

void AtmosphereView::StepGround(float dt)
{
    constexpr float In = 3; // a second
    constexpr float Out = 1.2f;
    const Core::ItemSystem& items = _stage.Race()->Items();
    const bool isActive = items.GroundEffectActive();
    // Kept when the effect ends, so that the ground fades out in the colour it had: a third of a
    // second in, about 0.83 out.
    if (isActive)
        _groundElement = items.GroundEffectElement();
    _ground = MoveTowards(_ground, isActive ? 1 : 0, (isActive ? In : Out) * dt);
    ShaderGlobals::Set(GroundId, With(ToLinear(AirOf(_groundElement).Ground), _ground));
    ShaderGlobals::Set(GroundModeId, AirOf(_groundElement).GroundMode);
}

void AtmosphereView::Disabled()
{
    // Shader globals belong to no scene, so the tint would stay on whatever is drawn next.
    ShaderGlobals::Set(AirId, Vec4{});
    ShaderGlobals::Set(GroundId, Vec4{});
    if (_clearFog)
        Owner().Scene().Environment.FogColor = *_clearFog;
}
}
