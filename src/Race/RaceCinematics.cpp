/*
 * Watches the race frame by frame and answers its big moments with light, camera moves and a
 * change of pace. Frame takes in the new events, then compares the runners' items and the player's
 * state with what it saw last; this starts timers, which the Step methods run down. The dimming
 * and the glow both change the sun, and share one note of how bright it was before. Time scale and
 * shader dimming are global, so Disabled has to put them back.
 */
#include "Race/RaceCinematics.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Core/Items/ItemKinds.h"
#include "Engine/Clock.h"
#include "Engine/Render/Material.h"
#include "Items/LightningFx.h"
#include "Race/Camera/RaceCamera.h"
#include "Race/RaceController.h"
#include "Runner/RunnerView.h"
#include "Track/Course/TrackView.h"

namespace Tornik::Race
{
using Core::ItemKind;

namespace
{
constexpr float GlowSeconds = 0.9f;
constexpr float HitStopSeconds = 0.06f;
constexpr float FinishSlowSeconds = 0.6f;
constexpr float FinaleMeters = 200;

void SetDim(float dim)
{
    static const PropertyId name("_TornikDim");
    ShaderGlobals::Set(name, dim);
}
}

void RaceCinematics::Frame()
{
    if (!_race.Race())
        return;
    // Real time, because StepPace slows the game's own. Measured in game time at a scale of 0.22,
    // the 0.6 s of slow motion would last about 2.7 s.
    const float dt = Clock::Frame().RealDelta;
    const auto count = static_cast<std::int32_t>(_race.Stage().Views().size());
    // Before the events, as Forget fills these slots.
    _slots.resize(_race.Stage().Views().size());
    _wasLightningUsed = false;
    _strikes = 0;
    // Events go before the comparisons. After a set back, Forget has already stored the new state,
    // so WatchRunner sees no difference and doesn't take the jump for a used item.
    for (const Core::RaceEvent& event : _race.Events().Since(_heard))
        Notice(event);
    for (std::int32_t runner = 0; runner < count; ++runner)
        WatchRunner(runner);
    WatchPlayer(_race.PlayerSim()->State());
    // Decided after all runners were looked at, so that one use gives one impact, however many it
    // strikes. Hits noticed in the same frame make it the stronger kind.
    if (_wasLightningUsed)
    {
        _dimLeft = DimSeconds;
        _camera.Impact(_strikes > 0 ? Track::CameraImpact::LightningStrike : Track::CameraImpact::Lightning);
        _camera.Punch(-9, 0.6f);
    }
    ChargeLightning(dt);
    StepDim(dt);
    StepGlow(dt);
    StepPace(dt);
}

void RaceCinematics::WatchRunner(std::int32_t runner)
{
    const auto index = static_cast<std::size_t>(runner);
    const Core::RunnerState& state = _race.Race()->StateOf(index);
    // Stores the new snapshot and keeps the old one. The count of used items shows that something
    // was used; which item it was takes both snapshots.
    const Core::ItemSlots::Snapshot before = std::exchange(_slots[index], Core::ItemSlots::Snapshot::Of(state));
    if (before.Used != state.ItemsUsed && Core::ItemSlots::UsedItem(before, state) == ItemKind::Lightning)
        _wasLightningUsed = true;
}

void RaceCinematics::Notice(const Core::RaceEvent& event)
{
    switch (event.What)
    {
    case Core::RaceEvent::Kind::SetBack:
        return Forget();
    case Core::RaceEvent::Kind::Hit:
        return NoticeHit(event.Runner, event.State);
    case Core::RaceEvent::Kind::Skill:
        if (event.State.LastAbilityTier == Core::ItemKinds::SuperTier)
            ShowSupernova(event.Runner);
        return;
    case Core::RaceEvent::Kind::Dodge:
        // A dodged bolt still comes down, but 1.8 beside the runner instead of on them.
        if (event.State.LastDodgeKind == ItemKind::Lightning)
            Strike(event.Runner, {1.8f, 0.2f, 0});
        return;
    default:
        return;
    }
}

// Takes the present state as already seen. The player's flags that aren't named here fall back to
// false, so that the view before the finish and the slow motion can come again.
void RaceCinematics::Forget()
{
    for (std::size_t i = 0; i < _slots.size(); ++i)
        _slots[i] = Core::ItemSlots::Snapshot::Of(_race.Race()->StateOf(i));
    const Core::RunnerState& state = _race.PlayerSim()->State();
    _player = {.Crashes = state.ObstacleHits, .Deck = state.LedgeIndex, .Ferry = state.FerryIndex};
}

void RaceCinematics::NoticeHit(std::int32_t runner, const Core::RunnerState& hit)
{
    // The short stop is for a blow that the player has dealt to somebody else with a skill, not
    // for one they take.
    if (Core::ItemKinds::IsSkill(hit.LastHitBy) && hit.LastHitFrom == _race.PlayerIndex() &&
        runner != _race.PlayerIndex())
        for (Runner::RunnerView* const view :
             {_race.Stage().PlayerView(),
              _race.Stage().Views()[static_cast<std::size_t>(runner)]}) // both feel the blow
            view->Hold(HitStopSeconds);
    // A Supernova by a runner of the Lightning element strikes like the item does. The sender is
    // checked first, so that no element is looked up for a negative index.
    const bool isLightnings = hit.LastHitBy == ItemKind::Supernova && hit.LastHitFrom >= 0 &&
                              _race.Race()->Items().ElementOf(hit.LastHitFrom) == Core::Element::Lightning;
    if (hit.LastHitBy == ItemKind::Lightning || isLightnings)
    {
        ++_strikes;
        Strike(runner, {0, 0.2f, 0});
    }
}

void RaceCinematics::ShowSupernova(std::int32_t user)
{
    constexpr float SpotlightRange = 22; // metres
    _dimLeft = DimSeconds;
    Object& body = _race.Stage().Views()[static_cast<std::size_t>(user)]->Owner();
    // The sky darkens wherever the Supernova happens, but the camera turns its spotlight on the
    // user only within 22 m of the player.
    if (std::abs(body.Position().X - _race.Stage().PlayerView()->Owner().Position().X) < SpotlightRange)
        _camera.Spotlight(body, 1);
    if (user == _race.PlayerIndex())
        _camera.Punch(7, 0.45f);
    _camera.Impact(Track::CameraImpact::Supernova);
}

void RaceCinematics::WatchPlayer(const Core::RunnerState& state)
{
    if (std::exchange(_player.Crashes, state.ObstacleHits) != state.ObstacleHits)
        _camera.Impact(Track::CameraImpact::Crash);
    const bool isBoosting = state.BoostRemaining > 0 && !state.Finished;
    // Fires on the change from not boosting to boosting. The exchange must run in either case, or
    // the end of a boost would go unnoticed and the next one would give no punch.
    if (!std::exchange(_player.IsBoosting, isBoosting) && isBoosting)
        _camera.Punch(8, 0.5f);
    WatchPlace(state);
    // The flag is set online too, but slow motion follows only offline, where nobody else shares
    // the time.
    if (state.Finished && !std::exchange(_player.HasFinished, true) && !_race.Online())
        _slowLeft = FinishSlowSeconds;
}

// Light and birds where the view opens up.
void RaceCinematics::WatchPlace(const Core::RunnerState& state)
{
    const auto& decks = _race.Race()->Track().Ledges();
    // A negative index means that the runner is on no deck, so it's ruled out before the list is
    // read.
    const auto isDeck = [&decks](std::int32_t deck, Core::DeckKind kind)
    { return deck >= 0 && decks[static_cast<std::size_t>(deck)].Kind == kind; };
    const std::int32_t before = std::exchange(_player.Deck, state.LedgeIndex);
    // A glow needs the open ground after the tunnel; going from a tunnel straight onto another
    // deck doesn't count.
    if (before != state.LedgeIndex && isDeck(before, Core::DeckKind::Tunnel) && state.LedgeIndex < 0)
        Glow(0.9f);
    else if (before != state.LedgeIndex && isDeck(state.LedgeIndex, Core::DeckKind::Ridge))
        OpenView(0.35f);
    if (std::exchange(_player.Ferry, state.FerryIndex) != state.FerryIndex && state.FerryIndex >= 0)
        OpenView(0.3f);
    // On a track of 1000 m this begins beyond 800 m. The flag keeps it to one time until the race
    // is set back.
    const bool isNearFinish = !state.Finished && state.X > _race.Race()->Track().Length() - FinaleMeters;
    if (isNearFinish && !std::exchange(_player.IsNearFinish, true))
        OpenView(0.3f);
}

void RaceCinematics::OpenView(float peak)
{
    Glow(peak);
    if (Track::BiomeView* const land = _course.Biome())
        land->TriggerFlock();
}

// The sky crackles over whoever is about to be struck.
void RaceCinematics::ChargeLightning(float dt)
{
    const Core::RaceSim& race = *_race.Race();
    // The moment between two ticks that is being drawn: with RaceTick at 100 and a quarter of a
    // step gone, 99.25. This lets the charge grow smoothly between ticks.
    const float now = static_cast<float>(race.RaceTick() - 1) + Clock::StepFraction();
    for (const Core::ThreatState& threat : race.Items().Threats())
    {
        // A negative target becomes a huge number here, so the one comparison with the size
        // rejects it as well.
        const auto target = static_cast<std::size_t>(threat.Target);
        if (!threat.Active || threat.Kind != ItemKind::Lightning || target >= _race.Stage().Views().size())
            continue;
        // At least one tick, to avoid dividing by zero. Triggered at 60 with contact at 120, a
        // threat has a progress of 0.25 at 75.
        const auto duration = static_cast<float>(std::max(1, threat.ContactTick - threat.TriggerTick));
        const float progress = Clamp01((now - static_cast<float>(threat.TriggerTick)) / duration);
        _lightning.Charge(_race.Stage().Views()[target]->HeadWorld(), progress, dt);
    }
}

void RaceCinematics::Strike(std::int32_t runner, Vec3 beside)
{
    _lightning.StrikeAt(_race.Stage().Views()[static_cast<std::size_t>(runner)]->Owner().Position() + beside);
}

void RaceCinematics::Glow(float peak)
{
    _glowLeft = GlowSeconds;
    // A glow that starts during another begins its time anew but keeps the higher peak: 0.35 after
    // 0.9 stays 0.9.
    _glowPeak = std::max(_glowPeak, peak);
}

void RaceCinematics::StepDim(float dt)
{
    if (_dimLeft <= 0)
        return;
    _dimLeft -= dt;
    if (_dimLeft <= 0)
    {
        SetDim(0);
        RestoreSun();
        return;
    }
    // With 1.4 s in all, it darkens over the first 0.14 s, stays dark until half the time is left,
    // and then brightens evenly: at 0.95 left dim is 0.5, at 0.7 it's 1, at 0.25 it's 0.5 again.
    const float left = _dimLeft / DimSeconds; // dark at once, light again in the second half
    const float dim = left > 0.9f ? (1 - left) / 0.1f : std::min(1.0f, 2 * left);
    // At its darkest the shaders get 0.95 and the sun keeps 15 % of its brightness.
    SetDim(0.95f * dim);
    if (_sun)
        _sun->Intensity = SunBase() * (1 - 0.85f * dim);
}

void RaceCinematics::StepGlow(float dt)
{
    // A glow waits while the sky is dimmed, without losing time, since both would write the sun's
    // intensity. StepDim runs first and gives the sun back, so a waiting glow starts from the true
    // brightness.
    if (_glowLeft <= 0 || _dimLeft > 0 || !_sun)
        return;
    _glowLeft -= dt;
    if (_glowLeft <= 0)
    {
        _glowPeak = 0;
        RestoreSun();
        return;
    }
    constexpr float Rise = 0.15f; // of its time
    const float part = 1 - _glowLeft / GlowSeconds;
    // Rises for 0.135 s, then falls for the rest of the 0.9 s. Squaring makes the fall quick at
    // first and soft at its end. With a peak of 0.35 the sun reaches 1.35 times its base.
    const float glow = part < Rise ? part / Rise : 1 - (part - Rise) / (1 - Rise);
    _sun->Intensity = SunBase() * (1 + _glowPeak * glow * glow);
}

// Online time is everybody's.
void RaceCinematics::StepPace(float dt)
{
    if (_race.Online())
        return;
    _slowLeft -= dt;
    const float lesson = _race.SlowScale(); // whoever learns has the time that the coach gives
    // Set anew in each offline frame, so a scale set elsewhere lasts only if it agrees with this
    // order: pause, then the coach, then the finish.
    Clock::SetTimeScale(_race.Paused() ? 0 : lesson < 1 ? lesson : _slowLeft > 0 ? SlowMotion : 1);
}

// Reads the sun when an effect first changes it and keeps that value until RestoreSun. A dimming
// that interrupts a glow thus works from the brightness before the glow. The caller must have
// checked that the sun still exists.
float RaceCinematics::SunBase()
{
    if (!_sunBase)
        _sunBase = _sun->Intensity;
    return *_sunBase;
}

void RaceCinematics::RestoreSun()
{
    if (_sun && _sunBase)
        _sun->Intensity = *_sunBase;
    // Forgotten even if the sun is gone, so that the next effect reads the brightness afresh.
    _sunBase.reset();
}

void RaceCinematics::Disabled()
{
    Clock::SetTimeScale(1);
    SetDim(0);
    RestoreSun();
}
}
