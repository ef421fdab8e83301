#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "Base/Event.h"
#include "Core/Social/PendingInvites.h"
#include "Core/Social/PlayerCard.h"
#include "Engine/Ui/Controls.h"
#include "UI/Friends/FriendRowView.h"

namespace Tornik::UI
{
class LobbyScreen;
struct MenuContext;

// Whom the player may call into the room, and who was called and hasn't come yet. In a clan's room these are the mates
// of the clan. While the list is open every row stays where it is, also of who comes or goes: a tap calls whom it
// meant.
class LobbyInvites
{
public:
    LobbyInvites(MenuContext& context, LobbyScreen& lobby, Ui::Element& root);

    [[nodiscard]] bool IsOpen() const { return _isOpen; }
    void SetOpen(bool isOpen);
    void Arm(); // it opens by itself as soon as the new room can be joined and there is somebody to call
    void Clear();
    void Refresh();
    void Call(const Core::Social::PlayerCard& card); // and shows who is awaited
    [[nodiscard]] const Core::Social::PendingInvites& Pending() const { return _pending; }
    [[nodiscard]] std::span<const Core::Social::PendingInvites::Entry> Items() const { return _pending.Items(); }

private:
    using FriendEntry = Core::Social::FriendEntry;
    struct Row
    {
        std::string Id;
        FriendRowView View;
    };

    [[nodiscard]] std::vector<FriendEntry> Online() const;
    [[nodiscard]] std::vector<FriendEntry> ClanMates() const;
    [[nodiscard]] bool CanCall(const FriendEntry& entry) const;
    [[nodiscard]] bool HasRoom() const;
    void RefreshRows(const std::vector<FriendEntry>& listed, bool areAllHere);
    void AddRow(const Core::Social::PlayerCard& card);
    void Fill(FriendRowView& row, const FriendEntry& entry, bool hasRoom);
    void Place() const;

    MenuContext& _context;
    LobbyScreen& _lobby;
    Ui::Element& _root;
    Ref<Ui::Element> _panel;
    Ref<Ui::ScrollView> _list;
    Core::Social::PendingInvites _pending;
    std::vector<Row> _rows;  // since the list was opened
    bool _isClan = false;    // they are mates
    bool _hasListed = false; // somebody
    bool _isOpen = false;
    bool _isArmed = false;
    std::array<Subscription, 2> _subscriptions;
};
}
