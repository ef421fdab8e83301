#include "UI/Menu/MainMenuScreen.h"
#include "Core/Net/RoomWire.h"
#include "Core/Social/InviteRules.h"
#include "Services/Ads/IAdsService.h"
#include "Services/Analytics.h"
#include "Services/Backend/ICloudSaveStore.h"
#include "Services/Backend/INickRegistry.h"
#include "Services/Backend/IOpsService.h"
#include "Services/Backend/IReferralService.h"
#include "Services/Backend/NickRegistryBase.h"
#include "Services/BuildStamp.h"
#include "Services/Diag/FieldReports.h"
#include "Services/GameSession.h"
#include "Services/L.h"
#include "Services/NewsService.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/Save/CloudSave.h"
#include "Services/ServiceLocator.h"
#include "UI/Ads/TestAdOverlay.h"
#include "UI/Film/IntroCinematic.h"
#include "UI/Lobby/RoomText.h"
#include "UI/Profile/NickSheet.h"
#include "UI/System/CloudChoiceSheet.h"
#include "UI/System/UpdateSheet.h"

// What the backend has to say to whoever is in the menu.
namespace Tornik::UI
{
using namespace Services;

namespace
{
constexpr std::int64_t NewsGapMs = 2600;
}

void MainMenuScreen::FollowBackend()
{
    if (auto* const names = ServiceLocator::TryGet<Backend::INickRegistry>())
        _subscriptions.push_back(names->Taken().Subscribe(
            [this](const std::string&)
            {
                if (_context.Sight.IsSeen()) // else as soon as it is
                    _context.Nav.Get<NickSheet>()->OpenTaken();
            }));

    // The whole menu shows the save that is gone, or asks about that of another account.
    const auto beginAnew = [this] { _mustReload = true; };
    _subscriptions.push_back(Save::CloudSave::StateReplaced().Subscribe(beginAnew));
    if (auto* const saves = ServiceLocator::TryGet<Backend::ICloudSaveStore>())
        _subscriptions.push_back(saves->AccountChanged().Subscribe(beginAnew));
    _subscriptions.push_back(
        Save::CloudSave::ConflictFound().Subscribe([this](const Save::CloudConflict&) { AskWhatComesFirst(); }));
    auto* const cloud = Save::CloudSave::Instance();
    if (cloud && cloud->ConsumeRestoredNotice())
        _context.Toast(PlayerProfile::HasNick()
                           ? L::F("Tekrar hoş geldin, {0}! İlerlemen geri yüklendi.", PlayerProfile::Nick())
                           : L::T("İlerlemen buluttan geri yüklendi"));

    _ad = TestAdOverlay::Over(*_context.Root);
    if (auto* const ads = ServiceLocator::TryGet<IAdsService>())
    {
        _subscriptions.push_back(ads->Changed().Subscribe([this] { _home->RefreshDailyChip(); }));
        ads->Refresh();
    }

    _ops = std::make_unique<OpsCard>(*_context.Root);
    _context.Ops = _ops.get();
    _subscriptions.push_back(_context.Nav.SheetOpened.Subscribe([this](MenuSheet&) { AskWhatComesFirst(); }));
    if (auto* const ops = ServiceLocator::TryGet<Backend::IOpsService>())
    {
        _subscriptions.push_back(ops->Changed().Subscribe(
            [this]
            {
                if (!AskWhatComesFirst() && std::exchange(_isHeldUp, false))
                    AfterIntro();
            }));
        ops->RefreshIfStale();
    }
    Core::Net::RoomWire::Platform = Backend::OpsPlatform::Current;
    Core::Net::RoomWire::Build = BuildStamp{}.Stamp;
    Diag::FieldReports::SetBuild(BuildStamp{}.Stamp);
    if (auto* const news = ServiceLocator::TryGet<NewsService>())
        news->SetBuild(BuildStamp{}.Stamp);

    _subscriptions.push_back(MetaProgress::LeaguePenaltyNoticed().Subscribe(
        [this] { _context.Toast(RoomText::RaceExit({}, MetaProgress::TakePenaltyNotice())); }));
    if (auto* const referral = ServiceLocator::TryGet<Backend::IReferralService>())
    {
        _subscriptions.push_back(referral->Changed().Subscribe([this] { TellInviteNews(); }));
        if (GameSession::Current().OnlineRace) // a friend may have earned something by it
            referral->Refresh();
        _subscriptions.push_back(_context.Sight.Whenever([this] { TellInviteNews(); }));
    }
}

// What friends who were brought have earned, one after the other.
void MainMenuScreen::TellInviteNews()
{
    auto* const referral = ServiceLocator::TryGet<Backend::IReferralService>();
    if (!referral || !referral->State() || !referral->HasNews() || !_context.Sight.IsSeen())
        return;
    namespace Rules = Core::Social::InviteRules;
    std::int64_t at = 0;
    const auto news = referral->TakeNews();
    for (const auto& item : news)
    {
        _context.Root->After(
            at, [this, text = L::F(Rules::NewsText(item), Rules::NickOf(*referral->State(), item.Other), item.Coins)]
            { _context.Toast(text); });
        at += NewsGapMs;
    }
    Analytics::Log("invite_news", {{"n", static_cast<std::int32_t>(news.size())}});
    _home->RefreshWallet();
}

// Neither may lie below what has opened before or meanwhile, such as the map that a race ends on.
bool MainMenuScreen::AskWhatComesFirst()
{
    const bool mustUpdate = ShowOps();
    if (!mustUpdate)
        AskForSave();
    return mustUpdate;
}

bool MainMenuScreen::ShowOps()
{
    auto* const ops = ServiceLocator::TryGet<Backend::IOpsService>();
    if (!ops || !ops->State() || IntroCinematic::Playing())
        return false;
    auto& update = *_context.Nav.Get<UpdateSheet>();
    const std::string& shop = Backend::OpsPlatform::Current;
    const std::string build = BuildStamp{}.Stamp;
    if (Core::Meta::OpsRules::UpdateRequired(*ops->State(), shop, build))
    {
        _ops->Hide();
        update.Open(Core::Meta::OpsRules::StoreUrl(*ops->State(), shop), build);
        return true;
    }
    if (update.IsOpen())
        update.Hide();
    _ops->Show(*ops->State(), [ops] { return ops->ServerNow(); });
    return false;
}

// Two saves went on: nothing synchronises until the player has chosen.
void MainMenuScreen::AskForSave()
{
    auto* const cloud = Save::CloudSave::Instance();
    auto& question = *_context.Nav.Get<CloudChoiceSheet>();
    if (!cloud || !cloud->Pending() || _context.Nav.Top() == &question ||
        IntroCinematic::Playing()) // after which it is asked again
        return;
    question.Open(*cloud->Pending(),
                  [](bool keepCloud)
                  {
                      if (auto* const now = Save::CloudSave::Instance())
                          now->Resolve(keepCloud);
                  });
}
}
