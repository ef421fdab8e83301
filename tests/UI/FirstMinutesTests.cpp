#include <cmath>

#include "Base/Text.h"
#include "Engine/Audio/AudioOutput.h"
#include "Engine/Input/InputDevices.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Ui/Panel.h"
#include "Services/GameSession.h"
#include "Services/LiveConfigService.h"
#include "Services/PlayerSettings.h"
#include "Services/Save/CloudSave.h"
#include "Services/SceneFlow.h"
#include "Services/SceneOverlay.h"
#include "Services/ServicesTest.h"
#include "UI/Film/IntroCinematic.h"
#include "UI/GameScenes.h"
#include "UI/Menu/MainMenuScreen.h"

namespace Tornik::UI
{
namespace
{
using namespace Services;

enum class Device
{
    Keys,
    Gamepad
};

// Somebody new who has no pointer: a name, the training camp, a look at the settings, the camp again.
class FirstMinutes : public Tests::ServicesTest, public testing::WithParamInterface<Device>
{
protected:
    FirstMinutes()
    {
        TheApplication.AddPart(_screen);
        DefineScenes();
        Scenes::Define("Race", [](Scene&) {});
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
    void Submit() { Press(Keys::Enter, PadButtons::South); }
    void Back() { Press(Keys::Escape, PadButtons::East); }

    static MenuContext& Menu() { return Scenes::Current().GetAll<MainMenuScreen>().front()->Context(); }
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
    void Choose(const char* name)
    {
        GoTo(*Menu().Root->Find(name));
        Submit();
    }
    void ChooseKey(std::string_view letter)
    {
        for (const auto* const key : Menu().Root->All<Ui::Button>("kb__key"))
            if (Text::ToUpperTurkish(key->Text()) == letter)
            {
                GoTo(*key);
                Submit();
                return;
            }
    }

private:
    InputDevices _devices{TheApplication};
    AudioOutput _sound{TheApplication};
    Ui::Panel _screen;
};
}

TEST_P(FirstMinutes, NeedNoPointer)
{
    ASSERT_TRUE(RunUntil(
        [] { return Scenes::Current().Name == "MainMenu" && !ServiceLocator::Get<SceneOverlay>().Covering(); }));
    if (IntroCinematic::Playing()) // once in a run
    {
        Submit();
        Frames(150);
        EXPECT_FALSE(IntroCinematic::Playing());
    }
    ASSERT_TRUE(RunUntil(
        []
        {
            return Scenes::Current().Name == "MainMenu" && !ServiceLocator::Get<SceneOverlay>().Covering() &&
                   Menu().Nav.AnyOpen();
        }));
    Frames(30);
    for (const char* const key : {"A", "D", "A", "TAMAM"})
        ChooseKey(key);
    EXPECT_EQ(PlayerProfile::Nick(), "Ada");
    Frames(60);
    Choose("guide-learn");
    const auto isInCamp = []
    {
        return Scenes::Current().Name == "Race" && GameSession::Current().CampRequested &&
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

    GoTo(*Menu().Root->Find("profile"));
    Choose("settings");
    Frames(30);
    EXPECT_EQ(Menu().Nav.StackText(), "settings-sheet");
    Choose("tab-2");
    Back();
    EXPECT_FALSE(Menu().Nav.AnyOpen());
    Frames(30);

    Choose("play");
    EXPECT_TRUE(RunUntil(isInCamp));
}

// Where the home screen doesn't come first, the race that teaches begins by itself.
TEST_P(FirstMinutes, MayBeginWithARace)
{
    ASSERT_TRUE(LiveConfigService::Store(R"({"HomeFirst":false,"_version":3})"));
    PlayerProfile::SetNick("Ada", false);
    const auto isGuided = []
    {
        IntroCinematic::SkipIfPlaying();
        return Scenes::Current().Name == "Race" && GameSession::Current().TutorialRequested;
    };
    EXPECT_TRUE(RunUntil(isGuided));
    EXPECT_FALSE(GameSession::Current().CampRequested);
    LiveConfigService::Store("{}");
    LiveConfigService::ApplyPending();
}

INSTANTIATE_TEST_SUITE_P(With, FirstMinutes, testing::Values(Device::Keys, Device::Gamepad),
                         [](const auto& test) { return test.param == Device::Keys ? "Keys" : "Gamepad"; });
}
