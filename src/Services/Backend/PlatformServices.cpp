/*
 * Builds the online services around one session, registers them and ties them to the events that
 * drive them. Put creates each service, and later ones receive the earlier ones they need, so the
 * order of the lines counts. Going online, a changed account and a return to the app each set off
 * the pending nickname and a wallet sync. Signing in comes after the account handler is in place,
 * so that its outcome finds a listener.
 */
#include "Services/Backend/PlatformServices.h"

#include "Base/Files.h"
#include "Engine/Device/Device.h"
#include "Services/Ads/AdsService.h"
#include "Services/Ads/NoAds.h"
#include "Services/Ads/TestAdProvider.h"
#include "Services/AppLifecycle.h"
#include "Services/Backend/GameServerSession.h"
#include "Services/Backend/InstallId.h"
#include "Services/Backend/NakamaAccountService.h"
#include "Services/Backend/NakamaClanService.h"
#include "Services/Backend/NakamaCloudSaveStore.h"
#include "Services/Backend/NakamaCupService.h"
#include "Services/Backend/NakamaEliteService.h"
#include "Services/Backend/NakamaFriendsService.h"
#include "Services/Backend/NakamaInviteService.h"
#include "Services/Backend/NakamaNickRegistry.h"
#include "Services/Backend/NakamaOps.h"
#include "Services/Backend/NakamaReferralService.h"
#include "Services/Backend/NakamaRoom.h"
#include "Services/Backend/NakamaTelemetry.h"
#include "Services/Backend/NakamaWallet.h"
#include "Services/Backend/PlatformSocial.h"
#include "Services/NewsService.h"
#include "Services/Save/CloudSave.h"
#include "Services/ServiceLocator.h"
#include "Services/TryOrWarn.h"

namespace Tornik::Services::Backend
{

namespace
{
// Registers the service under its interface but returns the concrete type. Register needs that for
// calls such as RetrySoon, which INickRegistry doesn't get from NickRegistryBase as an override.
template <typename Interface, typename Service, typename... Arguments>
std::shared_ptr<Service> Put(Arguments&&... arguments)
{
    auto service = std::make_shared<Service>(std::forward<Arguments>(arguments)...);
    ServiceLocator::Register<Interface>(service);
    return service;
}
}

void PlatformServices::Register(const PlatformSettings& settings)
{
    ForgetFirebaseAccount();
    const auto session = Put<PlatformSession, GameServerSession>(settings);
    const auto account = Put<IAccountService, NakamaAccountService>(session);
    const auto nicks = Put<INickRegistry, NakamaNickRegistry>(session);
    Put<ICloudSaveStore, NakamaCloudSaveStore>(session);
    const auto friends = Put<IFriendsService, NakamaFriendsService>(session);
    const auto invites = Put<IInviteService, NakamaInviteService>(session, friends);
    Put<ICupService, NakamaCupService>(session);
    Put<IEliteService, NakamaEliteService>(session);
    Put<ITelemetryTransport, NakamaTelemetry>(session);
    Put<IOpsService, NakamaOps>(session);
    Put<NewsService, NewsService>(session);
    const auto wallet = Put<IWalletService, NakamaWallet>(session);
    const auto referral = Put<IReferralService, NakamaReferralService>(session, friends, InstallId::Trace(), wallet);
    // The wallet serves here a second time, as NakamaWallet is an IAdsBackend too.
    const auto ads = Put<IAdsService, AdsService>(wallet, LiveAds(settings), std::make_shared<TestAdProvider>());
    // One socket and one feed for all: PlatformSocial, the room channel and, for the feed, the
    // clans share them, so they are made before any of these.
    const auto socket = std::make_shared<GameServerSocket>();
    const auto feed = std::make_shared<SocialFeed>();
    PlatformSocial::Launch({.Session = session,
                            .Socket = socket,
                            .Feed = feed,
                            .Friends = friends,
                            .Invites = invites,
                            .Online = [nicks, wallet]
                            {
                                // A new connection lifts the pause after an Unknown, which would
                                // otherwise hold SyncPending back for up to ten minutes. It has to
                                // come before that call.
                                nicks->RetrySoon();
                                nicks->EnsureClaimed().Forget();
                                nicks->SyncPending().Forget();
                                wallet->Sync();
                                if (auto* const cloud = Save::CloudSave::Instance())
                                    cloud->Connected();
                            }});
    Put<Net::IRoomChannel, NakamaRoom>(session, socket, feed);
    Put<IClanService, NakamaClanService>(session, feed);

    // The handler copies the shared pointers that it uses. The account isn't among them, so its
    // own event doesn't keep it alive.
    account->Changed()
        .Subscribe(
            [=]
            {
                // Empty when no account is there. Ads then don't start, while the referral service
                // is told of the empty id as well.
                const std::string user = session->UserId();
                nicks->EnsureClaimed().Forget();
                nicks->SyncPending().Forget();
                wallet->Sync();
                if (!user.empty())
                    ads->Start(user);
                referral->OnAccount(user);
            })
        .Keep();
    account->SignIn();
    AppLifecycle::PauseChanged()
        .Subscribe(
            [weakNicks = std::weak_ptr(nicks), weakWallet = std::weak_ptr(wallet)](bool paused)
            {
                const auto heldNicks = weakNicks.lock();
                const auto heldWallet = weakWallet.lock();
                if (paused || !heldNicks || !heldWallet)
                    return;
                heldNicks->SyncPending().Forget();
                heldWallet->Sync();
            })
        .Keep();
}

// A file that can't be deleted leads to a warning and doesn't stop the registration.
void PlatformServices::ForgetFirebaseAccount()
{
    TryOrWarn("Platform: eski Firebase hesap dosyasi silinemedi",
              [&] { Files::Delete(Device::DataFile("account.json")); });
}

// Whatever the settings, the live side gets the provider without ads, and AdsService receives the
// test provider separately.
std::shared_ptr<IAdProvider> PlatformServices::LiveAds(const PlatformSettings&)
{
    return std::make_shared<NoAdProvider>();
}
}
