#include "Race/RaceCues.h"

#include <algorithm>
#include <utility>

#include "Base/Numbers.h"
#include "Core/Items/ItemKinds.h"
#include "Core/Items/ItemSlots.h"
#include "Core/Race/IConfirmedView.h"
#include "Core/Track/TrackQuery.h"
#include "Track/Course/PitWater.h"

namespace Tornik::Race
{
using Core::ItemKind;
using Services::Audio::SfxKind;

namespace
{
constexpr float DoorSeconds = 1.2f; // after using a door: who passes it then isn't heard to go in again
constexpr float IceStepSeconds = 0.55f;

SfxKind SoundOf(ItemKind item)
{
    constexpr std::pair<ItemKind, SfxKind> Sounds[] = {
        {ItemKind::Saw, SfxKind::UseSaw},
        {ItemKind::Trap, SfxKind::UseTrap},
        {ItemKind::Shield, SfxKind::UseShield},
        {ItemKind::Rock, SfxKind::UseTransform},
        {ItemKind::Balloon, SfxKind::UseTransform},
        {ItemKind::Ghost, SfxKind::UseTransform},
        {ItemKind::Lightning, SfxKind::UseLightning},
        {ItemKind::Boost, SfxKind::UseBoost},
        {ItemKind::Missile, SfxKind::UseMissile},
        {ItemKind::Magnet, SfxKind::UseMagnet},
        {ItemKind::Swap, SfxKind::UseSwap},
        {ItemKind::Oil, SfxKind::UseOil},
        {ItemKind::BirdFlock, SfxKind::UseBirds},
        {ItemKind::GumRain, SfxKind::UseGum},
        {ItemKind::Hourglass, SfxKind::UseHourglass},
        {ItemKind::Sled, SfxKind::UseBoost},
        {ItemKind::Seagull, SfxKind::UseBirds},
        {ItemKind::Snowman, SfxKind::UseTrap},
        {ItemKind::BeachBall, SfxKind::UseTrap},
        {ItemKind::AshCloud, SfxKind::UseHourglass},
        {ItemKind::WindTunnel, SfxKind::WindPull},
        {ItemKind::Mirror, SfxKind::MirrorCopy},
        {ItemKind::Door, SfxKind::DoorIn},
    };
    const auto* const found = std::ranges::find(Sounds, item, &std::pair<ItemKind, SfxKind>::first);
    return found == std::end(Sounds) ? SfxKind::Use : found->second;
}

// Two sounds in turn, so that one after the other is no machine.
float InTurn(std::int32_t count, float first, float second)
{
    return count % 2 == 0 ? first : second;
}
}

RaceCues::RaceCues(const Core::RaceSim& race, const Core::IConfirmedView& confirmed,
                   std::span<const Core::Element> elements)
    : _race(race), _confirmed(confirmed), _elements(elements), _player(confirmed.PlayerIndex()), _sinceDoor(DoorSeconds)
{
}

RaceCues::Look RaceCues::Now(const Moment& moment) const
{
    return {StateOf(_player), _confirmed.ConfirmedRunner(_player), moment};
}

// The same sound several times at once would only be louder.
void RaceCues::Play(Sfx kind, float volume, float pitch, std::int32_t variant)
{
    for (RaceCue& cue : _cues)
        if (cue.Kind == kind && cue.Variant == variant)
        {
            cue.Volume = std::max(cue.Volume, volume);
            return;
        }
    _cues.push_back({kind, volume, pitch, variant});
}

std::span<const RaceCue> RaceCues::Observe(const Moment& moment)
{
    _cues.clear();
    const Look now = Now(moment);
    News();
    if (!std::exchange(_hasLooked, true))
        _before = now;
    const State& s = now.Player;
    const State& before = _before.Player;

    Countdown();
    Moves(s, before);
    Sliding(s, before, moment.Seconds);
    _sinceDoor += moment.Seconds;
    Items(s, before);
    Dodging(s, before);
    if (const std::int32_t place = _race.Started() ? _place.Update(moment.Rank, moment.Seconds) : 0;
        place > 0 && !s.Finished)
        moment.Rank < place ? Play(Sfx::RankUp, 0.9f, 1.15f) : Play(Sfx::RankDown, 0.9f, 0.85f);
    Hazards();
    Mishaps(s, before);
    Certainties(now.Confirmed, _before.Confirmed);
    if (moment.BridgesDown != _before.At.BridgesDown)
        Play(Sfx::BridgeCollapse);
    if (s.Finished && !before.Finished)
        Play(Sfx::Finish);
    _before = now;
    return _cues;
}

void RaceCues::Countdown()
{
    if (_race.IsPreview())
        return;
    const std::int32_t left = CeilToInt(_race.CountdownRemaining());
    if (std::exchange(_countdown, left) != left)
        Play(left > 0 ? Sfx::Countdown : Sfx::Go);
}

void RaceCues::Moves(const State& s, const State& before)
{
    const bool hasLanded = s.LandingCount > before.LandingCount; // and may have jumped again in the same frame
    if (s.JumpsUsed > (hasLanded ? 0 : before.JumpsUsed))
        Play(s.JumpsUsed == 1 ? Sfx::Jump : Sfx::DoubleJump);
    if (hasLanded)
        Landing(s);
    if (s.WaveHits == before.WaveHits)
        return;
    if (_race.Track().IsShallowPoolAt(s.X))
        Play(Sfx::Splash, 0.4f, InTurn(s.WaveHits, 1.3f, 1.38f));
    else
        Play(Sfx::WaveHit, 1, InTurn(s.WaveHits, 0.95f, 1.05f));
}

void RaceCues::Landing(const State& s)
{
    if (s.LastLanding != Core::LandingQuality::Perfect)
    {
        Play(s.LastLanding == Core::LandingQuality::Bad ? Sfx::BadLand : Sfx::Land);
        return;
    }
    Play(Sfx::PerfectLand, 1, 1 + 0.05f * static_cast<float>(std::min(s.Combo, 5)));
    if (WearsBell)
        Play(Sfx::ItemReflect, 0.45f, 1.35f);
}

// On ice it goes on for as long as the runner slides.
void RaceCues::Sliding(const State& s, const State& before, float seconds)
{
    if (!s.Sliding)
        return;
    const bool isOnIce = s.Grounded && _race.Query().IsIceAt(s.X);
    if (!before.Sliding)
    {
        isOnIce ? Play(Sfx::Slide) : Play(Sfx::Slide, 0.55f, 1.1f);
        _untilIceStep = IceStepSeconds;
    }
    if (!isOnIce || (_untilIceStep -= seconds) > 0)
        return;
    _untilIceStep = IceStepSeconds;
    Play(Sfx::Slide, 0.8f, 0.96f + 0.04f * static_cast<float>(++_iceSteps % 3));
}

void RaceCues::Items(const State& s, const State& before)
{
    if (s.ItemsPicked != before.ItemsPicked)
        Play(Sfx::Pickup);
    if (s.ItemsUsed != before.ItemsUsed)
    {
        const ItemKind item = Core::ItemSlots::UsedItem(Core::ItemSlots::Snapshot::Of(before), s);
        if (item == ItemKind::Door)
            _sinceDoor = 0;
        else if (item == ItemKind::Mirror && !before.MirrorArmed)
            Play(Sfx::MirrorGlass);
        Play(SoundOf(item));
    }
    if (before.WindPhase == 1 && s.WindPhase == 2)
        Play(Sfx::WindLaunch);
    if (s.MirrorArmed && !before.MirrorArmed)
        Play(Sfx::MirrorGlass);
    if (s.DoorsTaken > before.DoorsTaken)
    {
        if (_sinceDoor >= DoorSeconds)
            Play(Sfx::DoorIn);
        Play(Sfx::DoorOut);
    }
}

void RaceCues::Dodging(const State& s, const State& before)
{
    const bool isNew = s.ThreatTriggerTick != before.ThreatTriggerTick || s.ThreatFrom != before.ThreatFrom;
    if (isNew && s.ThreatContactTick >= 0 && s.ThreatFrom >= 0 && s.ThreatFrom != _player &&
        Core::ItemKinds::IsDodgeable(s.ThreatKind))
        Play(SoundOf(s.ThreatKind), 0.8f, 0.94f);
    if (s.Dodges == before.Dodges)
        return;
    Play(Sfx::ItemReflect, 1, s.LastDodgePerfect ? 1.2f : 1);
    if (s.LastDodgePerfect)
        Play(Sfx::PerfectLand, 1, 1.25f);
}

void RaceCues::Mishaps(const State& s, const State& before)
{
    if (Track::PitWater::Holds(s, _race.Track()) && !Track::PitWater::Holds(before, _race.Track()))
        Play(Sfx::Splash, 1, 0.9f);
    if (_playerWasHit)
        Play(Sfx::Hit);
    if (_playerWasSwapped)
        Play(Sfx::UseTransform, 1, 1.35f);
    if (s.ObstacleHits != before.ObstacleHits)
        Play(Sfx::BadLand, 1.2f, 0.85f);
    if (s.Transformation == ItemKind::None && before.Transformation != ItemKind::None)
        Play(Sfx::TransformEnd);
}

// What others cause, which online may turn out not to have been.
void RaceCues::Certainties(const State& c, const State& before)
{
    if (c.Reflects != before.Reflects)
        Play(Sfx::ItemReflect);
    if (c.ShieldAbsorbs - before.ShieldAbsorbs > c.Reflects - before.Reflects)
        Play(Sfx::ShieldPop);
    if (c.BirdHits != before.BirdHits)
        Play(Sfx::UseBirds, 0.8f, 1.2f);
    if (c.GumRemaining > 0 && before.GumRemaining <= 0)
        Play(Sfx::GumStick);
}
}
