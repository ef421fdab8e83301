#pragma once

#include <array>
#include <cstdint>

#include "Core/Race/DeterministicRandom.h"
#include "Engine/Audio/AudioSource.h"
#include "Engine/Scene/Component.h"
#include "Services/Audio/SoundBank.h"

namespace Tornik::Services::Audio
{
// Plays short sounds by their kind. There is a sound for every kind, even without a bank.
class SfxPlayer final : public Component
{
public:
    static constexpr std::size_t PoolSize = 4;

    explicit SfxPlayer(std::shared_ptr<const SoundBank> bank) : _bank(std::move(bank)) {}

    static inline float UserVolume = 1; // the player's setting, for all that sounds
    float Volume = 1;                   // of this one

    void SetSoundsInPause(bool sounds);

    // What a world has instead of the bank's: no clips leave those.
    void SetBiomeOverrides(ClipList land, ClipPtr slide, ClipPtr waveHit);

    // A pitch bends what still sounds on the same one of the four sources too.
    void Play(SfxKind kind, float volumeScale = 1, float pitch = 1) { PlayVariant(kind, 0, volumeScale, pitch); }
    void PlayVariant(SfxKind kind, std::int32_t variant, float volumeScale = 1, float pitch = 1);
    void PlayClip(const ClipPtr& clip, float volumeScale = 1, float pitch = 1);

    [[nodiscard]] ClipPtr Clip(SfxKind kind, std::int32_t variant); // none only for what is no kind

private:
    [[nodiscard]] ClipPtr FromBank(SfxKind kind, std::int32_t variant);
    [[nodiscard]] ClipPtr Pick(const ClipList& variants);

    std::shared_ptr<const SoundBank> _bank;
    std::array<AudioSource, PoolSize> _pool;
    std::size_t _next = 0;
    Core::DeterministicRandom _random{0};
    ClipList _land;
    ClipPtr _slide, _waveHit;
};
}
