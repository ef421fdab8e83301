#pragma once

#include <optional>

#include "Engine/Scene/Component.h"
#include "Race/RaceCues.h"

namespace Tornik::Services::Audio
{
class AudioDirector;
class SfxPlayer;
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
    [[nodiscard]] bool IsFinal() const;

    const RaceController& _race;
    Services::Audio::SfxPlayer& _sounds;
    std::optional<RaceCues> _cues;
    bool _isFinal = false;
};
}
