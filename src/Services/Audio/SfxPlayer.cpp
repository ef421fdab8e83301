#include "Services/Audio/SfxPlayer.h"

#include <algorithm>

#include "Services/Audio/ProceduralSfx.h"
#include "Services/Audio/SfxPlaces.h"

namespace Tornik::Services::Audio
{
namespace
{
constexpr float VolumeWithoutBank = 0.6f;

// A list that is too short repeats its last one.
ClipPtr At(const ClipList& variants, std::int32_t index)
{
    const auto last = static_cast<std::int32_t>(variants.size()) - 1;
    return last < 0 ? nullptr : variants[static_cast<std::size_t>(std::clamp(index, 0, last))];
}
}

void SfxPlayer::SetSoundsInPause(bool sounds)
{
    for (AudioSource& source : _pool)
        source.SetSoundsInPause(sounds);
}

void SfxPlayer::SetBiomeOverrides(ClipList land, ClipPtr slide, ClipPtr waveHit)
{
    _land = std::move(land);
    _slide = std::move(slide);
    _waveHit = std::move(waveHit);
}

void SfxPlayer::PlayVariant(SfxKind kind, std::int32_t variant, float volumeScale, float pitch)
{
    PlayClip(Clip(kind, variant), volumeScale, pitch);
}

void SfxPlayer::PlayClip(const ClipPtr& clip, float volumeScale, float pitch)
{
    if (!clip)
        return;
    AudioSource& source = _pool[_next];
    _next = (_next + 1) % PoolSize;
    source.SetPitch(pitch);
    source.PlayOneShot(clip, (_bank ? _bank->SfxVolume : VolumeWithoutBank) * Volume * UserVolume * volumeScale);
}

ClipPtr SfxPlayer::Clip(SfxKind kind, std::int32_t variant)
{
    if (static_cast<std::size_t>(kind) >= SfxKindCount)
        return nullptr;
    ClipPtr clip = _bank ? FromBank(kind, variant) : nullptr;
    return clip ? clip : ProceduralSfx::Get(kind);
}

ClipPtr SfxPlayer::FromBank(SfxKind kind, std::int32_t variant)
{
    if (kind == SfxKind::Land && !_land.empty())
        return Pick(_land);
    if (kind == SfxKind::Slide && _slide)
        return _slide;
    if (kind == SfxKind::WaveHit && _waveHit)
        return _waveHit;

    const SfxPlaces& places = SfxPlaces::All()[static_cast<std::size_t>(kind)];
    if (places.ByVariant)
        if (ClipPtr clip = At(_bank.get()->*places.ByVariant, variant))
            return clip;
    for (const auto place : {places.First, places.Second, places.Third})
        if (place && _bank.get()->*place)
            return _bank.get()->*place;
    return places.AnyOf ? Pick(_bank.get()->*places.AnyOf) : _bank->BlueItem(kind);
}

ClipPtr SfxPlayer::Pick(const ClipList& variants)
{
    return variants.empty() ? nullptr : variants[_random.NextUInt() % variants.size()];
}
}
