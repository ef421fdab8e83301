/*
 * Declares the component that plays a race's cues, rides, coach and music, and holds what it must
 * remember between frames.
 */
#pragma once

#include <optional>
#include <vector>

#include "Base/Event.h"
#include "Engine/Math/Vectors.h"
#include "Engine/Scene/Component.h"
#include "Race/RaceCues.h"
#include "Race/RidingSound.h"

namespace Tornik::Services::Audio
{
class AudioDirector;
class SfxPlayer;
}

namespace Tornik::Runner
{
class RunnerView;
}

namespace Tornik::Race
{
class RaceController;

// Lets the race be heard.
class RaceAudio final : public Component
{
public:
    RaceAudio(const RaceController& race, Services::Audio::SfxPlayer& sounds) : _race(race), _sounds(sounds) {}

    void Started() override;
    void Frame() override;

private:
    void LeadMusic(Services::Audio::AudioDirector& director);
    void ListenToRides();
    void HearRide(Services::Audio::SfxKind kind, const Runner::RunnerView& by, Vec3 at);
    void HearCoach();
    void HearOwnRide();

    // Held by reference, as is the player of sounds: both must outlive this component.
    const RaceController& _race;
    Services::Audio::SfxPlayer& _sounds;
    std::optional<RaceCues> _cues;
    // The handlers behind these point back to this component, so they mustn't outlive it.
    std::vector<Subscription> _rides;
    const std::shared_ptr<const Services::Audio::SoundBank> _bank = Services::Audio::SoundBank::OfTheGame();
    // Built from the bank, so it must stay declared after _bank: members are initialised in that
    // order.
    RidingSound _riding{*_bank};
    int _lesson = -1; // that the coach asks for, as of the last frame
};
}
