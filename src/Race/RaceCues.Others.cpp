#include <cmath>
#include <optional>

#include "Core/Items/ItemKinds.h"
#include "Core/Race/IConfirmedView.h"
#include "Engine/Math/Vectors.h"
#include "Race/RaceCues.h"

namespace Tornik::Race
{
using Core::HazardKind;
using Core::ItemKind;

namespace
{
constexpr float RunnerRange = 40; // metres
constexpr float Unheard = 0.05f;  // not worth a source

// What a hazard sounds like, and when.
struct HazardSound
{
    Services::Audio::SfxKind Sound;
    bool OnLanding; // else when it begins
    float Volume = 1;
    float Pitch = 1;
    float PitchStep = 0; // from one hazard to the next, up to so many
    int PitchSteps = 1;
};
constexpr std::optional<HazardSound> SoundOf(HazardKind hazard)
{
    using enum HazardKind;
    using enum Services::Audio::SfxKind;
    switch (hazard)
    {
    case Boulder:
        return HazardSound{RockThud, true};
    case LavaBomb:
        return HazardSound{RockThud, true, 1, 0.9f};
    case Avalanche:
        return HazardSound{Rumble, false};
    case Coconut:
        return HazardSound{CoconutKnock, true, 0.8f, 1, 0.06f, 3};
    case Geyser:
        return HazardSound{GeyserHiss, false, 1, 0.95f, 0.1f, 2};
    case Saw:
    case Icicle:
    case Crab:
    case Tram:
    case TramOncoming:
    case SulfurVent:
    case LavaFall:
        break;
    }
    return {};
}
}

const Core::RunnerState& RaceCues::StateOf(std::int32_t runner) const
{
    return _race.StateOf(runner);
}

std::int32_t RaceCues::ElementOf(std::int32_t runner) const
{
    const auto index = static_cast<std::size_t>(runner);
    return index < _elements.size() ? static_cast<std::int32_t>(_elements[index]) : 0;
}

float RaceCues::Nearness(std::int32_t runner) const
{
    return Clamp01(1 - std::abs(StateOf(runner).X - StateOf(_player).X) / RunnerRange);
}

void RaceCues::PlayIfHeard(Sfx kind, float volume, float pitch, std::int32_t variant)
{
    if (volume > Unheard)
        Play(kind, volume, pitch, variant);
}

void RaceCues::News()
{
    using Kind = Core::RaceEvent::Kind;
    _playerWasHit = _playerWasSwapped = false;
    for (const Core::RaceEvent& event : _confirmed.Events().Since(_heard))
    {
        if (event.What == Kind::SetBack)
        {
            _hasLooked = false;
            _place = {};
        }
        else if (event.What == Kind::Skill)
            Ability(event.Runner, event.State.LastAbilityTier == Core::ItemKinds::SuperTier);
        else if (event.What == Kind::Hit)
            Hit(event.Runner, event.State);
        _playerWasSwapped |= event.What == Kind::Swap && event.Runner == _player;
    }
}

void RaceCues::Ability(std::int32_t user, bool isSuper)
{
    const float volume = user == _player                                ? 1
                         : _race.Items().IsPendingTarget(user, _player) ? 0.9f
                                                                        : 0.7f * Nearness(user);
    PlayIfHeard(isSuper ? Sfx::AbilitySupernova : Sfx::AbilityNova, volume, 1, ElementOf(user));
}

void RaceCues::Hit(std::int32_t victim, const State& hit)
{
    _playerWasHit |= victim == _player;
    if (hit.LastHitFrom < 0)
        return;
    if (hit.LastHitBy == ItemKind::Saw)
        PlayIfHeard(Sfx::TopacKnock, victim == _player            ? 1
                                     : hit.LastHitFrom == _player ? 0.9f
                                                                  : 0.7f * Nearness(victim));
    else if (Core::ItemKinds::IsSkill(hit.LastHitBy))
        SkillHit(victim, hit);
}

void RaceCues::SkillHit(std::int32_t victim, const State& hit)
{
    const std::int32_t element = ElementOf(hit.LastHitFrom);
    if (victim == _player)
    {
        Play(Sfx::ElementHit, 1, 0.95f, element);
        Play(Sfx::ElementAtmo, 1, 0.9f, element);
        return;
    }
    const float volume = 0.6f * Nearness(victim);
    PlayIfHeard(Sfx::ElementHit, volume, 1.05f, element);
    if (volume > Unheard && hit.LastHitBy == ItemKind::Supernova)
        Play(Sfx::ElementAtmo, 0.7f, 0.9f, element);
}

void RaceCues::Hazards()
{
    const auto& hazards = _race.Track().Hazards();
    if (hazards.empty())
        return;
    _hazards.Observe(_race);
    for (int i = 0; i < static_cast<int>(hazards.size()); ++i)
    {
        const Core::HazardSpan& hazard = hazards[static_cast<std::size_t>(i)];
        const float distance = std::abs(hazard.X - StateOf(_player).X);
        if (distance > HearRange)
            continue;
        const auto sound = SoundOf(hazard.Kind);
        if (sound && (sound->OnLanding ? _hazards.Landed(i) : _hazards.Started(i)))
            Play(sound->Sound, sound->Volume * (0.1f + 0.9f * (1 - distance / HearRange)),
                 sound->Pitch + sound->PitchStep * static_cast<float>(i % sound->PitchSteps));
    }
}
}
