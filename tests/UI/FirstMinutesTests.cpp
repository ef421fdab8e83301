#include <cmath>

#include "Base/Text.h"
#include "Engine/Audio/AudioOutput.h"
#include "Engine/Input/InputDevices.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Ui/Panel.h"
#include "Services/Backend/FakeOps.h"
#include "Services/GameSession.h"
#include "Services/LiveConfigService.h"
#include "Services/PlayerSettings.h"
#include "Services/Save/CloudSave.h"
#include "Services/SceneFlow.h"
#include "Services/SceneOverlay.h"
#include "Services/ServicesTest.h"
#include "UI/Film/IntroCinematic.h"
#include "UI/GameScenes.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Menu/MainMenuScreen.h"

namespace Tornik::UI
{
namespace
{
using namespace Services;

enum class Device
{
    Mouse,
    Keys,
    Gamepad
};

// Somebody new, who has one device and no other.
class FirstMinutes : public Tests::ServicesTest, public testing::WithParamInterface<Device>
{
protected:
    FirstMinutes()
    {
        TheApplication.AddPart(_screen);
        DefineScenes();
        Scenes::Load("Boot");
        if (GetParam() == Device::Gamepad)
            TheApplication.Queue({.What = InputEvent::Kind::PadConnected, .Pad = 1, .Text = "Pad"});
        Frames(2);
    }
    ~FirstMinutes() override { TheApplication.RemovePart(_screen); }

    void Press(std::int32_t key, std::int32_t button)
    {
        for (const bool isDown : {true, false})
        {
            if (GetParam() == Device::Keys)
                TheApplication.Queue(
                    {.What = isDown ? InputEvent::Kind::KeyDown : InputEvent::Kind::KeyUp, .Key = key});
            else
                TheApplication.Queue(
                    {.What = InputEvent::Kind::PadButton, .Pad = 1, .Code = button, .Value = isDown ? 1.0f : 0.0f});
            Frames(2);
        }
        Frames(8);
    }
    void Tap(const Ui::Element& target)
    {
        const Vec2 place = _screen.ToPixels(target.WorldRect().Center());
        for (const auto what :
             {InputEvent::Kind::PointerMove, InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp})
        {
            TheApplication.Queue({.What = what, .Position = place});
            Frames(2);
        }
        Frames(8);
    }
    void Submit()
    {
        if (GetParam() == Device::Mouse)
            Tap(_screen.Root());
        else
            Press(Keys::Enter, PadButtons::South);
    }
    void Back(const char* close)
    {
        if (GetParam() == Device::Mouse)
            Tap(*Find(close));
        else
            Press(Keys::Escape, PadButtons::East);
        Frames(30);
    }

    [[nodiscard]] Ui::Element* Find(std::string_view name) { return _screen.Root().Find(name); }
    static MenuContext& Menu() { return Scenes::Current().GetAll<MainMenuScreen>().front()->Context(); }
    static bool IsIn(const char* scene)
    {
        return Scenes::Current().Name == scene && !ServiceLocator::Get<SceneFlow>().IsLoading();
    }
    // Goes there step by step, always the way that is still the longer one.
    void GoTo(const Ui::Element& target)
    {
        for (int step = 0; step < 30 && Menu().Focus->Current() != &target; ++step)
        {
            const Ui::Element* const at = Menu().Focus->Current();
            const Vec2 way = at ? target.WorldRect().Center() - at->WorldRect().Center() : Vec2{0, 1};
            if (std::abs(way.X) > std::abs(way.Y) * 1.2f)
                way.X > 0 ? Press(Keys::Right, PadButtons::Right) : Press(Keys::Left, PadButtons::Left);
            else
                way.Y > 0 ? Press(Keys::Down, PadButtons::Down) : Press(Keys::Up, PadButtons::Up);
        }
        EXPECT_EQ(Menu().Focus->Current(), &target) << target.Name();
    }
    void Choose(const Ui::Element& target)
    {
        ASSERT_TRUE(target.IsShown()) << target.Name();
        if (GetParam() == Device::Mouse)
        {
            Tap(target);
            return;
        }
        GoTo(target);
        Submit();
    }
    void Choose(const char* name) { Choose(*Menu().Root->Find(name)); }
    void ChooseKey(std::string_view letter)
    {
        for (const auto* const key : Menu().Root->All<Ui::Button>("kb__key"))
            if (key->IsShown() && Text::ToUpperTurkish(key->Text()) == letter)
            {
                Choose(*key);
                return;
            }
    }
    // From the start of the game to what follows the name.
    void SayWhoOneIs()
    {
        ASSERT_TRUE(RunUntil([] { return Scenes::Current().Name == "MainMenu" && !SceneOverlay::Covering(); }));
        if (IntroCinematic::Playing()) // once in a run
        {
            Frames(150);
            EXPECT_THAT(Events->Names, testing::Not(testing::Contains("path_seen"))) << "nobody sees the hand yet";
            Submit();
            Frames(150);
            EXPECT_FALSE(IntroCinematic::Playing());
        }
        ASSERT_TRUE(RunUntil([] { return IsIn("MainMenu") && Menu().Nav.AnyOpen(); }));
        Frames(30);
        for (const char* const key : {"A", "D", "A"})
            ChooseKey(key);
        if (GetParam() == Device::Gamepad)
            Press(0, PadButtons::Start);
        else
            ChooseKey("TAMAM");
        EXPECT_EQ(PlayerProfile::Nick(), "Ada");
        Frames(60);
    }
    // As somebody races who only knows that there are two buttons.
    void StumbleThroughTheRace()
    {
        for (int i = 0; i < 300 && IsIn("Race"); ++i)
        {
            const bool isDuck = i % 3 == 2;
            const Ui::Element* const button = Find(isDuck ? "btn-slide" : "btn-jump");
            if (GetParam() != Device::Mouse)
                isDuck ? Press(Keys::Down, PadButtons::East) : Press(Keys::Space, PadButtons::South);
            else if (button && button->IsShown())
                Tap(*button);
            Frames(15);
        }
    }

private:
    InputDevices _devices{TheApplication};
    AudioOutput _sound{TheApplication};
    Ui::Panel _screen;
};
}

TEST_P(FirstMinutes, LeadIntoTheCampAndBackToIt)
{
    Scenes::Define("Race", [](Scene&) {});
    SayWhoOneIs();
    Choose("guide-learn");
    const auto isInCamp = []
    {
        return Scenes::Current().Name == "Race" && std::get_if<CampRequest>(&GameSession::Current().Next) &&
               !ServiceLocator::Get<SceneFlow>().IsLoading();
    };
    EXPECT_TRUE(RunUntil(isInCamp));
    auto& flow = ServiceLocator::Get<SceneFlow>();
    flow.LoadAsync(GameScene::MainMenu).Forget(); // not now
    ASSERT_TRUE(RunUntil([] { return Scenes::Current().Name == "MainMenu"; }));
    ASSERT_TRUE(flow.IsLoading());
    Save::CloudSave::StateReplaced()(); // behind the curtain: the menu shows a save that is gone
    const auto loads = flow.Loads();
    ASSERT_TRUE(RunUntil([&] { return flow.Loads() > loads && !SceneFlow::IsRacing(); }));
    Frames(30);

    Choose("play");
    EXPECT_TRUE(RunUntil(isInCamp));
}

TEST_P(FirstMinutes, LetWhoSkipsTheGuideRaceAtOnce)
{
    Scenes::Define("Race", [](Scene&) {});
    SayWhoOneIs();
    Choose("guide-skip");
    ASSERT_TRUE(RunUntil([] { return !Menu().Nav.AnyOpen(); }));
    Frames(30);
    Choose("play");
    EXPECT_TRUE(RunUntil([] { return IsIn("Race"); }));
    EXPECT_TRUE(std::get_if<RaceRequest>(&GameSession::Current().Next));
}

TEST_P(FirstMinutes, LeadThroughARaceHomeAndOn)
{
    ASSERT_TRUE(LiveConfigService::Store(R"({"Camp":false,"_version":3})"));
    SayWhoOneIs();
    if (Menu().Nav.AnyOpen())
        Choose("guide-skip");
    ASSERT_TRUE(RunUntil([] { return !Menu().Nav.AnyOpen(); }));
    Frames(30);
    Choose("play");
    ASSERT_TRUE(RunUntil([] { return IsIn("Race"); }));
    StumbleThroughTheRace();
    ASSERT_TRUE(RunUntil([] { return IsIn("Results"); }));
    for (int press = 0; press < 4 && IsIn("Results"); ++press) // the first one hurries the show on
    {
        Frames(60);
        if (GetParam() == Device::Mouse && press > 0)
            Tap(*Find("res-primary"));
        else
            Submit();
    }
    ASSERT_TRUE(RunUntil([] { return IsIn("MainMenu"); }));
    Frames(150); // home's places pop open
    EXPECT_EQ(SaveService::State().RacesPlayed, 1);
    EXPECT_EQ(Menu().Nav.StackText(), "");

    if (GetParam() != Device::Mouse)
    {
        GoTo(*Find("adventure-card"));
        Press(Keys::Up, PadButtons::Up);
        EXPECT_EQ(Menu().Focus->Current(), Find("wallet-gem")) << "what lies above it";
    }
    if (GetParam() == Device::Mouse)
    {
        Choose("stage-hit");
        Frames(60);
        EXPECT_EQ(Menu().Nav.StackText(), "chars-sheet") << "a tap on the character leads into its room";
        Back("room-back");
    }
    Choose("settings");
    Frames(30);
    EXPECT_EQ(Menu().Nav.StackText(), "settings-sheet");
    Choose("tab-2");
    Back("settings-close");
    EXPECT_FALSE(Menu().Nav.AnyOpen());

    Choose("adventure-card");
    Frames(60);
    for (int picture = 0; picture < 5 && IsIn("MainMenu"); ++picture) // the world's story, then its first race
    {
        Choose("comic-next");
        Frames(30);
    }
    EXPECT_TRUE(RunUntil([] { return IsIn("Race"); }));
    LiveConfigService::Store("{}");
    LiveConfigService::ApplyPending();
}

// Where the home screen doesn't come first, the race that teaches begins by itself.
TEST_P(FirstMinutes, MayBeginWithARace)
{
    Scenes::Define("Race", [](Scene&) {});
    ASSERT_TRUE(LiveConfigService::Store(R"({"HomeFirst":false,"_version":3})"));
    PlayerProfile::SetNick("Ada", false);
    const auto isGuided = []
    {
        IntroCinematic::SkipIfPlaying();
        const auto* const race = std::get_if<RaceRequest>(&GameSession::Current().Next);
        return Scenes::Current().Name == "Race" && race && race->IsGuided;
    };
    EXPECT_TRUE(RunUntil(isGuided));
    LiveConfigService::Store("{}");
    LiveConfigService::ApplyPending();
}

INSTANTIATE_TEST_SUITE_P(With, FirstMinutes, testing::Values(Device::Mouse, Device::Keys, Device::Gamepad),
                         [](const auto& test) {
                             return test.param == Device::Mouse  ? "Mouse"
                                    : test.param == Device::Keys ? "Keys"
                                                                 : "Gamepad";
                         });

class FirstRoom : public FirstMinutes
{
};
INSTANTIATE_TEST_SUITE_P(With, FirstRoom, testing::Values(Device::Mouse));

TEST_P(FirstRoom, EndsTheFilm)
{
    PlayerProfile::SetNick("Deniz");
    if (!RunUntil([] { return IntroCinematic::Playing() && !SceneOverlay::Covering(); }))
        GTEST_SKIP() << "it plays once in a run";
    Menu().Toaster->Show("+50 coin");
    Frames(5);
    EXPECT_FALSE(Find("menu-toast")->IsShown()) << "nobody sees it below the film";
    Menu().Lobby->Open();
    EXPECT_FALSE(IntroCinematic::Playing());
    Frames(60);
    EXPECT_TRUE(Find("menu-toast")->IsShown());
    EXPECT_TRUE(Menu().Root->Find("lobby-back")->IsShown());
    EXPECT_FALSE(Menu().Nav.AnyOpen());
}

TEST_P(FirstRoom, AnUpdateThatIsNoLongerNeededHoldsNobodyUp)
{
    const auto ops = std::make_shared<Tests::FakeOps>();
    ops->Known.emplace().MinBuildAndroid = "29990101.0000";
    Backend::OpsPlatform::Current = Core::Meta::OpsRules::Android;
    ServiceLocator::Register<Backend::IOpsService>(ops);
    const auto isAsked = [](std::string_view sheet)
    {
        IntroCinematic::SkipIfPlaying();
        return IsIn("MainMenu") && Menu().Nav.StackText() == sheet;
    };
    EXPECT_TRUE(RunUntil([&] { return isAsked("update-sheet"); }));
    ops->Known.emplace();
    ops->Changed()();
    EXPECT_TRUE(RunUntil([&] { return isAsked("nick-sheet"); }));
    Backend::OpsPlatform::Current.clear();
}
}
