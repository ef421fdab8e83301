/*
 * Registers the local services under the interfaces by which the rest of the game asks for them,
 * so callers needn't know that there is no backend. BootEntry calls it instead of
 * PlatformServices::Register, when the settings name no backend.
 */
#include "Services/Backend/SocialServices.h"

#include "Base/Build.h"
#include "Services/Ads/NoAds.h"
#include "Services/Backend/LocalAccountService.h"
#include "Services/Backend/LocalCups.h"
#include "Services/Backend/LocalFriendsService.h"
#include "Services/Backend/LocalInviteService.h"
#include "Services/Backend/LocalWalletService.h"
#include "Services/ServiceLocator.h"

namespace Tornik::Services::Backend
{
void SocialServices::RegisterLocal()
{
    const auto account = std::make_shared<LocalAccountService>();
    // Comes before the registration, so whoever fetches the account gets one already told to sign
    // in.
    account->SignIn();
    ServiceLocator::Register<IAccountService>(account);
    ServiceLocator::Register<IFriendsService>(std::make_shared<LocalFriendsService>(IsDevelopmentBuild()));
    ServiceLocator::Register<IInviteService>(std::make_shared<LocalInviteService>());
    ServiceLocator::Register<ICupService>(std::make_shared<LocalCupService>());
    ServiceLocator::Register<IEliteService>(std::make_shared<LocalEliteService>());
    ServiceLocator::Register<IWalletService>(std::make_shared<LocalWalletService>());
    ServiceLocator::Register<IAdsService>(std::make_shared<NoAdsService>());
}
}
