#include <algorithm>
#include <array>

#include "Core/Meta/Story/ModeLocks.h"
#include "Core/Meta/Wallet/AdConsent.h"
#include "Kit/Kit.h"
#include "Kit/Texts/ClanText.h"
#include "Services/Ads/AdDevice.h"
#include "Services/Ads/IAdsService.h"
#include "Services/Analytics.h"
#include "Services/Backend/AccountDeletion.h"
#include "Services/Backend/IClanService.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Ads/AdConsentSheet.h"
#include "UI/Friends/People.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Settings/SettingsSheet.h"

namespace Tornik::UI
{
using Core::Meta::AdRegion;
using Services::ServiceLocator;
namespace AdConsent = Core::Meta::AdConsent;
namespace PlayerProfile = Services::PlayerProfile;

namespace
{
// By the levels in which the backend knows them.
constexpr std::array<std::pair<std::string_view, std::string_view>, 3> ClanNotify = {{
    {"Hepsi", "Mesajlar, randevular ve odalar"},
    {"Yalnız randevu ve etiket", "Randevu, Klan Odası ve seni etiketleyen mesaj"},
    {"Hiçbiri", "Şerit inmez, KLAN karosunda sayı çıkmaz"},
}};
}

void SettingsSheet::BindAccount()
{
    OnClick("ident-copy", [this] { People::Copy(Context, People::MyCode()); });
    OnClick("acct-delete", [this] { AskToDelete(); });
    OnClick("del-cancel", [this] { CloseCard(); });
    OnClick("del-confirm", [this] { DeleteAccount().Forget(); });
    BindClan();
}

void SettingsSheet::SetUsage(bool on)
{
    Services::PrivacySettings::SetShareUsage(on);
    Services::Analytics::Log("usage_share", {{"on", on}});
    Refresh();
}

// Yes is only said to the whole question.
void SettingsSheet::SetAdConsent(bool on)
{
    if (!on)
    {
        Services::MetaProgress::SetAdConsent(false);
        Refresh();
    }
    else if (auto* const question = Context.Nav.Get<AdConsentSheet>())
        question->Open([this](bool) { Refresh(); });
}

void SettingsSheet::SetPersonalAds(bool on)
{
    Services::MetaProgress::SetAdLimited(!on);
    Refresh();
}

void SettingsSheet::RefreshAccount()
{
    const std::string code = People::MyCode();
    SetText("ident-name", PlayerProfile::HasNick() ? PlayerProfile::Nick() : L::T("Hesap hazırlanıyor…"));
    SetText("ident-code", code.empty() ? std::string() : L::F("Arkadaş kodu {0}", code));
    _usage.Set(Services::PrivacySettings::ShareUsage());

    const auto& state = Services::SaveService::State();
    const AdRegion region = Services::AdDevice::Region();
    const auto* const ads = ServiceLocator::TryGet<Services::IAdsService>();
    const bool isOffered = ads && ads->Offered();
    SetHidden("row-adconsent", !isOffered || region != AdRegion::Turkey);
    _adConsent.Set(state.AdConsentAnswer == AdConsent::Yes);
    SetHidden("row-adpersonal", !isOffered || region == AdRegion::Europe || !AdConsent::Allows(state, region));
    _personalAds.Set(!state.AdLimited);
    RefreshClan();
}

// ---- What a clan may tell

void SettingsSheet::BindClan()
{
    OnClick("clan-open",
            [this]
            {
                RefreshClan();
                ShowCard("clan-card");
            });
    OnClick("clan-close", [this] { CloseCard(); });
    auto* const grid = Find("clan-grid");
    if (!grid)
        return;
    for (std::int32_t level = 0; level < std::ssize(ClanNotify); ++level)
    {
        const auto& [title, about] = ClanNotify[static_cast<std::size_t>(level)];
        auto* const option = grid->Add<Ui::Button>("", "set__opt set__opt--tall");
        auto* const text = Kit::Box(*option, "set__opt-text");
        Kit::Text(*text, L::T(title), "set__opt-title", true);
        Kit::Text(*text, L::T(about), "set__opt-sub");
        Kit::Box(*option, "set__opt-check");
        Kit::OnClick(*option, [this, level] { SetClanNotify(level); });
        _clanLevels.push_back(option);
    }
}

void SettingsSheet::RefreshClan() const
{
    const auto* const service = Services::ServiceLocator::TryGet<Services::Backend::IClanService>();
    const auto* const view = service ? service->Current() : nullptr;
    SetHidden("row-clan", !view || !view->V11 || !view->InClan() ||
                              !Core::Meta::ModeLocks::LeagueOpen(Services::SaveService::State()));
    const std::int32_t level = _clanWish.value_or(view ? std::clamp(view->Notify, 0, 2) : 0);
    SetText("clan-value", L::T(ClanNotify[static_cast<std::size_t>(level)].first));
    for (std::int32_t i = 0; i < std::ssize(_clanLevels); ++i)
        _clanLevels[static_cast<std::size_t>(i)]->SetClass("set__opt--on", i == level);
}

void SettingsSheet::SetClanNotify(std::int32_t level)
{
    const auto* const service = ServiceLocator::TryGet<Services::Backend::IClanService>();
    if (!service || !service->Current() || _clanWish.value_or(service->Current()->Notify) == level)
        return CloseCard();
    const bool isFirst = !_clanWish;
    _clanWish = level;
    RefreshClan();
    if (isFirst)
        SendClanWish();
}

// One at a time: answers may overtake each other, and the last press counts.
void SettingsSheet::SendClanWish()
{
    ServiceLocator::Get<Services::Backend::IClanService>().Prefs(
        *_clanWish,
        [this, sheet = Ref<Ui::Element>(SheetElement()), sent = *_clanWish](const Core::Clan::ClanReply& reply)
        {
            if (!sheet)
                return;
            if (reply.Ok && _clanWish != sent)
                return SendClanWish();
            _clanWish.reset();
            RefreshClan();
            if (IsOpen() && !reply.Ok)
                Context.Toast(ClanText::Why(reply.Why, reply.LeftMs));
            if (!Find("clan-card")->HasClass("hidden")) // the player may be at another one by now
                CloseCard();
        });
}

// ---- The end of an account

void SettingsSheet::AskToDelete() const
{
    const std::string nick = PlayerProfile::HasNick() ? PlayerProfile::Nick() : std::string();
    const std::string code = People::MyCode();
    ShowText("del-who", code.empty()   ? nick
                        : nick.empty() ? L::F("Arkadaş kodu {0}", code)
                                       : L::F("{0} · arkadaş kodu {1}", nick, code));
    ShowDeletion(false, {});
    ShowCard("del-card");
}

void SettingsSheet::ShowDeletion(bool isRunning, std::string_view status) const
{
    SetText("del-confirm", L::T(isRunning ? "SİLİNİYOR…" : "HESABIMI SİL"));
    for (const auto answer : {"del-confirm", "del-cancel"})
        if (auto* const button = Find(answer))
            button->SetEnabled(!isRunning);
    ShowText("del-status", status);
}

Task<> SettingsSheet::DeleteAccount() const
{
    using Services::Backend::AccountDeletion;
    if (AccountDeletion::Running)
        co_return;
    const Ref<Ui::Element> sheet(SheetElement()); // another menu may take this one's place meanwhile
    ShowDeletion(true, {});
    const AccountDeletion::Result result = co_await AccountDeletion::RunAsync();
    if (result == AccountDeletion::Result::Deleted)
        s_lastTab = General; // for whoever comes next
    else if (sheet)
        ShowDeletion(false, L::T(result == AccountDeletion::Result::Offline
                                     ? "İnternet yok: hesabın silinmedi. Bağlanınca yeniden dene."
                                     : "Silinemedi, hesabın duruyor. Biraz sonra yeniden dene."));
}
}
