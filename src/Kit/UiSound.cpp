#include "Kit/UiSound.h"

#include "Services/Audio/AudioDirector.h"
#include "Services/ServiceLocator.h"

namespace Tornik::UI::UiSound
{
using Services::ServiceLocator;
using Services::Audio::AudioDirector;

void Play(Services::Audio::SfxKind kind, float volume, float pitch)
{
    if (auto* const sound = ServiceLocator::TryGet<AudioDirector>())
        sound->PlayUi(kind, volume, pitch);
}

void Click()
{
    Play(Services::Audio::SfxKind::Click);
}

void Reward()
{
    Play(Services::Audio::SfxKind::CoinTick, 0.7f, 1.1f);
}

void Voice(MenuVoice voice)
{
    if (auto* const sound = ServiceLocator::TryGet<AudioDirector>())
        sound->PlayMenuVoice(static_cast<std::int32_t>(voice));
}
}
