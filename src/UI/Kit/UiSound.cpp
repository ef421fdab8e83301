/*
 * Plays clicks and voices of the menu through the audio director. Without a registered director
 * the calls do nothing, so callers needn't ask first.
 */
#include "UI/Kit/UiSound.h"

#include "Services/Audio/AudioDirector.h"
#include "Services/ServiceLocator.h"

namespace Tornik::UI::UiSound
{
using Services::ServiceLocator;
using Services::Audio::AudioDirector;

void Click()
{
    if (auto* const sound = ServiceLocator::TryGet<AudioDirector>())
        sound->PlayUi(Services::Audio::SfxKind::Click);
}

void Voice(MenuVoice voice)
{
    if (auto* const sound = ServiceLocator::TryGet<AudioDirector>())
        sound->PlayMenuVoice(static_cast<std::int32_t>(voice));
}
}
