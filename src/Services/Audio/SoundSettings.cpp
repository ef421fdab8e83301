#include "Services/Audio/SoundSettings.h"

#include "Engine/Math/Vectors.h"
#include "Services/Audio/AudioDirector.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"

namespace Tornik::Services::Audio
{
namespace
{
void SetVolume(float& saved, float volume)
{
    saved = Clamp01(volume);
    SaveService::MarkDirty();
    SoundSettings::Apply();
}
}

void SoundSettings::Load()
{
    SaveService::Load();
}

void SoundSettings::Apply()
{
    if (auto* const director = ServiceLocator::TryGet<AudioDirector>())
        director->ApplyUserVolumes(Sfx(), Music());
}

float SoundSettings::Sfx()
{
    return SaveService::State().Sfx;
}
void SoundSettings::SetSfx(float volume)
{
    SetVolume(SaveService::State().Sfx, volume);
}

float SoundSettings::Music()
{
    return SaveService::State().Music;
}
void SoundSettings::SetMusic(float volume)
{
    SetVolume(SaveService::State().Music, volume);
}

bool SoundSettings::Haptics()
{
    return SaveService::State().Haptics;
}
void SoundSettings::SetHaptics(bool on)
{
    SaveService::State().Haptics = on;
    SaveService::Save();
}

HapticStrength SoundSettings::HapticStrength()
{
    const std::int32_t saved = SaveService::State().HapticStrength;
    return saved == 0 || saved == 1 ? static_cast<Audio::HapticStrength>(saved) : Audio::HapticStrength::Strong;
}
void SoundSettings::SetHapticStrength(Audio::HapticStrength strength)
{
    SaveService::State().HapticStrength = static_cast<std::int32_t>(strength);
    SaveService::Save();
}
}
