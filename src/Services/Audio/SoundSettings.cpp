#include "Services/Audio/SoundSettings.h"

#include "Services/SaveService.h"

namespace Tornik::Services::Audio
{
void SoundSettings::Load()
{
    SaveService::Load();
}
}
