/*
 * Runs the player's own page of the friends' sheet: their face and name, their code and ways to
 * pass it on, the bell for race invitations, and the entry for whoever invited them. BindMe()
 * wires the buttons and hides those that lead nowhere; ShowMe() then fills the page. The bell and
 * the referral row are read from the inbox and the referral service whenever they are drawn, so
 * after a change it is enough to call ShowBell() or ShowReferral() again.
 */
#include "UI/Friends/FriendsSheet.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Social/InviteProgress.h"
#include "Engine/Device/Device.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Kit/Texts/LeagueText.h"
#include "Services/Analytics.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/Backend/IReferralService.h"
#include "Services/L.h"
#include "Services/LiveConfigService.h"
#include "Services/NativeShare.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Friends/InviteCodeCard.h"
#include "UI/Friends/InviteSheet.h"
#include "UI/Friends/People.h"
#include "UI/Lobby/InviteController.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Menu/MenuContext.h"

// The page about the player, with all by which friends find them.
namespace Tornik::UI
{
using Core::Social::InviteEntrySlot;
using Services::ServiceLocator;

void FriendsSheet::BindMe()
{
    OnClick("friends-share", [this] { Share(); });
    OnClick("friends-copy", [this] { People::Copy(Context, People::MyCode()); });
    OnClick("friends-mute", [this] { ToggleBell(); });
    OnClick("friends-ref", [this] { EnterCode({}); });
    OnClick("friends-room",
            [this]
            {
                Hide();
                Context.Lobby->OpenPrivateRoom();
            });
    OnClick("friends-bring", [this] { Context.Nav.Get<InviteSheet>()->Open(); });
    // The handlers for the room, the bell and the invite sheet use their targets without a test.
    // Hiding the button when the target is absent is what keeps them from being called then.
    SetHidden("friends-room", !Context.Lobby);
    SetHidden("friends-mute", !Context.Invites);
    SetHidden("friends-bring", !Context.Nav.Get<InviteSheet>());
}

void FriendsSheet::ShowMe() const
{
    Portrait::SetFace(Find("friends-me-face"), static_cast<std::int32_t>(Services::PlayerProgress::SelectedElement()));
    SetText("friends-me-nick",
            Services::PlayerProfile::HasNick() ? Services::PlayerProfile::Nick() : L::T("Adını yaz") + " ›");
    // An empty code means the account isn't ready yet. The line under the name says so instead of
    // giving the league, and _mine gets the empty code as well.
    const std::string code = People::MyCode();
    SetText("friends-me-meta",
            code.empty() ? L::T("Hesap hazırlanıyor…") : LeagueText::Line(Services::SaveService::State().Rating));
    _mine.Show(code);
    ShowBell();
    ShowReferral();
}

// ---- The code

void FriendsSheet::Share() const
{
    const std::string code = People::MyCode();
    // Leaves before anything is logged or marked, so an attempt without a code doesn't count as
    // shared.
    if (code.empty())
    {
        Context.Toast(L::T("Hesap hazırlanıyor…"));
        return;
    }
    Services::Analytics::Log("friend_share");
    People::MarkShared();
    // When the share sheet can't be used, the bare code is copied instead, without the sentence
    // around it. MarkShared() has run by then, so this way counts too.
    if (!Services::NativeShare::Text(L::F("Moxtide'de beni ekle! Arkadaş kodum: {0}", code),
                                     L::T("Arkadaş kodunu paylaş")))
        People::Copy(Context, People::MyCode());
}

// ---- Invitations into races

void FriendsSheet::ToggleBell() const
{
    // The flag is read again after it is set, so the toast and the icon tell the new state: from
    // unmuted, the toast says the invitations are silent and the icon becomes the crossed bell.
    Context.Invites->SetMuted(!InviteController::Inbox().Muted);
    Context.Toast(L::T(InviteController::Inbox().Muted ? "Davetler sessiz" : "Davetler açık"));
    ShowBell();
}

void FriendsSheet::ShowBell() const
{
    if (auto* const icon = Find("friends-mute-icon"))
    {
        icon->SetClass("friends__icon--bell", !InviteController::Inbox().Muted);
        icon->SetClass("friends__icon--bell-off", InviteController::Inbox().Muted);
    }
}

// ---- Who has brought the player

const Core::Social::InviteState* FriendsSheet::Referral()
{
    // Gives null both without a referral service and while the service has no state yet. Otherwise
    // the pointer leads into the state the service holds, so use it at once and don't keep it.
    const auto* const referral = ServiceLocator::TryGet<Services::Backend::IReferralService>();
    return referral && referral->State() ? &*referral->State() : nullptr;
}

InviteEntrySlot FriendsSheet::EntrySlot()
{
    return Core::Social::InviteRules::EntrySlotOf(Referral());
}

void FriendsSheet::ShowReferral() const
{
    // State may be null. The Open and Invited branches below read it without a test, so
    // EntrySlotOf() may give these slots only for a state that exists, and Invited only with By
    // set.
    const InviteEntrySlot slot = EntrySlot();
    const auto* const state = Referral();
    // It keeps its place before the backend has told: no button moves away from a finger.
    const bool isOffered = ServiceLocator::TryGet<Services::Backend::IReferralService>() != nullptr;
    SetHidden("friends-ref-row", !isOffered);
    if (auto* const row = Find("friends-ref-row"))
        row->Parent()->SetClass("friends__me--ref", isOffered);
    // Open shows the button, Hidden shows neither part, and any other slot shows the information.
    // The row around them depends on the service alone.
    SetHidden("friends-ref", slot != InviteEntrySlot::Open);
    SetHidden("friends-ref-info", slot == InviteEntrySlot::Open || slot == InviteEntrySlot::Hidden);
    if (slot == InviteEntrySlot::Open)
    {
        // A gift of 50 with 3 days left reads "+50 coin · 3 gün kaldı". Without a gift the general
        // words stand in its place, and with no days left the second part is dropped together with
        // its dot.
        const std::int32_t gift = Services::LiveConfigService::Config().InviteGiftCoins;
        const std::int32_t days = Core::Social::InviteProgress::DaysLeft(*state);
        SetText("friends-ref-sub", (gift < 1 ? L::T("Hediyeyle başla") : L::F("+{0} coin", gift)) +
                                       (days > 0 ? " · " + L::F("{0} gün kaldı", days) : std::string()));
    }
    else if (slot == InviteEntrySlot::Invited && !state->By->Nick.empty())
        SetText("friends-ref-info-sub", L::F("Seni {0} davet etti", state->By->Nick));
    else
        SetText("friends-ref-info-sub", L::T("Yeni oyuncular girer, sen kodunu paylaş"));
}

void FriendsSheet::EnterCode(const std::string& code)
{
    // Without the card nothing happens and an open finder stays open. Otherwise the finders close
    // before the card opens, so that the two don't lie over each other.
    auto* const card = Context.Nav.Get<InviteCodeCard>();
    if (!card)
        return;
    CloseFinders();
    // The callback asks for the friends anew and redraws the referral row, as an entered code can
    // change both.
    card->Open(code,
               [this]
               {
                   ServiceLocator::Get<Services::Backend::IFriendsService>().Refresh();
                   ShowReferral();
               });
}
}
