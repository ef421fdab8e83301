#include "Services/Social/SocialServices.h"

#include "Base/Build.h"
#include "Services/ServiceLocator.h"
#include "Services/Social/LocalFriendsService.h"
#include "Services/Social/LocalInviteService.h"

namespace Tornik::Services::Social
{
void SocialServices::RegisterLocal()
{
    ServiceLocator::Register<IFriendsService>(std::make_shared<LocalFriendsService>(IsDevelopmentBuild()));
    ServiceLocator::Register<IInviteService>(std::make_shared<LocalInviteService>());
}
}
