#include "UI/Lobby/PlayerCardSheet.h"

#include <algorithm>
#include <utility>

#include "Kit/Kit.h"
#include "Kit/Texts/TrackText.h"
#include "Services/Analytics.h"
#include "Services/Cosmetics/CosmeticEquip.h"
#include "Services/Net/NetService.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
PlayerCardSheet::PlayerCardSheet(MenuContext& context) : MenuSheet(context, "player-card-sheet")
{
    if (!SheetElement())
        return;
    _panel = std::make_unique<PlayerCardPanel>(
        Find("player-card-box"),
        PlayerCardPanel::Host{.WorldName = TrackText::World,
                              .Toast = [this](const std::string& text) { Context.Toast(text); },
                              .Close = [this] { Hide(); },
                              .Theme = [](Core::Element element)
                              { return Services::ElementThemes::Shared().Get(element); },
                              .Like = Context.Mascot});
    if (auto* const dim = Find("player-card-dim"))
        Kit::OnClick(*dim, [this] { Hide(); });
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

void PlayerCardSheet::Open(Core::Meta::ProfileCard card, const std::vector<std::string>& cosmetics,
                           const std::vector<Color>& tints)
{
    if (!_panel)
        return;
    Services::Analytics::Log("player_card_open", {{"source", "lobby"}});
    _panel->Show(std::move(card), cosmetics, tints);
    _panel->LoadProfile();
    Show();
}

void PlayerCardSheet::Hide()
{
    if (_panel)
        _panel->Hide();
    MenuSheet::Hide();
}
}
