/*
 * Handles calls to a race in both directions. Those that come in pass through Receive() into one
 * inbox, from which Render() fills the floating card or home's own readout, and a tick each second
 * keeps the countdown and the inbox up to date. Accepting one closes the sheets and hands over to
 * the lobby, by separate ways for clan rooms and others. Calling a friend needs a private room:
 * without one, the friend waits in `_pending` while a room opens, until FlushPending() makes the
 * call or the wait runs out.
 */
#include "UI/Lobby/InviteController.h"

#include <algorithm>
#include <array>
#include <utility>

#include "Base/Dates.h"
#include "Core/Social/FriendsLayout.h"
#include "Core/Social/SocialRules.h"
#include "Kit/Kit.h"
#include "Kit/Painted/RingGauge.h"
#include "Kit/Portrait.h"
#include "Kit/Texts/ClanText.h"
#include "Kit/UiSound.h"
#include "Services/Analytics.h"
#include "Services/Backend/IClanService.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/Backend/IInviteService.h"
#include "Services/Haptics/Haptics.h"
#include "Services/L.h"
#include "Services/Net/NetLog.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Services/ServiceLocator.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Lobby/FloatingCard.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Profile/NickSheet.h"

namespace Tornik::UI
{
using namespace Services;
using Core::Social::InviteArrival;
using Core::Social::InviteInbox;
using Core::Social::PlayerCard;
using Core::Social::RaceInvite;

namespace
{
constexpr std::int64_t TickMs = 1000;
constexpr std::int64_t RoomTimeoutMs = 10'000;
constexpr std::int32_t NoClanNews = 2;
constexpr Color RingFill{0.23f, 0.88f, 0.5f, 1};
}

InviteInbox& InviteController::Inbox()
{
    // One inbox for all controllers, so calls outlive the menu that showed them.
    static InviteInbox inbox;
    return inbox;
}

std::int64_t InviteController::Now()
{
    // In whole seconds, the unit of SentUnix and of the inbox.
    return Dates::NowMs() / 1000;
}

std::string InviteController::CallText(const RaceInvite& invite)
{
    // The floor of 0 keeps a call that has run out from showing negative seconds.
    const auto left = std::max<std::int64_t>(0, invite.SentUnix + Core::Social::SocialRules::InviteTtlSeconds - Now());
    return L::F("Seni çağırıyor · {0} sn", left);
}

InviteController::InviteController(MenuContext& context) : _context(context), _card(context.Root->Find("invite-card"))
{
    if (!_card)
        return;
    // Looks up the active call at the press, not now, so the button takes the one that is current
    // then.
    if (auto* const join = _card->Find<Ui::Button>("invite-join"))
        Kit::OnClick(*join, [this] { Accept(Inbox().Active()); });
    if (auto* const ignore = _card->Find<Ui::Button>("invite-ignore"))
        Kit::OnClick(*ignore, [this] { Decline(); });
    if (auto* const avatar = _card->Find("invite-avatar"))
    {
        _ring = avatar->Add<RingGauge>();
        _ring->AddClass("invite__ring");
        _ring->SetLineWidth(8);
        _ring->SetFillColor(RingFill);
    }
}

void InviteController::Start()
{
    if (auto* const invites = ServiceLocator::TryGet<Backend::IInviteService>())
    {
        // Listens first and then takes what was waiting, so that nothing slips through between the
        // two. Receive() puts up with getting none.
        _subscriptions[0] = invites->Received().Subscribe([this](const Invite& invite) { Receive(invite); });
        Receive(invites->TakePending());
    }
    if (auto* const clans = ServiceLocator::TryGet<Backend::IClanService>())
        _subscriptions[1] =
            clans->RoomCalled().Subscribe([this](const Core::Clan::ClanRoomCall& call) { ReceiveCall(call); });
    if (auto* const friends = ServiceLocator::TryGet<Backend::IFriendsService>())
        _subscriptions[2] = friends->Changed().Subscribe([this] { ForgetBlocked(); });
    // The shared inbox may still hold calls from before this controller listened.
    ForgetBlocked();
    if (!_card)
        return;
    _card->Every(TickMs, [this] { Tick(); });
    Render();
}

// ---- Called

// Whom the player has blocked calls them no more, whatever is still on its way.
void InviteController::ForgetBlocked()
{
    const auto* const friends = ServiceLocator::TryGet<Backend::IFriendsService>();
    // Draws and tells others only if something was really taken out. Without the friends service
    // nobody counts as blocked.
    if (!friends || !Inbox().Forget([friends](const std::string& id) { return friends->IsBlocked(id); }))
        return;
    Render();
    Changed();
}

void InviteController::Receive(const Invite& invite)
{
    const auto* const friends = ServiceLocator::TryGet<Backend::IFriendsService>();
    // Without a card no call is taken in at all, not even for home's readout.
    if (!_card || !invite || (friends && friends->IsBlocked(invite->FromId)))
        return;
    // Has to follow the order of InviteArrival, whose value is the index below.
    constexpr std::array<std::string_view, 5> Names = {"Ignored", "Shown", "Queued", "Refreshed", "Missed"};
    const InviteArrival arrival = Inbox().Receive(invite, Now());
    // Stands before the return, so that ignored calls are logged too.
    Analytics::Log(
        "invite_recv",
        {{"from", invite->FromNick}, {"room", invite->RoomCode}, {"result", Names[static_cast<std::size_t>(arrival)]}});
    if (arrival == InviteArrival::Ignored)
        return;
    // Missed and muted calls come without a tap or a sound, but are still drawn and passed on.
    if (arrival != InviteArrival::Missed && !Inbox().Muted)
    {
        Haptics::Tap();
        UiSound::Play(Audio::SfxKind::RankUp);
    }
    Render();
    Changed();
}

void InviteController::ReceiveCall(const Core::Clan::ClanRoomCall& call)
{
    const auto* const clans = ServiceLocator::TryGet<Backend::IClanService>();
    const auto* const view = clans ? clans->Current() : nullptr;
    // Only a known clan view can hold a call back; while there is none, the call goes through.
    if (call.Room.empty() || call.From.empty() || (view && view->V11 && view->Notify == NoClanNews))
        return;
    auto invite = std::make_shared<RaceInvite>();
    invite->FromId = call.From;
    invite->FromNick = call.Nick;
    invite->RoomCode = call.Room;
    // The call is dated by its arrival, so its time runs from now. From here on it goes the way of
    // any other, with `Clan` to choose the way into the room in Enter().
    invite->SentUnix = Now();
    invite->Clan = true;
    Receive(invite);
}

void InviteController::SetMuted(bool isMuted)
{
    Inbox().Muted = isMuted;
    Render();
    Changed();
}

void InviteController::Accept(const Invite& invite)
{
    if (!invite || _taps.IsSecond())
        return;
    // The call stays in the inbox, and drawing again hides the card while the race starts.
    if (IsRaceStarting())
        return Render();
    _taps.Begin();
    _pending.reset(); // who was called into a room of the player's own
    Inbox().Accept(invite);
    Render();
    Changed();
    Analytics::Log("invite_join");
    Net::NetLog::Write("KATIL oda " + Net::NetLog::Room(invite->RoomCode));
    Join(invite);
}

void InviteController::Join(const Invite& invite)
{
    // By now the inbox has dealt with the call; without a room code there is just nowhere to go.
    if (invite->RoomCode.empty())
        return;
    auto* const nick = _context.Nav.Get<NickSheet>();
    // The sheet's callback holds its own share of the call, so it can still be entered once a name
    // has been given, whatever the inbox has done since.
    if (nick && !PlayerProfile::HasNick())
        nick->Open([this, invite] { Enter(invite); }); // asked once
    else
        Enter(invite);
}

void InviteController::Enter(const Invite& invite)
{
    _context.Nav.CloseAll();
    if (invite->Clan)
        JoinClanRoom(invite->RoomCode);
    else
        _context.Lobby->JoinInvite(invite->RoomCode, invite->Invite);
}

void InviteController::JoinClanRoom(const std::string& room) const
{
    auto* const clans = ServiceLocator::TryGet<Backend::IClanService>();
    if (!clans)
    {
        _context.Toast(ClanText::Why("network"));
        return;
    }
    // The answer comes later. The wish is begun before the request goes out, so that an answer is
    // dropped if the player has wanted something else since, or if the card is gone.
    clans->JoinRoom(room,
                    [this, alive = _card, wish = _context.Lobby->BeginWish()](const Core::Clan::ClanRoomTicket& ticket)
                    {
                        if (!alive || !_context.Lobby->IsStillWished(wish))
                            return;
                        if (!ticket.Ok)
                            _context.Toast(ClanText::RoomWhy(ticket.Why));
                        else
                            _context.Lobby->JoinClanRoom(ticket);
                    });
}

void InviteController::Decline()
{
    if (_taps.IsSecond())
        return;
    _taps.Begin();
    Inbox().Decline();
    Render();
    Changed();
}

void InviteController::Reopen()
{
    Inbox().Reopen(Now());
    Render();
}

// They came another way, such as from the clan's talk.
bool InviteController::ForgetOwnRoom() const
{
    const std::string& room = _context.Net->RoomCode();
    // Without a room of one's own the code is empty and the loop doesn't start; otherwise a call
    // without a code would match it.
    for (std::size_t i = 0; !room.empty() && i < Inbox().LiveCount(); ++i)
        if (const Invite& invite = Inbox().LiveAt(i); invite->RoomCode == room)
        {
            // Returns right after the first match, so the list isn't walked on once Accept() has
            // touched it. A second call to the same room waits for the next tick.
            Inbox().Accept(invite);
            return true;
        }
    return false;
}

void InviteController::Tick()
{
    const bool isHere = ForgetOwnRoom();
    // Tick() stands to the left of ||, so that it runs even when a call has just been dropped. The
    // other way round it would be skipped in that case.
    const bool isOther = Inbox().Tick(Now()) || isHere;
    // Drawn each second for the countdown, while Changed() goes out only when the calls themselves
    // are others.
    Render();
    if (isOther)
        Changed();
    Ticked();
}

// Nobody leaves a race by a slip that the others are on their way into.
bool InviteController::IsRaceStarting() const
{
    return _context.Net->State() == Net::NetState::Starting;
}

void InviteController::Render()
{
    const std::int64_t now = Now();
    const Invite invite = Inbox().Active();
    const bool isCovered = HomeSight::IsCovered();
    // A banner that falls due while home is covered is owed. The first drawing after that reopens
    // it, even if its time as a banner has passed meanwhile, and the exchange clears the debt so
    // that this happens once.
    if (isCovered)
        _isOwed = _isOwed || Inbox().IsBanner(now);
    else if (std::exchange(_isOwed, false))
        Inbox().Reopen(now);
    // It would lie over the offer to return to a race, which whoever joins another loses.
    const bool isFree = _context.Net->Offer() == Net::RejoinOffer::None && !isCovered && !IsRaceStarting();
    const bool isCard = invite && isFree && Inbox().IsBanner(now);
    if (isCard)
        ShowCard(invite, now);
    else
        HideCard();
    // Home gets the call only while the card doesn't show it and calls aren't muted, so it is
    // never offered twice. Null clears what home showed before.
    if (_context.Home) // where it can still be answered
        _context.Home->RefreshInvite(isCard || Inbox().Muted ? nullptr : invite.get(),
                                     invite ? InviteInbox::SecondsLeft(invite, now) : 0);
}

void InviteController::ShowCard(const Invite& invite, std::int64_t now)
{
    if (!_card)
        return;
    const std::int64_t left = InviteInbox::SecondsLeft(invite, now);
    // The shown call doesn't count: three live ones give "+2", a single one gives 0 and hides the
    // label. The count is made signed first, so that 0 less 1 is -1 and not a huge number.
    const auto others = static_cast<std::int64_t>(Inbox().LiveCount()) - 1;
    Kit::SetText(*_card, "invite-title", invite->FromNick);
    Kit::SetText(*_card, "invite-sub",
                 invite->Clan ? L::T("Klan Odası kurdu, gel kendi aramızda yarışalım")
                              : L::F("yarışa çağırıyor · {0} sn", left));
    if (auto* const line = _card->Find("invite-sub"))
        line->SetClass("invite__sub--clan", invite->Clan);
    Kit::SetText(*_card, "invite-more", "+" + std::to_string(others));
    Kit::SetHidden(*_card, "invite-more", others < 1);
    Portrait::SetFace(_card->Find("invite-face"), invite->FromElement);
    // The share of its time that a call has left: 0.5 at half time.
    if (_ring)
        _ring->SetFraction(static_cast<float>(left) / Core::Social::SocialRules::InviteTtlSeconds);
    // Slides in only when it wasn't shown yet. Later ticks just place it again, as the things it
    // stands beside may have moved.
    if (std::exchange(_isShown, true))
        FloatingCard::Place(*_card, *_context.Root);
    else
        FloatingCard::SlideIn(*_card, *_context.Root);
}

void InviteController::HideCard()
{
    // `_isShown` becomes true only past the check for a card in ShowCard(), so the card is there
    // whenever this goes on.
    if (std::exchange(_isShown, false))
        FloatingCard::SlideOut(*_card);
}

void InviteController::CallBack(const Invite& missed)
{
    if (!missed)
        return;
    const PlayerCard card{.Id = missed->FromId, .Nick = missed->FromNick, .Element = missed->FromElement};
    if (!CanCome(card))
        return; // it can be answered later
    // The missed call goes only once the friend can come; a refusal above leaves it in the list.
    // `card` has its own copies and doesn't depend on it.
    Inbox().ForgetMissed(card.Id);
    Changed();
    InviteFriend(card);
}

// ---- Calling others

bool InviteController::CanCome(const PlayerCard& card) const
{
    using Core::Social::Presence;
    const auto* const friends = ServiceLocator::TryGet<Backend::IFriendsService>();
    const auto* const entry = friends ? friends->Find(card.Id) : nullptr;
    // Only a private room can be full: with 4 seats, 4 on the roster leave no place. Outside one a
    // new room will be opened, so the roster doesn't matter.
    const bool isFull =
        _context.Lobby->InPrivateRoom() && std::ssize(_context.Net->Roster()) >= _context.Net->Match.Seats;
    // Only a known presence refuses. Someone who isn't among the friends gets past these two and
    // is held back by a full room alone. Each refusal tells the player why, so callers needn't.
    if (entry && entry->Presence == Presence::Offline)
        _context.Toast(L::F("{0} çevrim dışı", card.Nick));
    else if (entry && entry->Presence == Presence::Racing)
        _context.Toast(L::F("{0} şu an yarışta", card.Nick));
    else if (isFull)
        _context.Toast(L::T("Oda dolu"));
    else
        return true;
    return false;
}

void InviteController::InviteFriend(const PlayerCard& card)
{
    // Someone already in the room isn't checked, or a full room would raise a refusal for one of
    // its own. The sheets then close, and that is all.
    if (!IsHere(card.Id) && !CanCome(card))
        return;
    _context.Nav.CloseAll();
    if (IsHere(card.Id)) // since the button was drawn
        return;
    if (_context.Lobby->InPrivateRoom())
    {
        _context.Lobby->Invites().Call(card);
        return;
    }
    // Set before the room is asked for, so FlushPending() finds it however soon the room stands. A
    // friend called later takes the place of one still waiting.
    _pending = card;
    // A private room that is already being entered will do; opening another would get in its way.
    const bool isRoomComing = _context.Lobby->IsOpen() && _context.Net->IsEntering() &&
                              _context.Net->Mode() == Core::Modes::LobbyMode::Private;
    if (!isRoomComing)
        _context.Lobby->OpenRoom();
    // Each call takes a new number, so an old timer can't cancel a newer wait. With one friend
    // called at 0 s and another at 6 s, the timer at 10 s finds another number and does nothing,
    // and the second has until 16 s.
    _context.Root->After(RoomTimeoutMs,
                         [this, asked = ++_asked]
                         {
                             if (asked != _asked || !_pending)
                                 return;
                             Net::NetLog::Write("davet: oda 10 sn'de kurulamadi, cagri iptal");
                             _pending.reset();
                             _context.Toast(L::T("Oda kurulamadı, tekrar dene"));
                         });
}

void InviteController::FlushPending()
{
    if (!_pending || !_context.Lobby->InPrivateRoom())
        return;
    // Emptied before the call is made, so that a further flush doesn't call the same friend again.
    _context.Lobby->Invites().Call(*std::exchange(_pending, std::nullopt));
}

void InviteController::InviteToRoom(const PlayerCard& card, std::function<void()> refused) const
{
    auto* const invites = ServiceLocator::TryGet<Backend::IInviteService>();
    // Leaves without a word: neither `refused` nor a toast follows when there is no service or the
    // room isn't in its lobby state.
    if (!invites || _context.Net->State() != Net::NetState::Lobby)
        return;
    // The answer may come after the menu is gone. `alive` is checked before the context, held only
    // by reference, is touched; in that case `refused` isn't run either.
    invites->Send(card.Id, _context.Net->RoomCode(),
                  [&context = _context, alive = Ref<Ui::Element>(_context.Root.Get()), nick = card.Nick,
                   refused = std::move(refused)](bool isSent)
                  {
                      if (!alive)
                          return;
                      if (!isSent && refused)
                          refused();
                      context.Toast(isSent ? L::F("{0} çağrıldı", nick) : L::F("{0} çağrılamadı, tekrar dene", nick));
                  });
}

bool InviteController::IsHere(const std::string& account) const
{
    return std::ranges::any_of(_context.Net->Roster(), [&](const auto& peer) { return peer->Account == account; });
}

// What the player's card offers for a race; the first that fits wins. Someone in the room gets
// nothing, a live call offers to join, a missed one to call back, and otherwise a friend whose
// presence allows it can be called. So whoever has both a live and a missed call here is joined,
// not called back.
std::optional<PlayerCardPanel::Race> InviteController::RaceWith(const PlayerCard& card)
{
    if (IsHere(card.Id))
        return {};
    const auto& inbox = Inbox();
    for (std::size_t i = 0; i < inbox.LiveCount(); ++i)
        if (const Invite& invite = inbox.LiveAt(i); invite->FromId == card.Id)
            return PlayerCardPanel::Race{CallText(*invite), L::T("KATIL"), [this, invite] { Accept(invite); }};
    for (const Invite& invite : inbox.Missed())
        if (invite->FromId == card.Id)
            return PlayerCardPanel::Race{L::T("Seni çağırmıştı"), L::T("GERİ ÇAĞIR"),
                                         [this, invite] { CallBack(invite); }};
    const auto* const friends = ServiceLocator::TryGet<Backend::IFriendsService>();
    const auto* const entry = friends ? friends->Find(card.Id) : nullptr;
    // Unlike CanCome(), this needs a known entry that is a friend, so strangers get no button.
    if (!entry || entry->State != Core::Social::FriendState::Friend ||
        !Core::Social::FriendsLayout::CanInvite(entry->Presence))
        return {};
    return PlayerCardPanel::Race{{}, L::T("ÇAĞIR"), [this, card] { InviteFriend(card); }};
}
}
