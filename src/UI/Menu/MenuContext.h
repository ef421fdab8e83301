#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "Core/Meta/Story/Camp.h"
#include "Engine/Ui/Controls.h"
#include "Services/LiveConfigService.h"
#include "UI/Kit/ToastView.h"
#include "UI/Menu/MenuNavigator.h"

namespace Tornik
{
class Object;
}
namespace Tornik::Runner
{
class MenuMascot;
}

namespace Tornik::UI
{
class FocusNavigator;
class HomeScreen;
class MenuCameraBreath;
class RoomCamera;

// What the sheets and screens of one main menu share. The main menu fills it before it makes them; what a scene lacks
// is none.
struct MenuContext
{
    Ref<Ui::DocumentRoot> Root;
    MenuNavigator Nav;

    Ref<Object> Camera;
    Ref<Runner::MenuMascot> Mascot; // the player's own character
    Ref<MenuCameraBreath> Breath;
    RoomCamera* Room = nullptr;
    HomeScreen* Home = nullptr;
    FocusNavigator* Focus = nullptr;
    std::unique_ptr<ToastView> Toaster;

    // Into races. What is raced lies in the session; the texts are the curtain's.
    std::function<void(std::string title, std::string subtitle)> Play;
    std::function<void()> PlayNext;                        // the story's next one
    std::function<void(std::string_view via)> StartGuided; // the first one, which teaches
    std::function<bool(std::string_view via)> StartCamp;   // where the player has got to; false when it can't be now
    std::function<void(Core::Meta::CampStep, bool isWatched)> StartLesson; // a single one
    std::function<void()> OpenFriends;                                     // none as long as there are no friends
    std::function<void()> OpenStory;                                       // the map
    std::function<void()> ReplayIntro;                                     // the opening film

    [[nodiscard]] bool CampOn() const { return StartCamp && Services::LiveConfigService::Config().Camp; }

    // To the story, for who has to race there first.
    void GoToStory() const { OpenStory ? OpenStory() : PlayNext(); }

    void Toast(std::string_view text) const
    {
        if (Toaster && !text.empty())
            Toaster->Show(text);
    }
};
}
