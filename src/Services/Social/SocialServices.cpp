#include "Services/Social/SocialServices.h"

#include "Base/Build.h"
#include "Services/Ads/NoAds.h"
#include "Services/Platform/LocalAccountService.h"
#include "Services/Platform/LocalCups.h"
#include "Services/ServiceLocator.h"
#include "Services/Social/LocalFriendsService.h"
#include "Services/Social/LocalInviteService.h"
#include "Services/Wallet/LocalWalletService.h"

namespace Tornik::Services::Social
{
void SocialServices::RegisterLocal()
{
    const auto account = std::make_shared<Platform::LocalAccountService>();
    account->SignIn();
    ServiceLocator::Register<Platform::IAccountService>(account);
    ServiceLocator::Register<IFriendsService>(std::make_shared<LocalFriendsService>(IsDevelopmentBuild()));
    ServiceLocator::Register<IInviteService>(std::make_shared<LocalInviteService>());
    ServiceLocator::Register<Platform::ICupService>(std::make_shared<Platform::LocalCupService>());
    ServiceLocator::Register<Platform::IEliteService>(std::make_shared<Platform::LocalEliteService>());
    ServiceLocator::Register<IWalletService>(std::make_shared<LocalWalletService>());
    ServiceLocator::Register<IAdsService>(std::make_shared<NoAdsService>());
}
}
