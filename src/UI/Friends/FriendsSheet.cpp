#include "UI/Friends/FriendsSheet.h"

#include "Kit/Kit.h"
#include "Kit/UiSound.h"
#include "Services/Analytics.h"
#include "Services/Backend/IAccountService.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/Backend/IReferralService.h"
#include "Services/Backend/IWalletService.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/ServiceLocator.h"
#include "UI/Lobby/InviteController.h"
#include "UI/Lobby/PlayerCardSheet.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Profile/NickSheet.h"

namespace Tornik::UI
{
using Services::ServiceLocator;
using Services::Backend::IFriendsService;

FriendsSheet::FriendsSheet(MenuContext& context)
    : MenuSheet(context, "friends-sheet"), _mine(Find("friends-code")),
      _list(context, *context.Root, {.Share = [this] { Share(); }, .FindByCode = [this] { FindCode(); }}),
      _byCode(context, *context.Root,
              {.IsNew = [] { return EntrySlot() == Core::Social::InviteEntrySlot::Open; },
               .Invited = [this](const std::string& code) { EnterCode(code); },
               .Asked =
                   [this]
               {
                   CloseFinders();
                   _list.Show(FriendsList::Tab::Requests);
               }}),
      _byName(context, *context.Root, [] { return EntrySlot() == Core::Social::InviteEntrySlot::Open; })
{
    if (!SheetElement())
        return;
    BindBack("friends-close");
    for (const char* const close : {"friends-kp-close", "friends-search-close"})
        OnClick(close, [this] { CloseFinders(); });
    OnClick("friends-bycode", [this] { FindCode(); });
    OnClick("friends-byname", [this] { FindName(); });
    BindMe();

    if (Context.Invites)
    {
        _subscriptions.push_back(Context.Invites->Changed.Subscribe([this] { Changed(); }));
        _subscriptions.push_back(Context.Invites->Ticked.Subscribe([this] { _list.ShowSeconds(); }));
    }
    if (auto* const friends = ServiceLocator::TryGet<IFriendsService>()) // wherever in the menu it was pressed
        _subscriptions.push_back(
            friends->Refused.Subscribe([this] { Context.Toast(L::T("Şu an olmadı. Biraz sonra yeniden dene.")); }));
    if (auto* const card = Context.Nav.Get<PlayerCardSheet>())
        _subscriptions.push_back(card->Parted.Subscribe([this] { CloseFinders(); }));
    SheetElement()->On(Ui::EventKind::GeometryChanged, [this](Ui::UiEvent&) { Fit(); });
}

void FriendsSheet::Open()
{
    if (!SheetElement() || !ServiceLocator::TryGet<IFriendsService>())
    {
        Context.Toast(L::T("Arkadaşlar yakında"));
        return;
    }
    auto* const nick = Context.Nav.Get<NickSheet>();
    if (Services::PlayerProfile::HasNick() || !nick)
        Present();
    else
        nick->Open([this] { Present(); }); // asked once: whoever comes back without a name goes on without
}

void FriendsSheet::Present()
{
    Services::Analytics::Log("friends_open");
    ListenTo<IFriendsService>([this] { Changed(); });
    ListenTo<Services::Backend::IAccountService>([this] { Changed(); });
    ListenTo<Services::Backend::IReferralService>([this] { ShowReferral(); });
    ListenTo<Services::Backend::IWalletService>([this] { ShowMe(); }); // the last race may be paid only now
    auto& friends = ServiceLocator::Get<IFriendsService>();
    friends.SetWatching(true);
    friends.Refresh();
    friends.VerifyRecent();
    if (auto* const referral = ServiceLocator::TryGet<Services::Backend::IReferralService>())
        referral->Refresh();
    CloseFinders();
    _list.ShowFirst();
    ShowMe();
    Show();
}

void FriendsSheet::Hide()
{
    CloseFinders();
    if (auto* const friends = ServiceLocator::TryGet<IFriendsService>())
        friends->SetWatching(false);
    MenuSheet::Hide();
}

void FriendsSheet::Back()
{
    if (CloseFinders())
        UiSound::Click();
    else
        MenuSheet::Back();
}

void FriendsSheet::FindCode(std::string_view code)
{
    CloseFinders();
    _byCode.Open(code);
}

void FriendsSheet::FindName(std::string_view name)
{
    CloseFinders();
    _byName.Open(name);
}

bool FriendsSheet::CloseFinders()
{
    const bool wasOpen = _byCode.IsOpen() || _byName.IsOpen();
    _byCode.Close();
    _byName.Close();
    return wasOpen;
}

void FriendsSheet::Changed()
{
    if (!IsOpen())
        return;
    ShowMe();
    _list.Refresh();
    _byName.Refresh();
}

void FriendsSheet::Fit() const
{
    SheetElement()->SetClass("friends--narrow", Kit::IsNarrow(*SheetElement()));
    KeepClear({{"friends-body", 48, 48, 40},
               {"friends-kp-top", 120, 120},
               {"friends-search-top", 120, 120, 40},
               {"friends-keys", 80, 80, 26}});
}
}
