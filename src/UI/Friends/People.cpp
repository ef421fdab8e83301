#include "UI/Friends/People.h"

#include "Core/Social/SocialRules.h"
#include "Engine/Device/Device.h"
#include "Services/Analytics.h"
#include "Services/Backend/IAccountService.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/L.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI::People
{
using Services::ServiceLocator;

Services::Backend::IFriendsService& Friends()
{
    return ServiceLocator::Get<Services::Backend::IFriendsService>();
}

void SetPresence(Core::Social::Presence presence)
{
    if (auto* const friends = ServiceLocator::TryGet<Services::Backend::IFriendsService>())
        friends->SetPresence(presence);
}

std::string MyCode()
{
    const auto* const account = ServiceLocator::TryGet<Services::Backend::IAccountService>();
    return account && account->SignedIn() ? account->FriendCode() : std::string();
}

void Copy(const MenuContext& context, const std::string& code)
{
    if (!code.empty())
        Device::SetClipboard(code);
    context.Toast(L::T(code.empty() ? "Hesap hazırlanıyor…" : "Arkadaş kodu kopyalandı"));
}

bool Befriend(const MenuContext& context, const Core::Social::PlayerCard& player, std::string_view source)
{
    auto* const friends = ServiceLocator::TryGet<Services::Backend::IFriendsService>();
    if (!friends || !friends->SendRequest(player))
    {
        const bool isFull = friends && std::ssize(friends->Friends()) >= Core::Social::SocialRules::MaxFriends;
        context.Toast(L::T(isFull ? "Arkadaş listesi dolu" : "Eklenemedi"));
        return false;
    }
    Services::Analytics::Log("friend_add", {{"source", source}});
    const bool isFriend = friends->RelationTo(player.Id) == Core::Social::FriendState::Friend;
    context.Toast(L::T(isFriend ? "Arkadaş eklendi" : "İstek gönderildi"));
    return true;
}

void MarkShared()
{
    auto& state = Services::SaveService::State();
    if (state.FriendStep)
        return;
    state.FriendStep = true;
    Services::SaveService::Save();
}
}
