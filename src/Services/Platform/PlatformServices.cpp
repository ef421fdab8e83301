#include "Services/Platform/PlatformServices.h"

#include "Services/GameLog.h"
#include "Services/Social/SocialServices.h"

namespace Tornik::Services::Platform
{
void PlatformServices::Register(const PlatformSettings&)
{
    // This build speaks no backend's protocol yet: it plays offline and says so.
    GameLog::Warn("Platform: bu surumde sunucu baglantisi yok, yerel servisler kullaniliyor");
    Social::SocialServices::RegisterLocal();
}
}
