/*
 * Shows friends, requests and recent opponents under three tabs and keeps the visible rows steady
 * while the data changes. RowsOf() reads the services and gives the models a tab should have.
 * Show() empties the list and starts it afresh, whereas Refresh() compares the models with the
 * rows by key, removes what is gone, appends what is new and runs Fill() on all that remain. Row
 * callbacks carry keys or copies instead of places, because places shift when a row is removed.
 */
#include "UI/Friends/FriendsList.h"

#include <algorithm>
#include <utility>

#include "Kit/Kit.h"
#include "Kit/UiSound.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/L.h"
#include "UI/Friends/People.h"
#include "UI/Lobby/InviteController.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using Core::Social::FriendRowKind;
using Core::Social::FriendRowModel;
using Services::Backend::IFriendsService;
namespace FriendsLayout = Core::Social::FriendsLayout;

namespace
{
// Indexed by the value of Tab, so the order here has to be that of the enum.
constexpr std::array<std::string_view, 3> TabNames = {"ARKADAŞLAR", "İSTEKLER", "SON YARIŞTIKLARIN"};
}

FriendsList::FriendsList(MenuContext& context, const Ui::Element& sheet, Offers offers)
    : _context(context), _offers(std::move(offers)), _list(sheet.Find<Ui::ScrollView>("friends-list"))
{
    if (auto* const tabs = sheet.Find("friends-tabs"))
        for (const Tab tab : {Tab::Friends, Tab::Requests, Tab::Recent})
            AddTab(*tabs, tab);
}

void FriendsList::AddTab(Ui::Element& in, Tab tab)
{
    const auto index = static_cast<std::size_t>(tab);
    auto* const box = _tabs[index] = Kit::Box(in, "friends__tab");
    Kit::Text(*box, L::T(TabNames[index]), "friends__tab-text", true);
    // Friends get a chip with a dot and a number, requests a badge, recent opponents neither. The
    // labels are kept so that ShowTabs() can update them.
    if (tab == Tab::Friends)
    {
        auto* const chip = Kit::Box(*box, "friends__tab-count");
        Kit::Box(*chip, "dot dot--on friends__dot");
        _online = Kit::Number(*chip, "", "friends__tab-num");
    }
    else if (tab == Tab::Requests)
        _requests = Kit::Number(*box, "", "friends__tab-badge badge");
    Kit::MakeTappable(*box,
                      [this, tab]
                      {
                          // A tap on the open tab is ignored; Show() would rebuild its rows and
                          // jump back to the top.
                          if (tab == _tab)
                              return;
                          UiSound::Click();
                          Show(tab);
                      });
}

void FriendsList::ShowTabs() const
{
    // Stops at the first empty place, which is at once when the sheet has no tab bar.
    for (std::size_t i = 0; i < _tabs.size() && _tabs[i]; ++i)
        _tabs[i]->SetClass("friends__tab--on", i == static_cast<std::size_t>(_tab));
    if (_online)
    {
        const std::int32_t online = FriendsLayout::OnlineCount(People::Friends().Friends());
        _online->SetText(std::to_string(online));
        // The parent is the chip, so the dot vanishes together with the number. With 0 online it
        // is hidden, from 1 on it is shown.
        _online->Parent()->SetClass("hidden", online < 1);
    }
    Kit::SetBadge(_requests, static_cast<std::int32_t>(People::Friends().Requests().size()), false);
}

FriendsLayout::Rows FriendsList::RowsOf(Tab tab)
{
    // Reads the services and changes nothing on screen, so it can also be asked about a tab that
    // isn't open, as ShowFirst() and AddEmpty() do.
    const IFriendsService& friends = People::Friends();
    if (tab == Tab::Requests)
        return FriendsLayout::Requests(friends.Requests(), friends.Friends());
    if (tab == Tab::Recent)
    {
        // The ids from friends and requests go along, so that Recent() can tell whom the player
        // already has a tie with.
        std::vector<std::string> known;
        for (const auto* const list : {&friends.Friends(), &friends.Requests()})
            for (const auto& entry : *list)
                known.push_back(entry.Card.Id);
        return FriendsLayout::Recent(friends.Recent(), known);
    }
    const auto& inbox = InviteController::Inbox();
    std::vector<Core::Social::RaceInviteRef> live;
    for (std::size_t i = 0; i < inbox.LiveCount(); ++i)
        live.push_back(inbox.LiveAt(i));
    auto rows = FriendsLayout::Friends(live, inbox.Missed(), friends.Friends());
    // Rows without an invitation are passed over. A caller whom Find() doesn't know keeps the card
    // that came with the invitation.
    for (FriendRowModel& row : rows)
        if (const auto* const known = row.Invite ? friends.Find(row.Card.Id) : nullptr)
            row.Card = known->Card; // an invitation doesn't tell the league
    return rows;
}

void FriendsList::ShowFirst()
{
    // With no friends or invitations but two requests, this opens the requests. If all three are
    // empty, the friends tab opens with its text for an empty list.
    for (const Tab tab : {Tab::Friends, Tab::Requests, Tab::Recent})
        if (!RowsOf(tab).empty())
            return Show(tab);
    Show(Tab::Friends);
}

void FriendsList::Show(Tab tab)
{
    // Has to be set before Refresh(), which asks for the rows of _tab and marks that tab.
    _tab = tab;
    _taps.Begin();
    if (tab == Tab::Recent)
        People::Friends().VerifyRecent();
    // Without old rows Refresh() has no keys to keep, so the order from RowsOf() stands. That is
    // what sets a newly opened tab apart from an update.
    _rows.clear();
    if (_list)
    {
        _list->Clear();
        _list->SetOffset({});
    }
    Refresh();
}

// Rows that are seen keep their places, and with them their elements; new ones come behind them.
void FriendsList::Refresh()
{
    // The tabs are brought up to date even if there is no list to fill.
    ShowTabs();
    if (!_list)
        return;
    std::vector<std::string> keys;
    for (const Row& row : _rows)
        keys.push_back(row.Key);
    // The loop below walks forward once, so the kept keys must come in the order in which they are
    // shown. A key out of order would cost the rows before it their elements.
    const auto wanted = FriendsLayout::KeepOrder(keys, RowsOf(_tab));
    if (_rows.empty())
        _list->Clear(); // of what an empty list says
    std::size_t place = 0;
    for (const FriendRowModel& model : wanted)
    {
        const std::string key = model.Key();
        // With A, B, C shown and A, C, D wanted: A stays, B is removed when C is looked for, C
        // moves up to place 1, and D finds no row left and is appended.
        while (place < _rows.size() && _rows[place].Key != key)
            RemoveRow(place); // which is wanted no more
        if (place == _rows.size())
            AddRow(model);
        // The same key doesn't mean the same content: presence or card may have changed.
        // OpenCard() and ShowSeconds() read the model, so it is replaced for kept rows too.
        _rows[place].Model = model;
        Fill(_rows[place]);
        ++place;
    }
    while (place < _rows.size())
        RemoveRow(place);
    // True as well when the last row has just gone. While the list stays empty, its text and
    // button are built anew by each refresh, so the offer follows the recent opponents.
    if (_rows.empty() && _list->Count() == 0)
        AddEmpty();
}

void FriendsList::RemoveRow(std::size_t place)
{
    // The element leaves the list first, since the view about to be erased is what leads to it.
    _rows[place].View.Root()->Remove();
    _rows.erase(_rows.begin() + static_cast<std::ptrdiff_t>(place));
}

void FriendsList::AddRow(const FriendRowModel& model)
{
    // The tap captures this copy and finds the row again by it. A place or a reference would be
    // wrong once a row before it is removed or the vector grows.
    const std::string key = model.Key();
    _rows.push_back({key, model, FriendRowView(*_list, model.Card, _taps.Once([this, key] { OpenCard(key); }))});
    // Added here and not in Fill(), which runs on every refresh and would put one more button on
    // the row each time.
    if (model.Kind == FriendRowKind::Incoming)
        _rows.back().View.AddDecline(_taps.Once([id = model.Card.Id] { People::Friends().Decline(id); }));
}

void FriendsList::Fill(Row& row)
{
    using Dot = FriendRowView::Dot;
    auto& [key, model, shown] = row;
    const auto& id = model.Card.Id;
    // Set both ways on every pass, so that a kept row also loses a look that no longer fits.
    shown.Root()->SetClass("friends__row--live", model.Kind == FriendRowKind::LiveInvite);
    shown.Root()->SetClass("friends__row--gone", model.Kind == FriendRowKind::MissedInvite);
    // Each case sets both status and action, so nothing is left from an earlier fill. The actions
    // capture ids, cards and invitations by value, as the row may be gone when they run.
    switch (model.Kind)
    {
    case FriendRowKind::LiveInvite:
        shown.SetStatus(InviteController::CallText(*model.Invite), Dot::On);
        shown.SetAction(L::T("KATIL"), KitColor::Gold,
                        _taps.Once([this, invite = model.Invite] { _context.Invites->Accept(invite); }));
        break;
    case FriendRowKind::MissedInvite:
        shown.SetStatus(L::T("Seni çağırmıştı"), Dot::Off);
        shown.SetAction(L::T("GERİ ÇAĞIR"), KitColor::Mint,
                        _taps.Once([this, invite = model.Invite] { _context.Invites->CallBack(invite); }));
        break;
    case FriendRowKind::Friend:
        FillFriend(shown, model);
        break;
    case FriendRowKind::Incoming:
        shown.SetPresence(model.Status);
        shown.SetAction(L::T("KABUL"), KitColor::Mint, _taps.Once([id] { People::Friends().Accept(id); }));
        break;
    case FriendRowKind::Outgoing:
        shown.SetStatus(L::T("İstek gönderildi"), Dot::Off);
        shown.SetAction(L::T("GERİ AL"), KitColor::Cream, _taps.Once([id] { People::Friends().Remove(id); }));
        break;
    case FriendRowKind::Recent:
        shown.SetStatus(L::T("Birlikte yarıştınız"), Dot::Off);
        shown.SetAction(L::T("EKLE"), KitColor::Mint,
                        _taps.Once([this, card = model.Card] { People::Befriend(_context, card, "recent"); }));
        break;
    }
}

void FriendsList::FillFriend(FriendRowView& view, const FriendRowModel& model)
{
    view.SetPresence(model.Status);
    // Calling a friend needs the invitation controller, a presence that allows it, and a friend
    // who isn't here already. If one of these is lacking, the empty action also takes the button
    // off a row that had it.
    if (_context.Invites && FriendsLayout::CanInvite(model.Status) && !_context.Invites->IsHere(model.Card.Id))
        view.SetAction(L::T("ÇAĞIR"), KitColor::Mint,
                       _taps.Once([this, card = model.Card] { _context.Invites->InviteFriend(card); }));
    else
        view.SetAction({});
}

void FriendsList::ShowSeconds() const
{
    // Rewrites the status of live invitations from the stored models and leaves rows, order and
    // buttons alone. A row whose invitation has run out goes with the next Refresh(), not here.
    for (const Row& row : _rows)
        if (row.Model.Kind == FriendRowKind::LiveInvite)
            row.View.SetStatus(InviteController::CallText(*row.Model.Invite), FriendRowView::Dot::On);
}

void FriendsList::OpenCard(std::string_view key) const
{
    // Takes the card from the row as it is now, not as it was when the row was made. If the row
    // has gone, nothing opens.
    if (const auto row = std::ranges::find(_rows, key, &Row::Key); row != _rows.end())
        _context.ShowPlayer(row->Model.Card);
}

void FriendsList::AddEmpty()
{
    auto* const empty = Kit::Box(*_list, "friends__empty", true);
    const auto say = [empty](std::string_view text) { Kit::Text(*empty, L::T(text), "friends__empty-text"); };
    const auto offer = [this, empty](std::string_view text, KitColor color, std::function<void()> act)
    { Kit::Button(*empty, L::T(text), color, "friends__action", _taps.Once(std::move(act))); };
    if (_tab == Tab::Recent)
        say("Çevrim içi bir yarış koş; birlikte yarıştıkların burada çıkar ve tek dokunuşla eklenir.");
    else if (_tab == Tab::Requests)
    {
        say("Bekleyen istek yok. Arkadaşını koduyla ya da adıyla ekleyebilirsin.");
        offer("KODLA EKLE", KitColor::Cream, _offers.FindByCode);
    }
    else
    {
        say("Henüz arkadaşın yok. Kodunu paylaş ya da birlikte yarıştıklarını ekle.");
        // Sharing is offered when there are no recent opponents either. With at least one, the
        // button leads to their tab, where they can be added directly.
        if (RowsOf(Tab::Recent).empty())
            offer("PAYLAŞ", KitColor::Gold, _offers.Share);
        else
            offer("SON YARIŞTIKLARIN", KitColor::Mint, [this] { Show(Tab::Recent); });
    }
}
}
