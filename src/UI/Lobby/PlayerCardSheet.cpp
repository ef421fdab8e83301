#include "UI/Lobby/PlayerCardSheet.h"

#include <algorithm>
#include <utility>

#include "Core/Social/FriendCode.h"
#include "Kit/Kit.h"
#include "Services/Analytics.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/Cosmetics/CosmeticEquip.h"
#include "Services/Net/NetService.h"
#include "Services/ServiceLocator.h"
#include "UI/Friends/People.h"
#include "UI/Lobby/InviteController.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using Services::Backend::IFriendsService;

namespace
{
Core::Meta::ProfileCard ProfileOf(const Core::Social::PlayerCard& player)
{
    Core::Meta::ProfileCard card;
    card.AccountId = player.Id;
    card.Nick = player.Nick;
    card.Character = player.Element;
    card.Rating = player.Rating;
    card.Races = -1;
    return card;
}
}

PlayerCardSheet::PlayerCardSheet(MenuContext& context) : MenuSheet(context, "player-card-sheet")
{
    if (!SheetElement())
        return;
    _panel = std::make_unique<PlayerCardPanel>(
        Find("player-card-box"),
        PlayerCardPanel::Host{.Toast = [this](const std::string& text) { Context.Toast(text); },
                              .Close = [this] { Hide(); },
                              .Befriend = [this](const Core::Social::PlayerCard& player)
                              { People::Befriend(Context, player, "card"); },
                              .Parted = [this] { Parted(); },
                              .RaceWith = [this](const Core::Social::PlayerCard& player)
                              { return Context.Invites ? Context.Invites->RaceWith(player) : std::nullopt; },
                              .AskedAgain = [this] { AskWho(); },
                              .Like = Context.Mascot});
    if (auto* const dim = Find("player-card-dim"))
        Kit::OnClick(*dim, _taps.Once([this] { Hide(); }));
}

void PlayerCardSheet::Open(const Services::Net::NetPeer& peer)
{
    Core::Meta::ProfileCard card;
    card.AccountId = peer.Account;
    card.Nick = peer.Name;
    card.Clan = peer.Clan;
    card.Character = std::max(peer.Element, 0);
    card.Rating = peer.Rating;
    card.Races = -1;
    if (!peer.Look || peer.LookElement != card.Character)
    {
        Open(std::move(card));
        return;
    }
    const auto tints = Services::CosmeticEquip::Tints(peer.Look->Tints);
    Open(std::move(card), {peer.Look->Ids.begin(), peer.Look->Ids.end()}, {tints.begin(), tints.end()});
}

// Those who met somewhere else than in a race know each other by name and account only.
void PlayerCardSheet::Open(Core::Social::PlayerCard player)
{
    const auto* const friends = Services::ServiceLocator::TryGet<IFriendsService>();
    const auto* const entry = friends && !player.IsKnown() ? friends->Find(player.Id) : nullptr;
    if (entry)
        player = entry->Card;
    Open(ProfileOf(player));
    if (!player.IsKnown())
        _unknown = std::move(player.Id);
    AskWho();
}

void PlayerCardSheet::AskWho()
{
    auto* const friends = Services::ServiceLocator::TryGet<IFriendsService>();
    if (_unknown.empty() || !friends)
        return;
    friends->Search(Core::Social::FriendCode::FromId(_unknown),
                    WhileOpen<IFriendsService::FoundPlayers>(
                        [this, id = _unknown](const auto& found)
                        {
                            for (const Core::Social::PlayerCard& card :
                                 found.value_or(std::vector<Core::Social::PlayerCard>()))
                                if (card.Id == id && _unknown == id)
                                {
                                    _unknown.clear();
                                    return _panel->Learn(card.Element, card.Rating);
                                }
                        }));
}

void PlayerCardSheet::Open(Core::Meta::ProfileCard card, const std::vector<std::string>& cosmetics,
                           const std::vector<Color>& tints)
{
    if (!_panel)
        return;
    const MenuSheet* const from = Context.Nav.Top(); // none over the lobby itself
    const std::string source = from ? std::string(from->Name().substr(0, from->Name().find("-sheet"))) : "lobby";
    Services::Analytics::Log("player_card_open", {{"source", source}});
    _panel->ReportAs = source == "friends" ? "card" : "profile_card";
    _taps.Begin();
    _unknown.clear();
    Fill(std::move(card), cosmetics, tints);
    if (Context.Invites) // which run out while the card is looked at
        _ticked = Context.Invites->Ticked.Subscribe([this] { _panel->Refresh(); });
    MenuSheet::Show();
}

void PlayerCardSheet::Fill(Core::Meta::ProfileCard card, const std::vector<std::string>& cosmetics,
                           const std::vector<Color>& tints)
{
    _panel->Show(std::move(card), cosmetics, tints);
    _panel->LoadProfile();
}

void PlayerCardSheet::Hide()
{
    if (_panel)
        _panel->Hide();
    _ticked.End();
    MenuSheet::Hide();
}
}
