#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "Core/Items/ItemKind.h"
#include "Core/Levels/LevelRef.h"
#include "Core/Meta/Shop/PendingWheel.h"
#include "Core/Meta/Story/Camp.h"
#include "Engine/Ui/Controls.h"
#include "Kit/ToastView.h"
#include "Services/LiveConfigService.h"
#include "UI/Menu/HomeSight.h"
#include "UI/Menu/MenuHabits.h"
#include "UI/Menu/MenuNavigator.h"

namespace Tornik
{
class Object;
}
namespace Tornik::Core::Lessons
{
enum class DemoVariant : std::uint8_t;
}
namespace Tornik::Runner
{
class ItemStudio;
class MenuMascot;
}
namespace Tornik::Core::Social
{
struct PlayerCard;
}
namespace Tornik::Services::Net
{
class NetService;
}

namespace Tornik::UI
{
class FocusNavigator;
class HomeScreen;
class HomeSets;
class InviteController;
class LobbyScreen;
class MenuCameraBreath;
class MenuStage;
class NowPlayingStrip;
class OpsCard;
class RoomCamera;
class OnlineSession;
class PartyController;
class ScreenCardView;
class StartLine;

enum class ClanPage : std::uint8_t
{
    Start,
    Chest, // the one that waits to be opened
    Meet   // into its room
};

// What the sheets and screens of one main menu share. The main menu fills it before it makes them; what a scene lacks
// is none.
struct MenuContext
{
    Ref<Ui::DocumentRoot> Root;
    MenuNavigator Nav;
    HomeSight Sight{*this};
    MenuHabits Habits;

    Ref<Object> Camera;
    Ref<Runner::MenuMascot> Mascot;            // the player's own character
    std::shared_ptr<Runner::ItemStudio> Icons; // made when a picture is asked for that no file has
    Ref<MenuCameraBreath> Breath;
    Ref<HomeSets> Sets; // the places behind home
    MenuStage* Stage = nullptr;
    RoomCamera* Room = nullptr;
    HomeScreen* Home = nullptr;
    FocusNavigator* Focus = nullptr;
    NowPlayingStrip* NowPlaying = nullptr;
    OpsCard* Ops = nullptr;          // what the backend has to say
    ScreenCardView* Cards = nullptr; // at the first visit of a screen
    std::unique_ptr<ToastView> Toaster;

    // Racing with others. All of them are there, or none.
    Services::Net::NetService* Net = nullptr;
    Ref<StartLine> Line; // on which the players of a room stand
    LobbyScreen* Lobby = nullptr;
    OnlineSession* Online = nullptr;
    InviteController* Invites = nullptr;
    PartyController* Party = nullptr;

    // Into races. What is raced lies in the session; the texts are the curtain's.
    std::function<void(std::string title, std::string subtitle)> Play;
    std::function<void()> PlayOnline;                      // the one that a room has started; nothing comes before it
    std::function<void(std::string_view via)> StartGuided; // the first one, which teaches
    std::function<bool(std::string_view via)> StartCamp;   // where the player has got to; false when it can't be now
    std::function<void(Core::Meta::CampStep, bool isWatched)> StartLesson;    // a single one
    std::function<void(Core::ItemKind, Core::Lessons::DemoVariant)> PlayDemo; // of an item, from the album
    std::function<void()> OpenFriends;                                        // none as long as there are no friends
    std::function<void()> OpenStory;                                          // the map
    std::function<void()> ReplayIntro;                                        // the opening film
    std::function<void(Core::LevelRef current)> PickTrack;                    // for the room, on the map
    // None as long as there is nothing of the kind.
    std::function<void()> OpenProfile;
    std::function<void()> OpenCrownShop;
    std::function<void()> OpenInvites; // to bring friends into the game
    std::function<void(ClanPage)> OpenClan;
    std::function<bool(const Core::Meta::PendingWheel&)> OpenWheel; // false when it can't be shown now

    [[nodiscard]] bool InLobby() const;
    [[nodiscard]] bool IsBusy(); // something before home has the player's attention
    [[nodiscard]] bool CampOn() const { return StartCamp && Services::LiveConfigService::Config().Camp; }

    // The card of a player whose face was pressed, over whatever is open; for the player the own page. A character or
    // rating of -1 isn't known: the card asks for it.
    void ShowPlayer(const Core::Social::PlayerCard& player);

    void Toast(std::string_view text) const
    {
        if (Toaster && !text.empty())
            Toaster->Show(text);
    }
};
}
