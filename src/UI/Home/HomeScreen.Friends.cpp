#include "UI/Home/HomeScreen.h"
#include "Core/Social/InviteInbox.h"
#include "Core/Social/RaceInvite.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/L.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Lobby/InviteController.h"
#include "UI/Menu/MenuContext.h"

// Who is there to race with, and who calls.
namespace Tornik::UI
{
using Core::Social::FriendState;
using Services::SaveService;
using Services::ServiceLocator;
using Services::Backend::IFriendsService;

namespace
{
constexpr std::int32_t Faces = 3;
}

void HomeScreen::InitFriends()
{
    if (auto* const friends = ServiceLocator::TryGet<IFriendsService>())
        _friends[0] = friends->Changed().Subscribe([this] { RefreshFriends(); });
    if (_context.OpenFriends)
        Offer("friends", true, [this] { _context.OpenFriends(); });
    if (!_context.Invites)
        return;
    _friends[1] = _context.Invites->Changed.Subscribe([this] { RefreshFriends(); });
    Offer("strip-pending-face", false, [this] { _context.Invites->Reopen(); });
    Offer("strip-pending-join", false, [this] { _context.Invites->Accept(InviteController::Inbox().Active()); });
}

void HomeScreen::RefreshFriends()
{
    if (auto* const faces = Offered("friends") ? _root.Find("friends-faces") : nullptr)
        _whenReleased.Do(*faces, [this, faces] { ShowFriends(*faces); });
}

void HomeScreen::ShowFriends(Ui::Element& faces)
{
    const auto* const friends = ServiceLocator::TryGet<IFriendsService>();
    if (!friends)
        return;
    faces.Clear();
    bool hasFriend = false;
    std::int32_t online = 0;
    for (const auto& entry : friends->Friends())
    {
        hasFriend = hasFriend || entry.State == FriendState::Friend;
        if (entry.State == FriendState::Friend && entry.Presence != Core::Social::Presence::Offline &&
            ++online <= Faces)
            AddFace(faces, entry.Card);
    }
    const std::size_t missed = _context.Invites ? InviteController::Inbox().Missed().size() : 0;
    Kit::SetBadge(_root.Find<Ui::Label>("friends-badge"),
                  static_cast<std::int32_t>(missed + friends->Requests().size()), false);
    if (auto* const label = _root.Find("friends-online"))
        label->SetClass("home__friends-num--word", online == 0);
    SetText("friends-online", (online == 0 ? L::T("Arkadaşlar") : std::to_string(online)) + " ›");
    if (auto& state = SaveService::State(); hasFriend && !state.FriendStep)
    {
        state.FriendStep = true;
        SaveService::Save();
        ClaimFirstSteps();
    }
}

// A tap calls the friend into a room.
void HomeScreen::AddFace(Ui::Element& faces, const Core::Social::PlayerCard& card) const
{
    auto* const face = faces.Add<Ui::Button>("", "home__facebtn");
    Portrait::SetFace(Kit::Box(*Kit::Box(*face, "face home__face"), "face__art"), card.Element);
    Kit::Box(*face, "dot dot--on home__face-dot");
    if (_context.Invites)
        Kit::OnClick(*face, [this, card] { _context.Invites->InviteFriend(card); });
    else
        face->SetPickable(false);
}

void HomeScreen::RefreshInvite(const Core::Social::RaceInvite* invite, std::int64_t secondsLeft) const
{
    SetHidden("strip-pending", !invite);
    SetHidden("friends-faces", invite != nullptr);
    if (!invite)
        return;
    Portrait::SetFace(_root.Find("strip-pending-img"), invite->FromElement);
    SetText("strip-pending-join", L::F("KATIL · {0}", secondsLeft));
}
}
