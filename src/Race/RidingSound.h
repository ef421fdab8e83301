#pragma once

#include <cstdint>
#include <string_view>

#include "Engine/Audio/AudioSource.h"
#include "Services/Audio/SoundBank.h"

namespace Tornik::Race
{
// What the player's vehicle sounds like while it is ridden: faster is higher.
class RidingSound
{
public:
    enum class Kind : std::uint8_t // by place in the sound bank
    {
        Wheels,
        Engine,
        Jet,
        Water,
        Legs,
        Rails
    };
    [[nodiscard]] static Kind Of(std::string_view vehicle);

    explicit RidingSound(const Services::Audio::SoundBank& bank) : _bank(bank) {}

    // Nothing is ridden without a vehicle's id. Speed is metres a second.
    void Step(std::string_view vehicle, float speed, float dt);

private:
    const Services::Audio::SoundBank& _bank;
    AudioSource _source;
};
}
