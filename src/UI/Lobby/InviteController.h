#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "Base/Event.h"
#include "Core/Clan/ClanFeedCard.h"
#include "Core/Social/InviteInbox.h"
#include "Core/Social/PlayerCard.h"
#include "Engine/Ui/Controls.h"
#include "Kit/PlayerCard/PlayerCardPanel.h"
#include "Kit/QuickTaps.h"

namespace Tornik::UI
{
class RingGauge;
struct MenuContext;

// Invitations into races. Those that the player gets come up on a card; those that the player sends need a room, which
// is made first if there is none.
class InviteController
{
public:
    using Invite = Core::Social::RaceInviteRef;

    explicit InviteController(MenuContext& context); // which has the online service
    void Start();                                    // once all sheets are there

    [[nodiscard]] static Core::Social::InviteInbox& Inbox(); // goes on while the menu is away
    [[nodiscard]] static std::int64_t Now();                 // Unix seconds
    // "Calls you", and how long that holds.
    [[nodiscard]] static std::string CallText(const Core::Social::RaceInvite& invite);
    Event<> Changed; // the inbox
    Event<> Ticked;  // every second

    void SetMuted(bool isMuted); // for this run
    void Accept(const Invite& invite);
    void Decline();
    void Reopen();
    void CallBack(const Invite& missed);
    void InviteFriend(const Core::Social::PlayerCard& card);
    // The one that there is. `refused` runs when the friend hasn't been told.
    void InviteToRoom(const Core::Social::PlayerCard& card, std::function<void()> refused = {}) const;
    [[nodiscard]] bool IsHere(const std::string& account) const; // in the player's room
    // What a player's card offers: to answer them, or to call them.
    [[nodiscard]] std::optional<PlayerCardPanel::Race> RaceWith(const Core::Social::PlayerCard& card);
    void FlushPending();                       // the friend who waited for a room
    void ForgetPending() { _pending.reset(); } // the room isn't wanted any more

private:
    void Receive(const Invite& invite);
    void ReceiveCall(const Core::Clan::ClanRoomCall& call);
    void ForgetBlocked();
    [[nodiscard]] bool ForgetOwnRoom() const; // whether somebody called the player to where they are
    void Join(const Invite& invite);          // after the player has a name
    void Enter(const Invite& invite);
    void JoinClanRoom(const std::string& room) const;
    [[nodiscard]] bool CanCome(const Core::Social::PlayerCard& card) const; // else it says why not
    void Tick();
    [[nodiscard]] bool IsRaceStarting() const;
    void Render();
    void ShowCard(const Invite& invite, std::int64_t now);
    void HideCard();

    MenuContext& _context;
    Ref<Ui::Element> _card;
    Ref<RingGauge> _ring;
    bool _isShown = false;
    bool _isOwed = false; // it was due while nobody could see it
    QuickTaps _taps;      // on the call on top, behind which the next one comes up
    std::optional<Core::Social::PlayerCard> _pending;
    std::int32_t _asked = 0; // rooms for friends; only the newest one can run out of time
    std::array<Subscription, 3> _subscriptions;
};
}
