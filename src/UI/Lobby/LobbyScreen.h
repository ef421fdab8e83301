#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <string>

#include "Base/Event.h"
#include "Core/Levels/LevelRef.h"
#include "Engine/Ui/Controls.h"
#include "Kit/QuickTaps.h"
#include "UI/Lobby/LobbyDrawer.h"
#include "UI/Lobby/LobbyInvites.h"
#include "UI/Lobby/LobbySeats.h"
#include "UI/Lobby/LobbyTrackCard.h"
#include "UI/Lobby/LobbyVote.h"
#include "UI/Menu/MenuLayer.h"

namespace Tornik::Core::Clan
{
struct ClanRoomTicket;
}
namespace Tornik::Core::Modes
{
class RoomSetup;
}

namespace Tornik::UI
{
struct MenuContext;

// Where the players of a room wait for their race: on a start line, with their names above them. It shows whatever the
// online service says of the room and lies under all sheets.
class LobbyScreen final : public IMenuLayer
{
public:
    explicit LobbyScreen(MenuContext& context); // which has all that is online, and the element "lobby"

    // ---- Ways in. Whoever has no name yet is asked for one first.
    void OpenQuickMatch();
    void OpenCupMatch();
    void OpenPrivateRoom(); // by way of its setup
    void OpenRoom();        // as the last one was, for a friend to be called into
    void OpenFriendlyRoom(const Core::Modes::RoomSetup& setup);
    void JoinInvite(const std::string& room, const std::string& invite);
    void OpenClanRoom();
    void JoinClanRoom(const Core::Clan::ClanRoomTicket& ticket);
    void Open(); // the room that there is
    // For a room that can't be entered yet. The wish holds until the player goes anywhere else.
    [[nodiscard]] std::int32_t BeginWish() { return ++_wish; }
    [[nodiscard]] bool IsStillWished(std::int32_t wish) const;

    // ---- Of the room
    void SetTrack(Core::LevelRef track);
    void ApplyRoomSettings(const Core::Modes::RoomSetup& setup);
    void StartSeriesAgain();
    [[nodiscard]] bool InPrivateRoom() const;                 // that can be joined
    [[nodiscard]] bool IsCutOff() const { return _isCutOff; } // there is no room, and none to be expected

    // ---- Into the race
    void HideForRace();
    bool TryRevealVote(Core::LevelRef track, std::function<void()> done);

    void Refresh();
    void Close(); // leaves the room
    void LateFrame();

    [[nodiscard]] bool IsOpen() const override { return _isOpen; }
    [[nodiscard]] bool HidesChrome() const override { return true; }
    [[nodiscard]] MenuScene Scene() const override { return MenuScene::Lobby; }
    void Back() override;
    void Cover(bool covered) override;

    [[nodiscard]] Ui::Element* RootElement() const { return &_root; }
    [[nodiscard]] LobbySeats& Seats() { return _seats; }
    [[nodiscard]] LobbyDrawer& Drawer() { return _drawer; }
    [[nodiscard]] LobbyInvites& Invites() { return _invites; }

private:
    void Bind(std::string_view button, std::function<void()> act) const;
    void AfterName(std::function<void()> then) const;
    void Search(bool isCup);
    void Enter(std::function<void()> ask);
    void TryAgain();
    void FitSafeArea();
    void ToggleReady();
    [[nodiscard]] bool CanBeReady() const;
    void StartRace() const;
    void Leave();
    void RaceBots();
    void GoLeague();
    void RefreshButtons() const;
    void RefreshCountdown();
    void RefreshClan() const;
    void NoticeConnection();

    MenuContext& _context;
    Services::Net::NetService& _net;
    Ui::Element& _root;
    LobbySeats _seats;
    LobbyDrawer _drawer;
    LobbyInvites _invites;
    LobbyTrackCard _track;
    QuickTaps _taps;      // on the way out, which lies below that of sheets
    QuickTaps _readyTaps; // the second would take the player's word back
    LobbyVote _vote;
    bool _isOpen = false;
    std::int32_t _countdown = -1; // that it last showed
    std::string _loggedSub;
    std::int32_t _wish = 0;
    std::function<void()> _ask; // for the room that the player wants to be in
    double _outsideSince = -1;  // real time; -1 in a room that can be reached
    bool _isCutOff = false;
    bool _needsBots = false; // nobody else will come
    std::array<Subscription, 5> _subscriptions;
};
}
