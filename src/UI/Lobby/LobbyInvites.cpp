/*
 * Lists the friends or clan mates who are online and sends them calls into the player's room.
 * Changes in the friends or clan service lead to Refresh, which prunes the awaited calls, works
 * out who is left to list, sets the button and its badge, and may open or close the panel before
 * it fills the rows. The awaited calls are shared state: they decide which rows can be tapped and
 * count as seats in use. SetOpen and Refresh call each other, so flags are changed before the call
 * that reads them.
 */
#include "UI/Lobby/LobbyInvites.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Core/Social/FriendsLayout.h"
#include "Kit/ClanFlag/ClanFlagView.h"
#include "Kit/Kit.h"
#include "Services/Backend/IClanService.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "Services/ServiceLocator.h"
#include "UI/Lobby/InviteController.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using namespace Services;
using Core::Social::FriendState;
using Core::Social::Presence;

namespace
{
constexpr float BelowTop = 14; // panel units
}

LobbyInvites::LobbyInvites(MenuContext& context, LobbyScreen& lobby, Ui::Element& root)
    : _context(context), _lobby(lobby), _root(root), _panel(root.Find("lobby-invite-panel")),
      _list(root.Find<Ui::ScrollView>("lobby-invite-list"))
{
    const auto bind = [&root](std::string_view name, std::function<void()> act)
    {
        if (auto* const button = root.Find<Ui::Button>(name))
            Kit::OnClick(*button, std::move(act));
    };
    bind("lobby-invite", [this] { SetOpen(!_isOpen); });
    bind("lobby-invite-close", [this] { SetOpen(false); });
    bind("lobby-invite-all",
         [this]
         {
             SetOpen(false);
             _context.OpenFriends();
         });
    // While the lobby is closed, changes in the services are passed over.
    const auto refresh = [this]
    {
        if (_lobby.IsOpen())
            Refresh();
    };
    if (auto* const friends = ServiceLocator::TryGet<Backend::IFriendsService>())
        _subscriptions[0] = friends->Changed().Subscribe(refresh);
    if (auto* const clan = ServiceLocator::TryGet<Backend::IClanService>())
        _subscriptions[1] = clan->Changed().Subscribe(refresh);
    if (auto* const top = root.FindClass("lobby__top"))
        top->On(Ui::EventKind::GeometryChanged, [this](Ui::UiEvent&) { Place(); });
}

void LobbyInvites::SetOpen(bool isOpen)
{
    _isOpen = isOpen;
    // Without a panel only the flag changes, and no refresh follows.
    if (!_panel)
        return;
    _panel->SetClass("hidden", !isOpen);
    Kit::SetHidden(_root, "lobby-status", isOpen); // would lie half below it
    if (isOpen)
    {
        _lobby.Drawer().SetOpen(false);
        // Empty rows make RefreshRows clear the list and build it anew, which drops those who left
        // while it was closed or since it was last opened.
        _rows.clear();
        Place();
    }
    Refresh();
}

// It hangs under the upper row, however high that is.
void LobbyInvites::Place() const
{
    const auto* const top = _root.FindClass("lobby__top");
    if (!top || !_panel || !_panel->Parent())
        return;
    const Rect row = top->LayoutRect();
    // The layout can still be NaN before it has been worked out; the old position stays then. A
    // row at 20 that is 90 high puts the panel at 20 + 90 + 14 = 124.
    if (const float y = row.Y + row.Height + BelowTop; !std::isnan(y))
        _panel->Set(&Ui::Style::Top, y);
}

void LobbyInvites::Arm()
{
    _pending.Clear();
    _isArmed = true;
}

void LobbyInvites::Clear()
{
    // Both go before SetOpen, whose refresh would otherwise still count the old calls and, if
    // armed, could open the panel again.
    _pending.Clear();
    _isArmed = false;
    SetOpen(false);
}

// ---- Who there is

std::vector<LobbyInvites::FriendEntry> LobbyInvites::Online() const
{
    const auto* const friends = ServiceLocator::TryGet<Backend::IFriendsService>();
    std::vector<FriendEntry> online;
    // In a clan's room the friends are left out altogether, even when the clan has nobody to show.
    if (_context.Net->RoomClan())
        online = ClanMates();
    else if (friends)
        online = friends->Friends();
    std::erase_if(
        online, [](const FriendEntry& entry)
        { return entry.State != FriendState::Friend || entry.Presence == Presence::Offline || entry.Card.Id.empty(); });
    return online;
}

std::vector<LobbyInvites::FriendEntry> LobbyInvites::ClanMates() const
{
    const auto* const clans = ServiceLocator::TryGet<Backend::IClanService>();
    const auto* const view = clans ? clans->Current() : nullptr;
    std::vector<FriendEntry> mates;
    if (!view || !view->InClan())
        return mates;
    // Mates are dressed as friends so that the filter in Online and the rows treat both alike.
    // Their cards carry only id and nick.
    for (const auto& member : view->Members)
        if (member.Uid != _context.Net->LocalId())
            mates.push_back({.Card = {.Id = member.Uid, .Nick = member.Nick},
                             .State = FriendState::Friend,
                             .Presence = clans->IsOnline(member.Uid) ? Presence::Online : Presence::Offline});
    return mates;
}

bool LobbyInvites::CanCall(const FriendEntry& entry) const
{
    return Core::Social::FriendsLayout::CanInvite(entry.Presence) && !_pending.Contains(entry.Card.Id);
}

bool LobbyInvites::HasRoom() const
{
    // Everyone called holds a seat until the call is pruned or refused. With 4 seats, 2 in the
    // roster and 1 awaited, 3 < 4 lets one more be called; after that 4 < 4 fails.
    return static_cast<std::int32_t>(_context.Net->Roster().size() + _pending.Count()) < _context.Net->Match.Seats;
}

// ---- The panel

void LobbyInvites::Refresh()
{
    std::vector<std::string> here;
    for (const auto& peer : _context.Net->Roster())
        if (!peer->Account.empty())
            here.push_back(peer->Account);
    // Comes first, because CanCall and HasRoom below both read what is still awaited.
    _pending.Prune(InviteController::Now(), here);

    auto listed = Online();
    // True only if somebody was taken out and nobody remains. Two online and both here give 2 > 0
    // and an empty list; nobody online gives 0, so that an empty list isn't mistaken for a full
    // house. The erasing stands on the left of && and so is done before the list is tested.
    const bool areAllHere = std::erase_if(listed, [this](const FriendEntry& entry)
                                          { return _context.Invites->IsHere(entry.Card.Id); }) > 0 &&
                            listed.empty();
    // The exchange stands first so that it runs at every refresh. It also ends the recursion:
    // SetOpen refreshes again, but by then nobody was listed before. A panel opened when all are
    // here already stays open for the same reason.
    if (std::exchange(_hasListed, !listed.empty()) && areAllHere && _isOpen) // the last one has just come
        return SetOpen(false);
    const bool isPrivate = _context.Net->Mode() == Core::Modes::LobbyMode::Private;
    if (_isOpen && !isPrivate) // the friends go to the league
        return SetOpen(false);
    const auto callable =
        isPrivate ? std::ranges::count_if(listed, [this](const FriendEntry& entry) { return CanCall(entry); }) : 0;
    Kit::SetHidden(_root, "lobby-invite", !isPrivate || _lobby.IsCutOff() || _context.Net->SeriesActive());
    Kit::SetHidden(_root, "lobby-invite-all", !_context.OpenFriends || _context.Net->RoomClan());
    // The badge counts who can still be called, and goes to 0 while the open list shows them
    // anyway.
    Kit::SetBadge(_root.Find<Ui::Label>("lobby-invite-badge"), _isOpen ? 0 : static_cast<std::int32_t>(callable),
                  false);
    if (_isArmed && _lobby.InPrivateRoom())
    {
        // Spent at the first refresh in the joinable room, even if there is nobody to call, so the
        // panel doesn't spring open later. It is cleared before SetOpen, which comes back into
        // this method and fills the rows itself; hence the return.
        _isArmed = false;
        if (callable > 0 && !_isOpen)
        {
            SetOpen(true);
            return;
        }
    }
    if (_isOpen)
        RefreshRows(listed, areAllHere);
}

void LobbyInvites::RefreshRows(const std::vector<FriendEntry>& listed, bool areAllHere)
{
    if (!_list)
        return;
    const bool isClan = _context.Net->RoomClan().has_value();
    Kit::SetText(_root, "lobby-invite-sub",
                 areAllHere       ? L::T("Çevrim içi arkadaşların odada")
                 : listed.empty() ? L::T(isClan ? "Çevrim içi klan arkadaşın yok" : "Çevrim içi arkadaşın yok")
                 : isClan         ? L::F("{0} klan arkadaşın çevrim içi", listed.size())
                                  : L::F("{0} arkadaşın çevrim içi", listed.size()));
    if (std::exchange(_isClan, isClan) != isClan) // other people
        _rows.clear();
    if (_rows.empty())
        _list->Clear(); // also of what an empty list says
    // Only who has no row yet is added, at the end. Rows already there are neither moved nor
    // removed.
    for (const auto& entry : listed)
        if (std::ranges::find(_rows, entry.Card.Id, &Row::Id) == _rows.end())
            AddRow(entry.Card);
    const bool hasRoom = HasRoom();
    for (Row& row : _rows)
    {
        // A row whose player is no longer listed stays, but loses its button: they either came
        // into the room or went offline.
        const auto entry = std::ranges::find(listed, row.Id, [](const FriendEntry& each) { return each.Card.Id; });
        if (entry != listed.end())
            Fill(row.View, *entry, hasRoom);
        else
        {
            row.View.SetPresence(_context.Invites->IsHere(row.Id) ? Presence::InLobby : Presence::Offline);
            row.View.SetAction({});
        }
    }
    // Can't pile up over several refreshes, since the list is cleared above whenever there are no
    // rows. When all are here the heading has said so.
    if (_rows.empty() && !areAllHere)
        Kit::Text(
            *_list,
            L::T(isClan ? "Şu an çevrim içi klan arkadaşın yok. Biri gelince burada görünür; çağrın klanına da gitti."
                        : "Şu an çevrim içi arkadaşın yok. Bağlantı gönder ya da arkadaş ekle."),
            "lobby__invite-empty");
}

void LobbyInvites::AddRow(const Core::Social::PlayerCard& card)
{
    // The reference holds only until the next row is added, as the vector may move its rows then.
    const auto& row = _rows.emplace_back(Row{card.Id, FriendRowView(*_list, card)});
    if (const auto clan = _context.Net->RoomClan())
    {
        auto* const flag = row.View.Root()->Insert<ClanFlagView>(1);
        flag->AddClass("lobby__invite-flag");
        flag->SetCode(clan->Flag);
    }
}

void LobbyInvites::Fill(FriendRowView& row, const FriendEntry& entry, bool hasRoom)
{
    row.SetPresence(entry.Presence);
    // Asked before CanCall, which is false for the awaited too and would leave them without their
    // mark.
    if (_pending.Contains(entry.Card.Id))
        row.SetAction(L::T("Çağrıldı ✓"), KitColor::Paper);
    else if (!CanCall(entry))
        row.SetAction({});
    else if (hasRoom)
        row.SetAction(L::T("ÇAĞIR"), KitColor::Mint, [this, card = entry.Card] { Call(card); });
    else
        row.SetAction(L::T("Oda dolu"), KitColor::Paper);
}

void LobbyInvites::Call(const Core::Social::PlayerCard& card)
{
    // The panel can be open before the room can be joined; nothing is noted as awaited then.
    if (!_lobby.InPrivateRoom())
    {
        _context.Toast(L::T("Oda henüz hazır değil"));
        return;
    }
    // Noted before the call goes out, so that a refusal finds the entry to remove, however soon it
    // comes. Removing it frees the seat and makes the row callable again.
    _pending.Add({card.Id, card.Nick, card.Element, InviteController::Now()});
    _context.Invites->InviteToRoom(card,
                                   [this, id = card.Id]
                                   {
                                       _pending.Remove(id);
                                       _lobby.Refresh();
                                   });
    _lobby.Refresh();
}
}
