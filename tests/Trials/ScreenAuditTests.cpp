#include <fstream>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "../TestSupport.h"
#include "Base/Dates.h"
#include "Base/Text.h"
#include "Engine/Application.h"
#include "Engine/Audio/AudioOutput.h"
#include "Engine/Device/Device.h"
#include "Engine/Input/InputDevices.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Ui/Panel.h"
#include "Kit/SafeAreaPadding.h"
#include "Services/AutoTest.h"
#include "Services/GameSession.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "Trials/Audit/UiFitAudit.h"
#include "Trials/Trials.h"
#include "UI/GameScenes.h"

// Every screen of the game, in both languages and on windows of all shapes, as a player finds it.
namespace Tornik::UI
{
namespace
{
// The words after --autotest that open it, when it stands still, in seconds of the game, and the names of buttons that
// are pressed then, one after the other.
struct ScreenToSee
{
    const char* Command;
    double Seconds = 6;
    const char* Presses = "";
};

// One line for each screen, and one more for each state in which it looks different.
const ScreenToSee Screens[] = {
    {"", 15}, // home, after the film
    {"film", 8.5},
    {"tiles"},
    {"tiles full"},
    {"nick"},
    {"settings 0"},
    {"settings 0", 6, "lang-open"},
    {"settings 1"},
    {"settings 1", 6, "key-map"},
    {"settings 2"},
    {"settings 3"},
    {"settings 3", 6, "acct-delete"},
    {"settings 4"},
    {"settings 4", 6, "help-credits"},
    {"map 0 4"},
    {"map 1 10"},
    {"map 2 9"},
    {"map 3 2", 6, "map-medal-4"}, // which is shut
    {"map 4 3"},
    {"map 2 3 room"},
    {"map 0 1 comic", 6, "comic-next comic-next"},
    {"map 3 10 place"},
    {"guide"},
    {"lessons 1"},
    {"lessons 6"},
    {"cloud"},
    {"notice"},
    {"update"},
    {"consent"},
    {"shop rich"},
    {"shop 0 rich"},
    {"shop 1", 5, "shop-tab-back"},
    {"shop 4"},
    {"shop 6 rich", 5, "shop-item-9"},
    {"shop try Pirate_Ink rich"},
    {"shop paint Cap_Red"},
    {"characters room as Fire rich"},
    {"characters room as Nature"},
    {"characters room as Ice", 5, "room-main"},
    {"characters room", 5, "room-copy room-pick-2"},
    {"characters room drawer 0"},
    {"characters room drawer 4"},
    {"characters room drawer 6"},
    {"characters room try as Wind"},
    {"album Magnet"},
    {"album WindTunnel"},
    {"crowns rich"},
    {"modes"},
    {"modes new"},
    {"leagues"},
    {"leagues intro"},
    {"leagues top", 5, "league-info"},
    {"cups"},
    {"cupend"},
    {"elite"},
    {"season"},
    {"wheel"},
    {"wheel", 5, "wheel-odds"},
    {"wheel", 5, "wheel-guide"},
    {"wheel item", 5, "wheel-spin"},
    {"wheel next"},
    {"wheel locked"},
    {"gifts"},
    {"gifts road"},
    {"gifts taken"},
    {"pass"},
    {"pass", 5, "season-goals-open"},
    {"pass", 5, "season-info"},
    {"pass last swap", 5, "season-goals-open"},
    {"pass full", 5, "season-goals-open"},
    {"pass last"},
    {"pass full"},
    {"pass plain"},
    {"pass new", 5, "season-goals-open"},
    {"music"},
    {"music race"},
    {"news"},
    {"news", 5, "news-feat-title"},
    {"news long"},
    {"news long", 5, "news-feat-title"},
    {"rooms"},
    {"rooms", 5, "room-single-change"},
    {"rooms tour"},
    {"rooms world"},
    {"lobby friends"},
    {"lobby friends", 5, "lobby-mychar"},
    {"lobby alone"},
    {"lobby calls"},
    {"lobby card"},
    {"lobby ready"},
    {"lobby series", 5, "lobby-track"},
    {"lobby clan"},
    {"lobby wait"},
    {"lobby cup"},
    {"lobby offline", 16},
    {"lobby friends offline", 12},
    {"lobby vote"},
    {"lobby result", 5.5},
    {"clan"},
    {"clan wide"},
    {"clan wide", 6, "cl-say"},
    {"clan", 6, "cl-say cl-tag"},
    {"clan", 6, "cl-pin"},
    {"clan", 6, "cl-info"},
    {"clan", 6, "cl-meet-new"},
    {"clan wide", 6, "cl-card-7"},
    {"clan wide", 6, "cl-card-7 cl-tray-at"},
    {"clan wide", 6, "cl-edit"},
    {"clan wide meet"},
    {"clan now member"},
    {"clan quiet member"},
    {"clan quiet"},
    {"clan chest"},
    {"clan offline"},
    {"clan wide members"},
    {"clan members", 6, "cl-member-u3"},
    {"clan members", 6, "cl-invite-open"},
    {"clan members", 6, "cl-info"},
    {"clan rank", 6, "cl-info"},
    {"clan out", 6, "cl-info"},
    {"clan members", 6, "cl-member-u5"},
    {"clan wide rank"},
    {"clan rank listed"},
    {"clan wide out"},
    {"clan out", 6, "cl-create cf-close"},
    {"clan out", 6, "cl-create"},
    {"clan flag 0"},
    {"clan flag 1", 6, "cf-roll cf-save"},
    {"clan wide flag 1 similar", 6, "cf-roll cf-save"},
    {"clan flag 2"},
    {"clan flag 3"},
    {"clan flag 4"},
    {"standings"},
    {"podium"},
    {"called"},
    {"friends"},
    {"friends requests"},
    {"friends recent"},
    {"friends nobody"},
    {"friends code"},
    {"friends found"},
    {"friends name"},
    {"friends card"},
    {"bring"},
    {"bring guest nobody"},
    {"bring error"},
    {"bring how"},
    {"code first"},
    {"code two"},
    {"profile"},
    {"profile new"},
    {"profile badges"},
    {"profile titles"},
    {"results 0 1 8", 12},
    {"results 3 2 4", 12},
    {"results 3 1 4 card", 14},
    {"results 3 1 4 double", 12},
    {"results 4 8 8 clan", 12},
    {"results 5 1 8 table", 12},
    {"results 7 2 8", 14},
    {"level 0 1 pilot", 14}, // race
    {"level 0 1 pilot", 14, "pause"},
    {"camp 1", 12}, // the coach shows it
    {"camp 5", 15, "pause"},
    {"camp 2 pilot single", 50}, // how it went
    {"demo Missile counter", 5},
    {"demo GumRain", 4},
    {"kit 1"},
    {"kit 2"},
    {"kit 3"},
    {"kit 4"},
};

struct Shape
{
    const char* Name;
    int Width, Height;
    const char* SafeInsets; // as shares of the height
};
constexpr Shape Shapes[] = {
    {"16:9", 1280, 720, "0 0 0 0"}, {"20:9 with a notch", 1600, 720, "0.12 0 0.12 0.05"}, {"4:3", 960, 720, "0 0 0 0"}};

// The whole game on a device that was never used.
class Device
{
public:
    Device(const Shape& shape, L::Language language)
        : _application({.Width = shape.Width, .Height = shape.Height, .OffScreen = true, .DrawnFrames = 1 << 30}),
          _panel(shape.Width, shape.Height)
    {
        Tornik::Device::KeepFilesIn(_folder.Path);
        std::ofstream(_folder.File("safe-insets.txt")) << shape.SafeInsets;
        SafeAreaPadding::ForgetOverride();
        Services::ServiceLocator::Clear();
        Services::SaveService::WipeLocal();
        Services::PlayerProfile::SetNick("Deniz");
        Services::GameSession::Current().DebugSeed = 2026; // the same race every time
        L::Override(language);
        _application.AddPart(_panel);
        DefineScenes();
        InstallTrials();
    }
    ~Device()
    {
        AutoTest::SetCommand({});
        Dates::SetClockOff(0);
        L::Override(L::Language::Auto);
        SafeAreaPadding::ForgetOverride();
        _application.RemovePart(_panel);
    }

    void Open(const ScreenToSee& screen)
    {
        AutoTest::SetCommand(screen.Command);
        Scenes::Load("Boot");
        Run(screen.Seconds);
        for (const std::string& name : Text::Split(screen.Presses, ' '))
            if (const Ui::Element* const button = name.empty() ? nullptr : _panel.Root().Find(name))
                Press(*button);
    }
    void Press(const Ui::Element& button, double seconds = 1.5)
    {
        const Vec2 place = button.WorldRect().Center();
        _panel.PointerDown(0, place);
        _panel.PointerUp(0, place);
        Run(seconds);
    }
    Ui::Element& Root() { return _panel.Root(); }

    UiFitAudit::Findings Look()
    {
        Ui::Element& root = Root();
        const Ui::Edges insets = SafeAreaPadding::Insets(&_panel);
        const Rect safe{insets.Left, insets.Top, _panel.Size().X - insets.Left - insets.Right,
                        _panel.Size().Y - insets.Top - insets.Bottom};
        auto findings = UiFitAudit::Check(root, safe);
        UiFitAudit::CheckPixels(root, {_application.Capture(), root.WorldRect()}, findings);
        // What has English and shows without it never passed through the look-up.
        for (const Ui::TextElement* const text : root.All<Ui::TextElement>())
            if (text->IsShown() && L::T(text->Text()) != text->Text())
                findings.push_back({"TURKISH", UiFitAudit::Path(*text), text->Text(), ""});
        return findings;
    }

private:
    void Run(double seconds)
    {
        for (int frame = 0; frame < static_cast<int>(seconds * 60); ++frame)
            _application.RunFrame();
    }

    Tests::TemporaryFolder _folder;
    Application _application;
    InputDevices _devices{_application};
    AudioOutput _sound{_application};
    Ui::Panel _panel;
};
}

class ScreenAuditTest : public testing::TestWithParam<ScreenToSee>
{
};

TEST_P(ScreenAuditTest, FindsNothingToFrownAt)
{
    for (const Shape& shape : Shapes)
        for (const auto language : {L::Language::Turkish, L::Language::English})
        {
            Device device(shape, language);
            device.Open(GetParam());
            const auto findings = device.Look();
            EXPECT_EQ(UiFitAudit::GateCount(findings), 0) << UiFitAudit::Format(
                shape.Name + std::string(language == L::Language::English ? ", English" : ", Turkish"), findings);
        }
}

TEST(LanguageChoice, ChangesEveryWordAtOnce)
{
    Device device(Shapes[0], L::Language::Auto);
    L::SetSetting(L::Language::Turkish);
    device.Open({"settings 0", 6, "lang-open"});
    ASSERT_FALSE(L::English());
    device.Press(*device.Root().Find("lang-grid")->Child(1), 6);
    ASSERT_TRUE(L::English());
    const auto findings = device.Look();
    EXPECT_EQ(UiFitAudit::GateCount(findings), 0) << UiFitAudit::Format("English", findings);
}

INSTANTIATE_TEST_SUITE_P(All, ScreenAuditTest, testing::ValuesIn(Screens),
                         [](const auto& screen)
                         {
                             std::string name = screen.param.Command[0] ? screen.param.Command : "home";
                             name += std::string(" ") + screen.param.Presses;
                             std::ranges::replace_if(
                                 name, [](char c) { return c == ' ' || c == '-'; }, '_');
                             return name;
                         });
}
