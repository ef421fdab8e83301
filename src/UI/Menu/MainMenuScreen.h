#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Scene/Component.h"
#include "Kit/FocusNavigator.h"
#include "Kit/WhenReleased.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Menu/MenuStage.h"
#include "UI/Menu/RoomCamera.h"
#include "UI/Menu/ScreenCardView.h"
#include "UI/System/OpsCard.h"

namespace Tornik::Services
{
class GameSession;
}

namespace Tornik::UI
{
class HomeSets;
class NowPlayingStrip;
class OnlineMenu;
class StartLine;
class TestAdOverlay;

// The main menu: puts its screens together, decides what the player sees first, and is the only way into a race. It is
// made anew whenever the game comes back to the menu.
class MainMenuScreen final : public Component
{
public:
    // What the scene has; each may be none.
    struct Parts
    {
        Ref<Object> Camera;
        Ref<Runner::MenuMascot> Mascot;
        Ref<HomeSets> Sets;
        Ref<StartLine> Line;
    };
    explicit MainMenuScreen(Parts parts);
    ~MainMenuScreen() override;

    void Started() override;
    void Frame() override;
    void LateFrame() override;
    void Destroyed() override;

    [[nodiscard]] MenuContext& Context() { return _context; }

private:
    // ---- MainMenuScreen.cpp
    void OpenDocument();
    void AddSheets();
    void SetUpFocus();
    void FollowProgress();
    void ShowHomeWorld() const;
    void NoticePad();

    // ---- MainMenuScreen.Backend.cpp
    void FollowBackend();
    bool AskWhatComesFirst(); // over whatever is open; whether this build has to be updated
    bool ShowOps();           // the same of the update alone
    void AskForSave();
    void TellInviteNews();

    // ---- MainMenuScreen.Launch.cpp
    void BeginWithFilm(const Services::GameSession& session, bool mayRejoin); // or without it
    void AfterIntro();
    [[nodiscard]] bool LeadsOn() const; // away from home, as soon as it may
    void TellNews();                    // whenever home is seen
    void BringGifts();
    void AskName();
    void AnswerReturn(Services::GameSession& session);
    void ReturnToMap(const Services::GameSession& session) const;
    void ReturnToAlbum(Services::GameSession& session) const;
    void Play(const std::string& title, const std::string& subtitle);
    void PlayOnline();
    void StartGuided(std::string_view via);
    bool StartCamp(std::string_view via);
    void PlayDemo(Core::ItemKind item, Core::Lessons::DemoVariant variant);
    void StartLesson(Core::Meta::CampStep lesson, bool isWatched);
    bool StartWarmup();  // when one is due before the race that was asked for
    bool OfferNewCamp(); // whether the player is on the way there
    bool LoadRace(std::string title, std::string subtitle);
    [[nodiscard]] static bool MustWait(double until); // for the save from the cloud, or a scene that loads
    void AnnounceModes();

    Parts _parts;
    MenuContext _context;
    MenuStage _stage{_context};
    std::unique_ptr<HomeScreen> _home;
    std::unique_ptr<RoomCamera> _room;
    std::unique_ptr<OnlineMenu> _online; // none without the service
    std::unique_ptr<FocusNavigator> _focus;
    std::unique_ptr<NowPlayingStrip> _strip;
    std::unique_ptr<OpsCard> _ops;
    std::shared_ptr<TestAdOverlay> _ad;
    std::unique_ptr<ScreenCardView> _cards;
    std::vector<Subscription> _subscriptions;
    std::optional<bool> _hadPad;
    Ui::Job _decision;      // about what comes next is put off
    bool _isHeldUp = false; // on the way, by an update, which may turn out not to be needed
    WhenReleased _whenReleased;
    bool _isAtHome = false; // the way has led here, and not on
    bool _hasBroughtGifts = false;
    std::function<void()> _loadRace; // waits until the curtain is open
    bool _mustReload = false;        // once no film and no load goes on: the save is another one
    double _startedAt = 0;           // real time
    std::string _guidedVia;          // not empty while the first race waits to begin
    double _guidedUntil = 0;         // real time until which it waits for the cloud
};
}
